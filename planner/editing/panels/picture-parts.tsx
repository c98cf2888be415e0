import { Download } from 'lucide'
import type { ReactNode } from 'react'
import './picture-parts.css'
import { compressImage } from '../../core/exercises/compress-image.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Icon, SvgIcon } from '../../shell/pictures/icons.tsx'
import { usePicturePicker } from '../../shell/pictures/use-picture-picker.tsx'
import { Pressable } from '../widgets/icon-button.tsx'
import { downloadBoardImage } from './download-image.ts'

/** What the panels of boards and of sheets have in common. */

type OnNote = (message: string) => void

/** Asks the device for a photo and hands it on compressed. */
export function usePhotoPicker(onPhoto: (img: string) => void, onNote: OnNote) {
  return usePicturePicker(
    async file => onPhoto(await compressImage(file)),
    error => error && onNote(error),
  )
}

interface NoPictureProps {
  /** What the button that opens the app says. */
  make: string
  onMake: () => void
  onPhoto: (img: string) => void
  onNote: OnNote
}

/** The two ways to a first picture. */
export function NoPicture({ make, onMake, onPhoto, onNote }: NoPictureProps) {
  const picker = usePhotoPicker(onPhoto, onNote)
  return (
    <div className="picture-empty">
      <Button type="button" onClick={onMake}>
        <Icon k="lp" z={19} />
        {make}
      </Button>
      <button type="button" className="picture-upload" onClick={picker.open}>
        o subir una imagen
      </button>
      {picker.field}
    </div>
  )
}

export function DownloadButton({ image, title, onNote }: { image: string; title: string; onNote: OnNote }) {
  return (
    <Pressable
      className="icon-button"
      label="Descargar imagen"
      title="Descargar imagen"
      onPress={() => downloadBoardImage(image, title, onNote)}
    >
      <SvgIcon d={Download} size={21} />
    </Pressable>
  )
}

/** The row below a picture: buttons with words, then `icons` at the right. */
export function PictureTools({ children, icons }: { children?: ReactNode; icons?: ReactNode }) {
  return (
    <div className="picture-tools">
      {children}
      <div className="picture-icons">{icons}</div>
    </div>
  )
}
