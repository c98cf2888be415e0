import './export-actions.css'
import { svg } from '../../common/markup.ts'
import { editor } from '../engine/state.ts'
import { button } from './controls.ts'
import { element, listenForCommands, part, showDialog } from './dom.ts'
import { fileName } from './export-card.ts'
import { cardPicture, exportBlob, exportCanvas } from './export-picture.ts'
import { expo } from './export-settings.ts'
import { hostDownloads } from './host-downloads.ts'
import { toast } from './toast.ts'

/** Saves the picture with the service of `hostDownloads`. In a browser, shows the picture: a long press can then save it. */
export async function downloadPng(): Promise<void> {
  const [picture, name] = [cardPicture(editor.ex, expo), fileName(editor.ex.nombre)]
  const host = hostDownloads()
  if (!host) return showPngOverlay(picture)
  try {
    const downloads = await host
    if (!downloads) {
      toast('Descargar no está disponible aquí')
      return
    }
    await downloads.save(name, await exportBlob(picture))
    toast('Imagen guardada')
  } catch (error) {
    const code = (error as { code?: unknown } | null)?.code
    if (code === 'declined') return
    if (code === 'host_unavailable' || code === 'unavailable') return showPngOverlay(picture)
    toast('No se pudo guardar la imagen')
  }
}

export async function copyPng(): Promise<void> {
  try {
    // A page may write to the clipboard only right after a press, so this doesn't wait for the picture first.
    const png = exportBlob(cardPicture(editor.ex, expo))
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': png })])
    toast('Imagen copiada')
  } catch {
    toast('No se pudo copiar: usa Descargar')
  }
}

const overlay = element<HTMLDialogElement>(
  svg`<dialog class="picture-overlay" aria-label="Imagen de la lámina"><img alt="Imagen de la lámina">
<p>Mantén pulsada la imagen para guardarla o compartirla</p>${button('close', 'Cerrar', { look: 'main' })}</dialog>`,
)
listenForCommands(overlay, { close: () => overlay.close() })

async function showPngOverlay(picture: Parameters<typeof exportCanvas>[0]): Promise<void> {
  try {
    const canvas = await exportCanvas(picture)
    part<HTMLImageElement>(overlay, 'img').src = canvas.toDataURL('image/png')
    showDialog(overlay)
  } catch {
    toast('No se pudo crear la imagen')
  }
}
