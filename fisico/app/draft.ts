import { windowName } from '../../common/window-name.ts'
import { blank, type FigureSheet, normalizeSheet, uid } from '../engine/sheet.ts'
import { draftKeeper, editor } from '../engine/state.ts'
import { type Draft, device, takeEarlier } from './device.ts'
import { contentOf, ownSheet } from './own-sheets.ts'
import { isGivenUp, savedContent } from './screens.ts'

/** Gives this window its name. */
const thisWindow = windowName('velmar-fisico')
/** This window's name. Each window keeps a draft of its own. */
let own = ''

/**
 * Opens a draft: this window's own from before a reload, else an unsaved one that a closed window has left, else the
 * latest; never one that is open in another window. Returns the draft if it has unsaved changes.
 */
export async function openDraft(): Promise<Draft | undefined> {
  const drafts = await storedDrafts()
  const mine = drafts.filter(({ window }) => window === thisWindow.before())
  const candidates = [...mine, ...drafts.filter(isUnsaved), ...drafts.slice(0, 1)]
  own = await thisWindow.take(candidates.map(({ window }) => window))
  const draft = candidates.find(({ window }) => window === own)
  draftKeeper.keep = keepDraft
  for (const other of drafts) if (other !== draft && !isUnsaved(other)) forget(other)
  // The editor starts with an example, which is only for the first visit.
  if (draft) editor.ex = normalizeSheet(draft.sheet)!
  else if (drafts.length) editor.ex = blank()
  return draft && isUnsaved(draft) ? draft : undefined
}

function keepDraft(sheet: FigureSheet): void {
  const draft: Draft = { window: own, at: Date.now(), sheet, madeFrom: savedContent(), isGivenUp }
  void device.write('kept', kept => kept.put(draft, ['draft', own]))
}

/** Deletes a draft, unless its window has written it again meanwhile. */
function forget({ window, at }: Draft): void {
  void device.change('kept', async kept => {
    const now = (await kept.get(['draft', window])) as Draft | undefined
    if (now?.at === at) await kept.delete(['draft', window])
  })
}

/** All drafts, the latest first. */
async function storedDrafts(): Promise<Draft[]> {
  let drafts: Draft[] = []
  await device.change('kept', async kept => {
    // Arrays sort after all strings, so this range holds the drafts of all windows.
    drafts = (await kept.getAll(IDBKeyRange.bound(['draft'], ['draft', []]))) as Draft[]
    // The draft of an earlier version of the app is treated as if a closed window had left it.
    const [sheet] = (await takeEarlier(kept, 'velmar-fisico-draft')).map(normalizeSheet)
    if (!sheet || drafts.some(draft => contentOf(draft.sheet) === contentOf(sheet))) return
    const earlier: Draft = { window: uid(), at: 0, sheet, madeFrom: '' }
    drafts.push(earlier)
    await kept.put(earlier, ['draft', earlier.window])
  })
  return drafts.sort((one, other) => other.at - one.at)
}

/** Whether a draft has changes that the library doesn't have, and is neither the example nor an empty sheet. */
function isUnsaved({ sheet, madeFrom }: Draft): boolean {
  const own = ownSheet(sheet.id)
  const known = [madeFrom, contentOf(blank(sheet.vista)), own && contentOf(own)]
  return !sheet.sample && !known.includes(contentOf(sheet))
}
