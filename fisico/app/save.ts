import { stopAnim } from '../engine/player.ts'
import { uid } from '../engine/sheet.ts'
import { EMBED, editor, flushDraft, hooks, saveDraft } from '../engine/state.ts'
import { sendToPlanner } from './embed.ts'
import { setLibraryTab } from './library-tab.ts'
import { contentOf, dayText, hasTwin, NOT_KEPT, ownSheet, putOwnSheet } from './own-sheets.ts'
import { markSavedBy, savedContent } from './screens.ts'
import { toast } from './toast.ts'

/** The button "Guardar" stores the sheet in the user's library and, inside the planner, also in the exercise. */
export async function save(name: HTMLInputElement, pressed: HTMLButtonElement): Promise<void> {
  if (!editor.ex.nombre.trim()) {
    toast('Ponle un nombre arriba antes de guardar')
    name.focus()
    return
  }
  const keepsBoth = wasChangedElsewhere()
  // Inside the planner "(copia)" is not added: the name is printed with the exercise.
  const nombre = keepsBoth && !EMBED ? `${editor.ex.nombre} (copia)` : editor.ex.nombre
  const keeping = saveToLib(nombre, keepsBoth || (EMBED && wasRenamed()))
  if (!EMBED) {
    if (await keeping)
      toast(
        keepsBoth
          ? `Guardada como «${nombre}»: la otra se cambió en otra ventana`
          : 'Guardado en Mis láminas',
      )
    return
  }
  stopAnim()
  const sent = await sendToPlanner(editor.ex, pressed, keeping)
  if (sent && (await keeping)) toast('Guardado en Mis láminas y enviado a Norba')
}

/** Whether another window has changed this sheet in the library since it was opened here: then both are kept. */
function wasChangedElsewhere(): boolean {
  const own = ownSheet(editor.ex.id)
  return !!own && !!savedContent() && ![savedContent(), contentOf(editor.ex)].includes(contentOf(own))
}

/**
 * Whether the library has this sheet under another name. Inside the planner, the renamed sheet is then stored beside that
 * one, not over it.
 */
function wasRenamed(): boolean {
  const { id, nombre } = editor.ex
  return (ownSheet(id)?.nombre ?? nombre).trim() !== nombre.trim()
}

/** Stores the sheet in the library. If the device is full, the sheet stays unsaved, and leaving it asks first. */
async function saveToLib(nombre: string, isNew: boolean): Promise<boolean> {
  const id = isNew ? uid() : editor.ex.id
  Object.assign(editor.ex, { id, nombre, fecha: dayText(new Date()), sample: false })
  hooks.afterRender()
  // Inside the planner, a sheet that the library already has under another id is not stored twice.
  const storing = EMBED && hasTwin(editor.ex) ? Promise.resolve(true) : putOwnSheet(editor.ex)
  const isKept = await markSavedBy(storing)
  saveDraft()
  // The draft is written at once: after a reload, the older one would be offered as unsaved work.
  flushDraft()
  if (isKept) setLibraryTab('mine')
  else toast(NOT_KEPT)
  return isKept
}
