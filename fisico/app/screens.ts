import { closeBottomSheet, refresh } from '../engine/commands.ts'
import { stopAnim } from '../engine/player.ts'
import type { FigureSheet } from '../engine/sheet.ts'
import { EMBED, editor, saveDraft } from '../engine/state.ts'
import { acceptText } from './inline-text.ts'
import { contentOf } from './own-sheets.ts'
import { ask } from './question.ts'
import { stageBox } from './stage-box.ts'
import { showToastsIn, toast } from './toast.ts'

/** The page has two screens: the library, which is shown first, and the editor behind it. */
export const screens: Screens = { home: true, onHome() {}, onEditor() {} }

interface Screens {
  /** The library covers the editor. */
  home: boolean
  /** Set when the page starts. `onHome` shows the library, `onEditor` closes it. */
  onHome(): void
  onEditor(): void
}

/** The sheet when it was last opened or saved: `text` is all of it, `content` leaves out what a save changes. */
let saved = { text: '', content: '' }
/** A save under way, until the device has answered. */
let saving: Promise<unknown> | undefined
/** The user was asked about the unsaved changes, and chose to leave without saving. */
export let isGivenUp = false

function textOfSheet(): string {
  return JSON.stringify(editor.ex)
}

export function hasUnsavedChanges(): boolean {
  return textOfSheet() !== saved.text
}

export function markSaved(): void {
  saved = { text: textOfSheet(), content: contentOf(editor.ex) }
}

/** Once `storing` has succeeded, the sheet as it is now counts as saved. Returns whether it succeeded. */
export async function markSavedBy(storing: Promise<boolean>): Promise<boolean> {
  const state = { text: textOfSheet(), content: contentOf(editor.ex) }
  saving = storing
  const isStored = await storing
  if (saving === storing) saving = undefined
  if (isStored) saved = state
  return isStored
}

/** Marks the open sheet as unsaved. `madeFrom` is the content that it had when it was last opened or saved. */
export function markUnsaved(madeFrom: string, givenUp = false): void {
  saved = { text: '', content: madeFrom }
  isGivenUp = givenUp
}

/** The content of the sheet when it was last opened or saved; empty where that isn't known any more. */
export function savedContent(): string {
  return saved.content
}

export function openEx(sheet: FigureSheet, message?: string): void {
  stopAnim()
  Object.assign(editor, { ex: sheet, frame: 'ini', sel: null, hist: [], fut: [] })
  // Puts the tools away: the first touch of the new sheet must not erase or stretch anything.
  Object.assign(editor, { tool: null, placeMat: null, free: false })
  closeBottomSheet()
  refresh()
  hideHome()
  markSaved()
  if (message) toast(message)
}

/** Leaves the editor for the library. An unsaved sheet stays open behind it until another one is opened. */
export function goHome(): void {
  acceptText()
  if (saving) void saving.then(goHome)
  else if (!hasUnsavedChanges()) showHome()
  else
    ask('¿Salir sin guardar?', 'Hay cambios que no has guardado.', [
      ['Seguir editando', null, 'pri'],
      [
        'Salir sin guardar',
        () => {
          isGivenUp = true
          saveDraft()
          showHome()
        },
      ],
    ])
}

/** Opens a sheet of the library; asks first if an unsaved one would be lost. */
export function openInstead(sheet: FigureSheet, message?: string): void {
  const open = () => openEx(sheet, message)
  if (EMBED || isGivenUp || !hasUnsavedChanges()) open()
  else
    ask('¿Descartar la lámina sin guardar?', 'Al abrir otra, se pierde lo que no has guardado.', [
      ['Seguir con ella', hideHome, 'pri'],
      ['Descartar', open],
    ])
}

export function showHome(): void {
  stopAnim()
  screens.home = true
  showToastsIn(document.body)
  screens.onHome()
}

export function hideHome(): void {
  screens.home = false
  isGivenUp = false
  saveDraft()
  showToastsIn(stageBox)
  screens.onEditor()
}
