import './tracing-photo.css'
import { readImageFile, scaleToCanvas } from '../../common/image.ts'
import { svg } from '../../common/markup.ts'
import { pictureTypes } from '../../common/picture-types.ts'
import { refit, render } from '../engine/stage.ts'
import { editor } from '../engine/state.ts'
import { element, listenForCommands, part } from './dom.ts'
import { toast } from './toast.ts'

/**
 * A photo under the figure: the user moves the figure's joints onto those of the person in it. It stays while the page is
 * open, and isn't saved with the sheet.
 */
export const photoBar = element(svg`<div class="photo-bar" hidden><span>Foto de calco</span>
<input type="range" min="10" max="90" aria-label="Transparencia de la foto">
<button type="button" class="button" data-do="remove">Quitar</button>
<input type="file" hidden></div>`)

const slider = part<HTMLInputElement>(photoBar, '[type=range]')
/** It has to be on the page: else iPhones may open no chooser, or not tell which photo was chosen. */
const picker = part<HTMLInputElement>(photoBar, '[type=file]')
const OPACITY = 45
/** Larger photos only cost memory and time: nobody sees the difference under the figure. */
const LONGEST = 1600

export function choosePhoto(): void {
  picker.accept = pictureTypes()
  picker.click()
}

picker.addEventListener('change', () => {
  const [file] = picker.files ?? []
  // Without this, choosing the same file again would have no effect.
  picker.value = ''
  if (file) trace(file).catch(() => toast('No se pudo leer la imagen'))
})

slider.addEventListener('input', () => {
  if (!editor.bg) return
  editor.bg.op = Number(slider.value) / 100
  render()
})

listenForCommands(photoBar, {
  remove() {
    editor.bg = null
    photoBar.hidden = true
    render()
  },
})

/** Fits the whole photo into the middle of what the stage shows. Fails if the browser can't read the file as a picture. */
async function trace(file: File): Promise<void> {
  const picture = await readImageFile(file)
  // The bar comes first: on a phone it takes some of the stage's height.
  photoBar.hidden = false
  refit()
  const { x, y, w, h } = editor.view
  const scale = Math.min(w / picture.width, h / picture.height)
  const [width, height] = [picture.width * scale, picture.height * scale]
  editor.bg = {
    src: shrunk(picture, file.type),
    x: x + (w - width) / 2,
    y: y + (h - height) / 2,
    w: width,
    h: height,
    op: OPACITY / 100,
  }
  slider.value = String(OPACITY)
  render()
  toast('Coloca los puntos encima del cuerpo de la foto')
}

function shrunk(picture: HTMLImageElement, type: string): string {
  if (Math.max(picture.width, picture.height) <= LONGEST) return picture.src
  return scaleToCanvas(picture, LONGEST).toDataURL(type === 'image/png' ? type : 'image/jpeg', 0.85)
}
