import './report-toast.css'
import { iconElement } from '../../shell/pictures/icons.tsx'

/** The status of a download. It hangs on the body, outside React, since it outlives the preview. */

const DONE_MS = 2800

let box: HTMLElement | undefined
let removal: ReturnType<typeof setTimeout> | undefined

export function showReportDownloading(): void {
  setReportToast('Descargando informe…', false)
}

export function showReportDownloaded(): void {
  setReportToast('Informe descargado', true)
  removal = setTimeout(hideReportToast, DONE_MS)
}

export function hideReportToast(): void {
  clearTimeout(removal)
  box?.remove()
  box = undefined
}

function setReportToast(text: string, isDone: boolean): void {
  clearTimeout(removal)
  box ??= document.body.appendChild(
    Object.assign(document.createElement('p'), { className: 'report-toast', role: 'status' }),
  )
  const mark = Object.assign(document.createElement('span'), { className: isDone ? 'done' : 'busy' })
  if (isDone) mark.append(iconElement('ck', 15))
  box.replaceChildren(mark, text)
}
