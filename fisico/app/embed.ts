import { startOfText } from '../../common/text.ts'
import { refresh } from '../engine/commands.ts'
import { blank, type FigureSheet, normalizeSheet, uid } from '../engine/sheet.ts'
import { draftKeeper, EMBED, editor } from '../engine/state.ts'
import { norbaImage } from './export-picture.ts'
import { expo } from './export-settings.ts'
import { hasUnsavedChanges, isGivenUp, markUnsaved, openEx, savedContent, screens } from './screens.ts'
import { toast } from './toast.ts'

/**
 * Listens to the planner around the page, which sends an exercise's sheet to open here, and says when the user goes back.
 * `sendToPlanner` returns the sheet to it.
 */
export function listenToPlanner(back: () => void): void {
  window.addEventListener('message', event => onHostMessage(event, back))
  window.addEventListener('beforeunload', askBeforeClosing)
  draftKeeper.keep = keepWithPlanner
  post({ type: 'ready' })
}

/** Sends unsaved changes to the planner, which keeps them in case this page is closed. */
function keepWithPlanner(sheet: FigureSheet): void {
  if (isGivenUp) post({ type: 'keep' })
  else if (hasUnsavedChanges())
    post({ type: 'keep', work: { ejercicio: normalizeSheet(sheet)!, madeFrom: savedContent() } })
}

/** Makes the browser ask before it closes a page with unsaved changes. */
function askBeforeClosing(event: BeforeUnloadEvent): void {
  if (sending || (!screens.home && hasUnsavedChanges())) event.preventDefault()
}

/** Asks the planner to remove the frame, unless a sheet is being sent: after that, the planner removes it anyway. */
export function closeFrame(): void {
  if (!sending) post({ type: 'close' })
}

/** Takes over the light or dark theme that the coach has chosen in the planner. */
export function followPlannerTheme(): void {
  try {
    const { theme } = window.parent.document.documentElement.dataset
    if (theme) document.documentElement.dataset.theme = theme
  } catch {
    // A page of another origin keeps its theme to itself.
  }
}

/** Puts a copy of a library's sheet, with an id of its own, into the planner's exercise. */
export async function sendCard(sheet: FigureSheet, card: Element): Promise<void> {
  if (!EMBED) {
    toast('Dentro de Norba, esto lo añadiría al ejercicio')
    return
  }
  if (sending) return
  editor.ex = { ...sheet, id: uid() }
  editor.frame = 'ini'
  refresh()
  await sendToPlanner(editor.ex, card)
}

let sending = false

/** Milliseconds to wait for the device to store a sheet, before the planner gets it all the same. */
const PATIENCE = 3000

/**
 * Sends a sheet, as it is now, together with its pictures. The planner then removes this page, so this first waits for
 * `storing`, which puts the sheet into the device's library. Meanwhile the button `pressed` looks busy. Returns false if
 * another sheet is still being sent.
 */
export async function sendToPlanner(
  sheet: FigureSheet,
  pressed: Element,
  storing?: Promise<unknown>,
): Promise<boolean> {
  if (sending) return false
  sending = true
  pressed.ariaBusy = 'true'
  try {
    const ejercicio = normalizeSheet(sheet)!
    const pictures = await norbaImage(ejercicio, expo)
    await Promise.race([storing, new Promise(done => setTimeout(done, PATIENCE))])
    post({ type: 'save', ejercicio, ...pictures, title: ejercicio.nombre })
    return true
  } finally {
    sending = false
    pressed.ariaBusy = null
  }
}

type ToPlanner =
  | { type: 'ready' | 'close' }
  /** Unsaved work, with the fields of the `init` message that will bring it back. Missing once the user has discarded it. */
  | { type: 'keep'; work?: { ejercicio: FigureSheet; madeFrom: string } }
  | { type: 'save'; ejercicio: FigureSheet; image: string; imageCard: string; title: string }

function post(message: ToPlanner): void {
  try {
    window.parent.postMessage({ source: 'velmar-fisico', ...message }, location.origin)
  } catch {
    // The planner is gone; there is nobody to tell.
  }
}

function onHostMessage({ source, origin, data }: MessageEvent, back: () => void): void {
  if (source !== window.parent || origin !== location.origin || data?.source !== 'velmar-norba') return
  if (data.type === 'init' && data.ejercicio) init(data.ejercicio, data.title)
  if (data.type === 'init' && data.unsaved) markUnsaved(String(data.madeFrom ?? ''))
  if (data.type === 'back') back()
}

function init(ejercicio: unknown, title: unknown): void {
  const sheet = normalizeSheet(ejercicio) ?? blank()
  if (!sheet.nombre && typeof title === 'string') sheet.nombre = startOfText(title, 80)
  openEx(sheet)
}
