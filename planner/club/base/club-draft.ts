import { useLayoutEffect } from 'react'
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import type { Picture } from '../../../common/image.ts'
import { sameJson } from '../../core/base/same-json.ts'
import type { ClubIdentity, ClubInfo, ClubSection } from '../../core/teams/club-sections.ts'
import { findOwnTeam, type ListedTeam } from '../../core/teams/team-lists.ts'
import type { OwnTeamList, Team } from '../../core/teams/team-model.ts'
import { getTeamStore } from '../../core/teams/team-store.ts'
import { mergeFields } from '../../core/trees/list-changes.ts'
import { withIdentity } from './club-changes.ts'
import { clubPageState } from './club-page-state.ts'
import { clubIdentity, clubInfo, clubSession, isClubRead } from './club-store.ts'
import { clubInfoOwnPart, emptyClubIdentity } from './documents.ts'

/** The club is edited in a single draft. Every change replaces it by a changed copy: what was read of it stays the same. */

export interface ClubDraft extends ClubIdentity {
  info: DraftInfo
  /** The sections in which a coach gives up his own values for the club's. */
  resetSecs: ClubSection[]
}

export interface DraftInfo extends Omit<ClubInfo, 'eq'> {
  eq?: DraftTeam[]
}

/** A team with the state of its card, which is open while `ed` is set. */
export type DraftTeam = Omit<ListedTeam, 'id'> & {
  id?: string
  ed?: boolean
  /** The mesocycle whose form is open. */
  sh?: number | null
  err?: string | undefined
}

/** The draft and what goes with it. */
export interface ClubEditing {
  /** Stays the same until the draft is closed. */
  readonly id: symbol
  readonly draft: ClubDraft
  /** The club that the draft was made of: what differs from it was changed in the draft. */
  readonly seen: SeenClub
  /** What the last attempt to save wanted to store, as a text: if it failed, the same content is not tried again. */
  readonly tried: string
  /** The stored teams that the draft's list was made of. */
  readonly teams: OwnTeamList
  /** The picture that the crest is made of; absent for a crest that was stored. */
  readonly crest?: Picture | undefined
  /** The club's name, if it was typed while there was no crest: it is stored only together with one. */
  readonly name?: string
  /** A change of view that waits until the user has decided about unsaved changes. */
  readonly leaveGo?: (() => void) | undefined
}

interface SeenClub {
  readonly club: ClubIdentity | null
  readonly info: ClubInfo
}

export const draftStore = createStore<{ readonly editing: ClubEditing | undefined }>(() => ({
  editing: undefined,
}))

export const clubEditing = (): ClubEditing | undefined => draftStore.getState().editing
export const clubDraft = (): Readonly<ClubDraft> | undefined => clubEditing()?.draft

export const clubDraftInfo = (): Readonly<DraftInfo> => clubDraft()?.info ?? clubInfo()

export const isSameEditing = (edited: ClubEditing): boolean => clubEditing()?.id === edited.id

/** Keeps a draft open for as long as a page shows; another profile's club gets a new one. */
export function useClubDraft(): Readonly<ClubDraft> | undefined {
  const visit = useStore(clubSession, session => session.visit)
  // biome-ignore lint/correctness/useExhaustiveDependencies: every load drops the draft
  useLayoutEffect(() => {
    openClubDraft()
    return closeClubDraft
  }, [visit])
  return useStore(draftStore, clubDraft)
}

export function useDraftInfo(): Readonly<DraftInfo> {
  return useStore(draftStore, clubDraftInfo)
}

/** Begins a draft, which is a fresh copy of the stored club. */
export function openClubDraft(): void {
  const draft = { ...(clubIdentity() ?? emptyClubIdentity()), info: { eq: [], ...clubInfo() }, resetSecs: [] }
  const teams = getTeamStore().own
  draftStore.setState({ editing: { id: Symbol(), draft, seen: storedClub(), tried: '', teams } })
}

export function closeClubDraft(): void {
  if (clubEditing()) draftStore.setState({ editing: undefined })
}

/** The stored team, as it was when the draft took it over last; nothing for a new team. */
export function seenTeam({ id = '' }: DraftTeam): Team | undefined {
  const editing = clubEditing()
  return editing && findOwnTeam(editing.teams, id)
}

