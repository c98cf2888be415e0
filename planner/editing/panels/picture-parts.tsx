import { Download } from 'lucide'
import type { ReactNode } from 'react'
import './picture-parts.css'
import type { Block } from '../../core/blocks/block.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Icon, SvgIcon } from '../../shell/pictures/icons.tsx'
import { usePicturePicker } from '../../shell/pictures/use-picture-picker.tsx'
import { photoRoom } from '../frames/budgets.ts'
import { whileStoring } from '../frames/drawing.ts'
import { fitImage, type Ladder } from '../frames/fit-image.ts'
import { Pressable } from '../widgets/icon-button.tsx'
import { downloadBoardImage } from './download-image.ts'

/** What the panels of boards and of sheets have in common. */

type OnNote = (message: string) => void

const PHOTO_LADDER: Ladder = [
  [640, 0.65],
  [560, 0.6],
  [480, 0.55],
]

/** Asks the device for a photo as picture `n` of a Block (0 is its own), and hands it on if it can be made to fit. */
export function usePhotoPicker(b: Block, n: number, onPhoto: (img: string) => void, onNote: OnNote) {
  async function take(file: File) {
    const room = photoRoom(b, n)
    const img = await fitImage(file, room, PHOTO_LADDER)
    if (img.length <= room) onPhoto(img)
    else onNote('La imagen no cabe junto a las pizarras de este ejercicio.')
  }

  return usePicturePicker(file => whileStoring(take(file)), onNote)
}

interface NoPictureProps {
  b: Block
  /** The empty slot. */
  n: number
  /** The label of the button that calls `onMake`. */
  make: string
  onMake: () => void
  onPhoto: (img: string) => void
  onNote: OnNote
}

/** What an empty slot shows: two ways to give it a picture. */
export function NoPicture({ b, n, make, onMake, onPhoto, onNote }: NoPictureProps) {
  const picker = usePhotoPicker(b, n, onPhoto, onNote)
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
