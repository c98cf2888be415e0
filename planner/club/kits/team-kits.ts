import { createStore } from 'zustand/vanilla'
import { taskQueue } from '../../core/base/pace.ts'
import { sameJson } from '../../core/base/same-json.ts'
import { stableJson } from '../../core/base/stable-json.ts'
import {
  copyKitsAndStaff,
  kitsAndStaffOf,
  kitsAndStaffOfClubTeam,
  saveKitsAndStaff,
  setKitsShared,
} from '../../core/teams/kits-store.ts'
import type { Kit, KitsAndStaff, KitsOrStaff, Team } from '../../core/teams/team-model.ts'
import { NO_PROFILE, refusalOf } from '../../core/teams/team-refusals.ts'
import {
  clubTeams,
  getTeamStore,
  officialTeamOf,
  teamStore,
  teamStoreIsAdmin,
  teamStoreIsRoot,
  visibleTeams,
} from '../../core/teams/team-store.ts'
import { mergeLists } from '../../core/trees/list-changes.ts'
import { clubOutput } from '../base/club-output.ts'
import { clubPageState, isBeingEdited } from '../base/club-page-state.ts'
import { clubCloud } from '../base/club-store.ts'
import { shownKits } from './kits.ts'

/** Edits of one team's kits or staff. Changes return an empty text, or the sentence that says why they failed. */

export type KitsTeam = Pick<Team, 'id' | 'n' | 'k'>
type ListChange<P extends KitsOrStaff> = (list: Readonly<KitsAndStaff[P]>) => KitsAndStaff[P]

const TYPING_PAUSE_MS = 800

/**
 * While the data of the account's first profile are open, the administrator edits the kits and staff of all club teams, too.
 * For any other profile, only its own teams show.
 */
export const editsClubTeams = (): boolean => teamStoreIsRoot() && teamStoreIsAdmin()
export const kitsTeams = (): KitsTeam[] =>
  editsClubTeams()
    ? [...clubTeams(), ...visibleTeams().filter(team => !officialTeamOf(team))]
    : [...visibleTeams()]

const only = (part: KitsOrStaff) => ({ kits: part === 'kits', ct: part === 'ct' })

/** Reads and writes run one after the other: a tab that opens must read what the tab before it is still saving. */
const queue = taskQueue()
const inTurn = (change: () => Promise<string>) => queue(() => refusalOf(change))

/** The editors on screen. */
const shownEditors = new Set<{ flush(): Promise<string>; load(): Promise<void> }>()