/** Without an open draft, this does nothing, nor do the changes below. */
export function setClubEditing(change: Partial<ClubEditing>): void {
  const editing = clubEditing()
  if (editing) draftStore.setState({ editing: { ...editing, ...change } })
}

/** `change` writes into a copy, which becomes the draft. */
export function updateClubDraft(change: (draft: ClubDraft) => void): void {
  const draft = structuredClone(clubDraft())
  if (!draft) return
  change(draft)
  setClubEditing({ draft })
}

export function updateDraftInfo(change: (info: DraftInfo) => void): void {
  updateClubDraft(draft => change(draft.info))
}

/**
 * Brings kits, staff and teams of the draft up to date. Unless `force` is set, an open team's card limits this: no team is
 * added or removed, teams that were changed in the draft stay, and while an entry is being edited nothing happens.
 */
export function syncDraftLists(force = false): void {
  const editing = clubEditing()
  if (!editing) return
  const { draft } = editing
  const { eq = [], kits, ct } = clubInfo()
  const isOpen = !force && draft.info.eq?.some(team => team.ed)
  if (isOpen && clubPageState.getState().closeCard) return
  const teams = isOpen ? withLatestTeams(editing) : { eq, teams: getTeamStore().own }
  setClubEditing({
    draft: { ...draft, info: { ...draft.info, kits, ct, eq: teams.eq } },
    teams: teams.teams,
  })
}

/** Takes over what other devices have saved of the draft's teams, except for teams that were changed in the draft. */
function withLatestTeams({ draft, teams }: ClubEditing): { eq: DraftTeam[]; teams: OwnTeamList } {
  const latest = new Map<string, Team>()
  const eq = (draft.info.eq ?? []).map(team => {
    const { ed, sh, err, g } = team
    const latestTeam = findOwnTeam(getTeamStore().own, team.id ?? '')
    if (!latestTeam || !sameJson(withoutCard(team), findOwnTeam(teams, latestTeam.id))) return team
    latest.set(latestTeam.id, latestTeam)
    // The open form stays with its mesocycle, which may have another position now.
    const form = team.ms[sh ?? -1]?.id
    return { ...latestTeam, ed, sh: latestTeam.ms.findIndex(({ id }) => id === form), err, g }
  })
  const withLatest = (list: readonly Team[]) => list.map(team => latest.get(team.id) ?? team)
  return { eq, teams: { ...teams, eq: withLatest(teams.eq), gr: withLatest(teams.gr) } }
}

/** The team without the state of its card. */
export function withoutCard({ ed, sh, err, g, ...team }: DraftTeam): Omit<Team, 'id'> {
  return team
}

const storedClub = (): SeenClub => ({ club: clubIdentity(), info: clubInfoOwnPart(clubInfo()) })

/**
 * Brings what the user has not changed in the draft up to date with the stored club. While a card is open, it does
 * nothing: the card knows its entry by its position.
 */
export function refreshClubDraft(): void {
  if (!clubPageState.getState().closeCard) takeLatestClub()
}

export function takeLatestClub(): void {
  const editing = clubEditing()
  const latest = editing && withLatestClub(editing)
  if (latest !== editing) setClubEditing(latest!)
}

/** The draft with what other devices have stored meanwhile: without that, saving it would delete what they added. */
export function withLatestClub(editing: ClubEditing): ClubEditing {
  const { draft, seen } = editing
  const now = storedClub()
  if (!isClubRead() || sameJson(now, seen)) return editing
  const made = clubInfoOwnPart(draft.info)
  const info = mergeFields(now.info, seen.info, made)
  // The draft's own texts stay as they are being typed, blanks included.
  const own = Object.entries(draft.info).filter(([key]) => sameJson(info[key as 'sg'], made[key as 'sg']))
  const identity = withIdentity(now.club ?? emptyClubIdentity(), seen.club ?? emptyClubIdentity(), draft)
  return {
    ...editing,
    draft: { ...draft, ...identity, info: { ...info, ...Object.fromEntries(own) } },
    seen: now,
  }
}
