import { type MouseEvent, useEffect, useRef, useState } from 'react'
import { loadImage, readImageFile } from '../../../common/image.ts'
import type { Kit } from '../../core/teams/team-model.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ErrorLine } from '../../shell/controls/field.tsx'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { usePicturePicker } from '../../shell/pictures/use-picture-picker.tsx'
import {
  compressKitPhoto,
  type KitColour,
  kitSample,
  pointOnPhoto,
  sampleColourAt,
  sampleKitColours,
} from './kit-photo.ts'

const GARMENTS = [
  ['c1', 'Camiseta'],
  ['c2', 'Estampado'],
  ['sh', 'Pantalón'],
  ['so', 'Medias'],
] as const

/** A photo of the real kit, from which its colours are taken. */
export function KitPhotoField({ kit, onChange }: { kit: Kit; onChange: (fields: Partial<Kit>) => void }) {
  const [chosen, setChosen] = useState<KitColour>('c1')
  const [error, setError] = useState('')
  const sample = useSample(kit.img)
  const garments = GARMENTS.filter(([part]) => part !== 'c2' || kit.p)
  const garment = chosen === 'c2' && !kit.p ? 'c1' : chosen

  const picker = usePicturePicker(async file => {
    const canvas = kitSample(await readImageFile(file))
    const img = compressKitPhoto(canvas)
    sample.current = { img, canvas }
    onChange({ img, ...sampleKitColours(canvas) })
    setChosen('c1')
  }, setError)

  function takeColour({ currentTarget, clientX, clientY }: MouseEvent) {
    const { img, canvas } = sample.current ?? {}
    if (!canvas || img !== kit.img) return
    const box = currentTarget.getBoundingClientRect()
    const point = pointOnPhoto(canvas, box, clientX - box.left, clientY - box.top)
    if (point) onChange({ [garment]: sampleColourAt(canvas, ...point) })
  }

  return (
    <div className="kit-photo">
      <h4>Detectar desde una imagen</h4>
      {picker.field}
      <div className="kit-photo-buttons">
        <Button tipo="contorno" onClick={picker.open}>
          {kit.img ? 'Cambiar imagen' : 'Subir imagen de la equipación'}
        </Button>
        {kit.img && <Button onClick={() => onChange({ img: undefined })}>Quitar imagen</Button>}
      </div>
      {kit.img && (
        <>
          <p className="club-hint">
            La imagen se guarda con la equipación. Elige una prenda y toca la imagen encima de ella para poner
            su color.
          </p>
          <RadioGroup clase="kit-photo-garments" etiqueta="Prenda">
            {garments.map(([part, label]) => (
              <RadioButton key={part} clase="chip" on={part === garment} onClick={() => setChosen(part)}>
                <i style={{ background: kit[part] }} />
                {label}
              </RadioButton>
            ))}
          </RadioGroup>
          {/* biome-ignore lint/a11y/useKeyWithClickEvents: with the keyboard, colours are chosen in their rows */}
          <img src={kit.img} alt="Imagen de la equipación" onClick={takeColour} />
        </>
      )}
      <ErrorLine>{error}</ErrorLine>
    </div>
  )
}

/** The pixels of the photo that shows: those of the picked file, or of a stored photo once it is decoded. */
function useSample(img: string | undefined) {
  const sample = useRef<{ img: string; canvas: HTMLCanvasElement }>(undefined)
  useEffect(() => {
    if (!img || sample.current?.img === img) return
    let isWanted = true
    loadImage(img).then(
      picture => {
        if (isWanted) sample.current = { img, canvas: kitSample(picture) }
      },
      () => {},
    )
    return () => {
      isWanted = false
    }
  }, [img])
  return sample
}
