import './crest-field.css'
import { type Picture, readImageFile, scaleToCanvas } from '../../../common/image.ts'
import { CREST_SIDE, processCrest } from '../../club/base/crest.ts'
import { CrestBackgroundChooser } from '../../club/base/crest-background-chooser.tsx'
import { usePicturePicker } from '../../shell/pictures/use-picture-picker.tsx'

/** A crest with the colours taken from it, and the picture that it was made of. */
export interface PickedCrest {
  readonly logo: string
  readonly c1: string
  readonly c2: string
  readonly source: Picture
  /** The picture's background was removed. */
  readonly strip: boolean
}

interface CrestFieldProps {
  crest: PickedCrest | undefined
  onChange: (crest: PickedCrest | undefined) => void
  onError: (error: string) => void
}

export default function CrestField({ crest, onChange, onError }: CrestFieldProps) {
  const picker = usePicturePicker(async file => {
    const source = scaleToCanvas(await readImageFile(file), CREST_SIDE)
    take(source, !hasClearCorner(source))
  }, onError)

  function take(source: Picture, strip: boolean) {
    const { logo, c1, c2 } = processCrest(source, strip)
    onChange({ logo, c1, c2, source, strip })
  }

  return (
    <>
      <div className="crest-field">
        <button type="button" aria-label="Subir escudo" onClick={picker.open}>
          {crest ? <img src={crest.logo} alt="" /> : '+'}
        </button>
        <p>
          {crest
            ? 'Escudo cargado. Los colores de la app se adaptan a él.'
            : 'Sube tu escudo y los colores de la app se adaptarán a él. El nombre se guarda junto al escudo.'}{' '}
          {crest && (
            <button type="button" className="auth-link" onClick={() => onChange(undefined)}>
              Quitar
            </button>
          )}
        </p>
        {picker.field}
      </div>
      {crest && (
        <CrestBackgroundChooser
          orig={crest.source}
          logo={crest.logo}
          nobg={crest.strip}
          onPick={(strip, source) => take(source, strip)}
        />
      )}
    </>
  )
}

/** A picture with a transparent corner has no background to remove. */
function hasClearCorner(canvas: HTMLCanvasElement): boolean {
  const pen = canvas.getContext('2d')!
  const [right, bottom] = [canvas.width - 1, canvas.height - 1]
  const corners = [
    [0, 0],
    [right, 0],
    [0, bottom],
    [right, bottom],
  ] as const
  return corners.some(([x, y]) => pen.getImageData(x, y, 1, 1).data[3]! < 20)
}
