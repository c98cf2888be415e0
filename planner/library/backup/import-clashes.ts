import { foldText } from '../../../common/text.ts'
import { groupBy } from '../../core/base/group-by.ts'
import { numberedName } from '../../core/base/text.ts'
import { normalizeExerciseSummary } from '../../core/exercises/exercise-store.ts'
import { itemNouns } from '../../core/folders/folder-store.ts'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import { normalizeSessionSummary } from '../../core/sessions/session-summary.ts'
import { capitalize } from '../../core/time/dates.ts'
import { LIST_NAMES } from '../folders/folder-texts.ts'
import type { BackupEntry } from './backup-file.ts'

/** An item of the file whose name the profile has already. */
export interface Clash {
  readonly kind: ListKind
  readonly name: string
}

/** What to do with the file's item: "add" keeps both. With `all`, the answer also holds for the clashes that follow. */
export interface ClashAnswer {
  readonly act: 'add' | 'replace' | 'skip'
  readonly all: boolean
}

export interface ImportDialogue {
  ask(clash: Clash): Promise<ClashAnswer>
  progress(text: string): void
}

/** An item that the profile has already. */
export interface OwnItem {
  readonly id: string
  readonly name: string
  readonly title?: string
  readonly savedAt: number
  readonly tcopy?: string
  readonly mo?: number
}

/**
 * What becomes of an item of the file. One that clashes with nothing is added. "same": the profile has the same item
 * already. "changed": the profile's item stays, as another device has changed it since the coach chose to replace it.
 */
export interface Settled<Entry> {
  readonly entry: Entry
  readonly act: ClashAnswer['act'] | 'same' | 'changed'
  readonly id: string
  readonly name: string
  /** When the profile's own item was last saved. */
  readonly savedAt?: number
}

/**
 * Makes a function that settles what becomes of the file's items. Call it for one kind of item after the other. No item of
 * the profile is replaced twice: the file's item with the same id goes first, and others of that name are added beside it.
 */
export function settler(
  { ask, progress }: ImportDialogue,
  isSame: (kind: ListKind, entry: BackupEntry, own: OwnItem) => Promise<boolean>,
  makeId: (prefix: string, wanted: string) => string,
) {
  let answer: ClashAnswer | undefined

  return async <Entry extends BackupEntry>(
    kind: ListKind,
    entries: readonly Entry[],
    ownItems: readonly OwnItem[],
  ): Promise<Settled<Entry>[]> => {
    const nameOf = ({ name, title = '' }: Pick<OwnItem, 'name' | 'title'>) =>
      name.trim() || title.trim() || capitalize(itemNouns(kind)[0])
    const ownByName = groupBy(ownItems, own => foldText(nameOf(own)))
    // `namesakes` are the profile's items of the same name; `twin` is the one among them that also has the same id.
    const items = entries.map(entry => {
      const isSession = 'meta' in entry
      const name = nameOf(
        isSession ? normalizeSessionSummary(entry.meta) : normalizeExerciseSummary(entry.ex),
      )
      const namesakes: readonly OwnItem[] = ownByName.get(foldText(name)) ?? []
      return { entry, name, namesakes, twin: namesakes.find(({ id }) => id === entry.id) }
    })
    const taken = new Set([...ownByName.keys(), ...items.map(({ name }) => foldText(name))])
    /** The profile's items that are settled: one of the file's items is the same, or will replace them. */
    const matched = new Set<OwnItem>()
    // "Replace all", answered for exercises, doesn't hold for sessions: the coach is asked again.
    if (answer?.act === 'replace') answer = undefined

    async function settle({ entry, name, namesakes, twin }: (typeof items)[number]): Promise<Settled<Entry>> {
      const candidates = (twin ? [twin] : namesakes).filter(own => !matched.has(own))
      for (const own of candidates) {
        if (nameOf(own) !== name || !(await isSame(kind, entry, own))) continue
        matched.add(own)
        return { entry, act: 'same', id: own.id, name }
      }
      const newId = () => makeId(kind === 'ex' ? 'x' : 't', entry.id)
      const [own] = candidates
      if (!own) return { entry, act: 'add', id: newId(), name }
      if (!answer?.all) answer = await ask({ kind, name })
      const { act } = answer
      if (act === 'replace') matched.add(own)
      if (act !== 'add') return { entry, act, id: own.id, name, savedAt: own.savedAt }
      const freeName = numberedName(name, name => taken.has(foldText(name)))
      taken.add(foldText(freeName))
      return { entry, act, id: newId(), name: freeName }
    }

    const settled: Settled<Entry>[] = []
    for (const item of [...items.filter(({ twin }) => twin), ...items.filter(({ twin }) => !twin)]) {
      progress(`${LIST_NAMES[kind]} ${settled.length + 1} de ${items.length}`)
      settled.push(await settle(item))
    }
    return settled
  }
}