/** Holds a team's kits or its staff while they are edited, and saves each change: at once, or when the typing pauses. */
export function teamListEditor<P extends KitsOrStaff>(part: P, teamId: string) {
  const { tree } = getTeamStore()
  const state = createStore<{ list?: KitsAndStaff[P]; failure: string }>(() => ({ failure: '' }))
  let unsaved: KitsAndStaff[P] | undefined
  /** The list as last read or saved. Only what `unsaved` changes in it is written. */
  let seen: KitsAndStaff[P] | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Tells the app that this list has no unsaved changes any more; `change` has told it that there are some. */
  let release = () => {}

  async function load(): Promise<void> {
    const failure = await inTurn(async () => {
      const lists = await kitsAndStaffOf(teamId)
      if (unsaved || (seen && isBeingEdited())) return ''
      seen = lists[part]
      state.setState({ list: seen })
      return ''
    })
    state.setState({ failure })
  }

  function change(edit: ListChange<P>, isTyping = false): void {
    const { list } = state.getState()
    if (!list) return
    const next = edit(list)
    if (!unsaved) {
      // An unchanged list is not saved: that could undo what another device saves at the same moment.
      if (sameJson(next, list)) return
      clubCloud()?.hold(
        new Promise<void>(resolve => {
          release = resolve
        }),
      )
    }
    unsaved = next
    state.setState({ list: unsaved })
    clearTimeout(timer)
    timer = setTimeout(flush, isTyping ? TYPING_PAUSE_MS : 0)
  }

  /** One save at a time: a second one would write the same edits again, over what other devices did in between. */
  const saveQueue = taskQueue()
  const flush = () => {
    clearTimeout(timer)
    return saveQueue(save)
  }

  /** What could not be saved is tried again by the next flush. */
  async function save(): Promise<string> {
    const list = unsaved
    if (!list) return ''
    // A team without stored kits shows a default one. The edit began from that, so the compared lists need it, too.
    const withDefaultKit = (list: readonly unknown[]) =>
      part === 'kits' ? shownKits(list as readonly Kit[]) : list
    const merge = (stored: readonly unknown[]) =>
      mergeLists<unknown>(withDefaultKit(stored), withDefaultKit(seen ?? []), list) as KitsAndStaff[P]
    const failure = await storeChange(part, teamId, merge, tree)
    if (failure) {
      clubOutput.warn(failure)
      return failure
    }
    seen = list
    if (unsaved === list) {
      unsaved = undefined
      release()
      void load()
    }
    return ''
  }

  /** Loads the list; the returned function saves what is pending. */
  function show(): () => void {
    const editor = { flush, load }
    shownEditors.add(editor)
    clubPageState.setState({ saveLists: flushTeamLists })
    let end = () => {}
    const refresh = () =>
      inTurn(async () => {
        await kitsAndStaffOf(teamId, true)
        return ''
      })
    const follow = () => {
      end()
      end = clubCloud()?.follow([...getTeamStore().kits.keys()]) ?? end
    }
    const subscriptions = [
      teamStore.subscribe((now, before) => now.kits !== before.kits && void load()),
      // `load` changes nothing while a card is open, so it runs again when the card closes.
      clubPageState.subscribe((now, before) => before.closeCard && !now.closeCard && void load()),
    ]
    // A list that was read before shows at once, then the newest one from the cloud, which is followed from then on.
    void load().then(refresh).then(follow)
    return () => {
      shownEditors.delete(editor)
      for (const unsubscribe of subscriptions) unsubscribe()
      end()
      // Even after a failure, this no longer counts as unsaved work: nothing will try again.
      void flush().then(release)
    }
  }

  return { state, show, load, change, flush }
}

/** Changes a team's stored list, even if no editor shows it. The editors on screen load their lists again. */
export function changeTeamList<P extends KitsOrStaff>(
  part: P,
  teamId: string,
  edit: ListChange<P>,
): Promise<string> {
  const { tree } = getTeamStore()
  return afterFlush(async () => {
    const failure = await storeChange(part, teamId, edit, tree)
    await Promise.all([...shownEditors].map(editor => editor.load()))
    return failure
  })
}

/** Stops at the first team that fails. */
export function copyToTeams(part: KitsOrStaff, fromId: string, toIds: readonly string[]): Promise<string> {
  return afterFlush(async () => {
    for (const id of toIds) {
      const failure = await inTurn(() => copyKitsAndStaff(fromId, id, only(part)))
      if (failure) return failure
    }
    return ''
  })
}

export function setPartShared(part: KitsOrStaff, shared: boolean, fromId?: string): Promise<string> {
  return afterFlush(() => inTurn(() => setKitsShared(part, shared, fromId)))
}

/** Whether sharing this club team's kits would replace other teams' kits; a sentence if they can't be read. */
export async function replacesOtherKits(fromId: string): Promise<boolean | string> {
  let replaces = false
  const compare = async () => {
    const own = stableJson((await kitsAndStaffOfClubTeam(fromId)).kits)
    const all = await Promise.all(clubTeams().map(({ id }) => kitsAndStaffOfClubTeam(id)))
    replaces = all.some(({ kits }) => kits.length && stableJson(kits) !== own)
    return ''
  }
  return (await afterFlush(() => inTurn(compare))) || replaces
}

/** Waits until every edit is stored. */
export function flushTeamLists(): Promise<string> {
  return afterFlush(() => inTurn(async () => ''))
}

async function afterFlush(then: () => Promise<string>): Promise<string> {
  const failures = await Promise.all([...shownEditors].map(editor => editor.flush()))
  return failures.find(Boolean) ?? then()
}

/** `tree` is the one that was open when the change was made. If another profile has been opened since, nothing is saved. */
function storeChange<P extends KitsOrStaff>(
  part: P,
  teamId: string,
  edit: ListChange<P>,
  tree: string,
): Promise<string> {
  return inTurn(async () => {
    const lists = await kitsAndStaffOf(teamId, true)
    return getTeamStore().tree === tree
      ? saveKitsAndStaff(teamId, { ...lists, [part]: edit(lists[part]) })
      : NO_PROFILE
  })
}
