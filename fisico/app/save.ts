import { stopAnim } from '../engine/player.ts'
import { uid } from '../engine/sheet.ts'
import { EMBED, editor, hooks, saveDraft } from '../engine/state.ts'
import { sendToPlanner } from './embed.ts'
import { setLibraryTab } from './library-tab.ts'
import { DEVICE_FULL, dayText, ownSheet, putOwnSheet } from './own-sheets.ts'
import { markSaved } from './screens.ts'
import { toast } from './toast.ts'

/** The button "Guardar": into the own library and, inside the planner, into its exercise too. */
export async function save(name: HTMLInputElement, pressed: HTMLButtonElement): Promise<void> {
  if (!editor.ex.nombre.trim()) {
    toast('Ponle un nombre arriba antes de guardar')
    name.focus()
    return
  }
  const kept = saveToLib()
  if (!EMBED) {
    if (kept) toast('Guardado en Mis láminas')
    return
  }
  stopAnim()
  const sent = await sendToPlanner(editor.ex, pressed)
  if (sent && kept) toast('Guardado en Mis láminas y enviado a Norba')
}

/** A full device keeps the sheet unsaved, so that leaving still asks. */
function saveToLib(): boolean {
  const { id, nombre } = editor.ex
  // An exercise's sheet that got another name is another one: the own sheet that it came from stays.
  const isRenamed = EMBED && (ownSheet(id)?.nombre ?? nombre).trim() !== nombre.trim()
  const stamp = { id: isRenamed ? uid() : id, fecha: dayText(new Date()), sample: false }
  if (!putOwnSheet({ ...editor.ex, ...stamp })) {
    toast(DEVICE_FULL)
    return false
  }
  Object.assign(editor.ex, stamp)
  hooks.afterRender()
  saveDraft()
  markSaved()
  setLibraryTab('mine')
  return true
}
