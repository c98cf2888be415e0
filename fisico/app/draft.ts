import { windowName } from '../../common/window-name.ts'
import { blank, type FigureSheet, slim } from '../engine/sheet.ts'
import { draftKeeper, editor } from '../engine/state.ts'
import { store } from '../engine/store.ts'
import { contentOf, ownSheet } from './own-sheets.ts'
import { savedContent } from './screens.ts'

/**
 * The sheet that a window has open, saved or not. The draft is that of the window used last, and beside it lies what
 * others had there.
 */
interface Draft {
  window: string
  sheet: FigureSheet
  /** Its content when it was last opened or saved. */
  madeFrom: string
}
const DRAFT = 'velmar-fisico-draft'
const PUT_BY = 'velmar-fisico-drafts'

const thisWindow = windowName('velmar-fisico')
/** This window's name among them. */
let own = ''

/**
 * Finds what this window goes on with: what it showed before it was loaded anew, else what a closed window has not
 * saved, else what was seen last. What is open in another window stays there. Answers the draft if it is unsaved.
 */
export async function openDraft(): Promise<Draft | undefined> {
  const drafts = storedDrafts()
  const mine = drafts.filter(({ window }) => window === thisWindow.before())
  const candidates = [...mine, ...drafts.filter(isUnsaved), ...drafts.slice(0, 1)]
  own = await thisWindow.take(candidates.map(({ window }) => window))
  const draft = candidates.find(({ window }) => window === own)
  draftKeeper.keep = keepDraft
  if (draft) editor.ex = draft.sheet
  else if (drafts.length) editor.ex = blank()
  return draft && isUnsaved(draft) ? draft : undefined
}

function keepDraft(sheet: FigureSheet): void {
  const drafts = storedDrafts()
  const others = drafts.filter(({ window }) => window !== own)
  const isElsewhere = drafts.length > 0 && drafts[0]!.window !== own
  if (isElsewhere && !store.set(PUT_BY, others.filter(isUnsaved).map(toStored))) return
  store.set(DRAFT, toStored({ window: own, sheet, madeFrom: savedContent() }))
}

function storedDrafts(): Draft[] {
  return [store.get<unknown>(DRAFT, null), ...store.get<unknown[]>(PUT_BY, [])].flatMap(entry => {
    const sheet = slim(entry)
    const { window, madeFrom } = (entry ?? {}) as Partial<Draft>
    return sheet ? [{ window: String(window ?? ''), sheet, madeFrom: String(madeFrom ?? '') }] : []
  })
}

function toStored({ sheet, ...about }: Draft) {
  return { ...sheet, ...about }
}

/** Somebody has changed it, it lies in no library, and it is neither the example nor an empty sheet. */
function isUnsaved({ sheet, madeFrom }: Draft): boolean {
  const own = ownSheet(sheet.id)
  const known = [madeFrom, contentOf(blank(sheet.vista)), own && contentOf(own)]
  return !sheet.sample && !known.includes(contentOf(sheet))
}
