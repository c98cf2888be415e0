import { sameJson } from '../../core/base/same-json.ts'
import { stableJson } from '../../core/base/stable-json.ts'
import { OFFLINE_NO_DATA_MSG } from '../../core/cloud/cloud-error.ts'
import { updateDoc } from '../../core/cloud/update-doc.ts'
import {
  buildClubOverrides,
  type ClubIdentity,
  type ClubInfo,
  type ClubOverrides,
  type ClubSection,
  clubIdentityKey,
  clubSectionKeys,
  dropClubOverride,
} from '../../core/teams/club-sections.ts'
import { saveCommonKitsAndStaff } from '../../core/teams/kits-store.ts'
import { editClubTeam, saveOwnTeams } from '../../core/teams/save-teams.ts'
import { applyTeamEdits, findOwnTeam, followedBasics } from '../../core/teams/team-lists.ts'
import { normalizeTeamSeason, type OwnTeamList, type TeamBasics } from '../../core/teams/team-model.ts'
import { commonKitsAndStaff, getTeamStore, officialTeamOf } from '../../core/teams/team-store.ts'
import { seasonPart } from '../../core/time/seasons.ts'
import { mergeFields } from '../../core/trees/list-changes.ts'
import { rememberClubCard } from './club-card.ts'
import { withIdentity, withSections } from './club-changes.ts'
import {
  type ClubDraft,
  type ClubEditing,
  clubDraft,
  clubEditing,
  isSameEditing,
  openClubDraft,
  setClubEditing,
  syncDraftLists,
  takeLatestClub,
  updateClubDraft,
  updateDraftInfo,
  withLatestClub,
} from './club-draft.ts'
import { clubOutput } from './club-output.ts'
import { closeOpenCard, clubPageState } from './club-page-state.ts'
import {
  actorIsAdmin,
  clubCloud,
  clubDoc,
  clubIdentity,
  clubInfo,
  clubKey,
  clubOverrideMode,
  clubView,
  editsClubList,
  isClubRead,
  ownClubDoc,
} from './club-store.ts'
import type { ClubTab } from './club-texts.ts'
import {
  clubInfoKey,
  clubInfoOwnPart,
  emptyClubIdentity,
  normalizeClubDoc,
  normalizeClubInfo,
  normalizeClubOverrides,
} from './documents.ts'
import { type Outcome, outcomeOf, queueDocument } from './queue-document.ts'
import { validateTeam } from './season-rules.ts'

/** How the draft of the club is saved, by itself or on demand, and how changes are undone. */

const NOT_SAVED = 'No se pudo guardar el club.'
const NAME_NEEDS_CREST = 'El nombre se guarda junto al escudo.'

/** Whether the draft, including its teams, differs from what is saved. */
export function clubDraftChanged(): boolean {
  const draft = clubDraft()
  if (!draft) return false
  const saved = clubIdentity() ?? emptyClubIdentity()
  return (
    givesBack(draft) ||
    clubIdentityKey(identityOf(draft)) !== clubIdentityKey(saved) ||
    clubInfoKey(draft.info) !== clubInfoKey(clubInfo())
  )
}

/**
 * Saves what the shown profile may change: for the administrator that is the club itself, for a coach with club rights his
 * own values, for anybody else nothing. The change shows before the device has queued it.
 */
function persistClub(identity: ClubIdentity, info: ClubInfo): Outcome {
  if (!clubOverrideMode() && !actorIsAdmin()) return ''
  const cloud = clubCloud()
  if (!cloud || !isClubRead()) {
    if (cloud) for (const store of [clubDoc, ownClubDoc]) store.reload(cloud).catch(() => {})
    return OFFLINE_NO_DATA_MSG
  }
  const club = identity.logo ? identity : null
  return clubOverrideMode() ? saveOwnValues(club, info) : saveClubDoc(club, info)
}

function saveClubDoc(club: ClubIdentity | null, info: ClubInfo): Outcome {
  const { tree, club: seenClub, info: seenInfo } = clubDoc.getState()
  if (clubKey(club, info) === clubKey(seenClub, seenInfo)) return ''
  const isNewClub = clubIdentityKey(club) !== clubIdentityKey(seenClub)
  const document = { v: 3, club, info, t: Date.now() }
  const saving = queueDocument(clubCloud()!, `${tree}/opts/club`, document, NOT_SAVED, stored => {
    const latest = normalizeClubDoc(stored)
    return {
      ...document,
      club: isNewClub ? withIdentity(latest.club, seenClub, club) : latest.club,
      info: mergeFields(latest.info, seenInfo, info),
    }
  })
  return shownWhileSaved(saving, isSaved =>
    clubDoc.show(tree, isSaved ? { club, info } : { club: seenClub, info: seenInfo }),
  )
}

function saveOwnValues(club: ClubIdentity | null, info: ClubInfo): Outcome {
  const saved = clubDoc.getState()
  const { tree, overrides } = ownClubDoc.getState()
  const givenBack = clubDraft()?.resetSecs ?? []
  const kept = givenBack.reduce<ClubOverrides | null>(
    (own, section) => dropClubOverride(own, section),
    overrides,
  )
  const next = buildClubOverrides(saved.club, saved.info, kept, club, info)
  const [seen, made] = [overrides?.sec ?? {}, next?.sec ?? {}]
  if (stableJson(made) === stableJson(seen)) return ''
  const cloud = clubCloud()!
  const path = `${tree}/opts/inst`
  const change = (stored: unknown): ClubOverrides | undefined => {
    const sec = withSections(normalizeClubOverrides(stored).sec, seen, made)
    return Object.keys(sec).length ? { v: 1, t: Date.now(), sec } : undefined
  }
  // If the coach has no own values left, the document is deleted, unless another device has stored some in it meanwhile.
  const giveAllBack = async () => {
    if (!(await updateDoc(cloud, path, change))) await cloud.doc(path).delete()
  }
  const saving = next
    ? queueDocument(cloud, path, next, NOT_SAVED, change)
    : outcomeOf(giveAllBack(), NOT_SAVED)
  return shownWhileSaved(saving, isSaved => ownClubDoc.show(tree, { overrides: isSaved ? next : overrides }))
}

/** Shows a change while it is being saved. If that fails, the draft keeps it as an unsaved change. */
function shownWhileSaved(saving: Outcome, show: (isSaved: boolean) => void): Outcome {
  if (typeof saving === 'string') return saving
  const edited = clubEditing()
  show(true)
  return saving.then(failure => {
    if (failure && edited && isSameEditing(edited)) setClubEditing({ seen: edited.seen })
    if (failure) show(false)
    return failure
  })
}

/** Whether the user has changed what `autosaveClub` saves; teams, kits and staff don't count. */
function hasChangesToAutosave(): boolean {
  const editing = clubEditing()
  if (!editing) return false
  const { draft, seen } = editing
  return givesBack(draft) || clubKey(identityOf(draft), draft.info) !== clubKey(seen.club, seen.info)
}

/**
 * Saves identity and info if they were changed, and offers to undo a change of the crest or the colours.
 * Returns false, after telling the user why, if they could not be saved.
 */
export async function autosaveClub(): Promise<boolean> {
  if (!hasChangesToAutosave()) return true
  const edited = clubEditing()!
  const { draft, tried } = withLatestClub(edited)
  const attempt = JSON.stringify([clubKey(identityOf(draft), draft.info), draft.resetSecs])
  if (attempt === tried) return false
  setClubEditing({ tried: attempt })

  const view = clubView()
  const before = clubIdentity() ?? emptyClubIdentity()
  const saving = persistClub(identityOf(draft), clubInfoOwnPart(draft.info))
  if (saving && typeof saving === 'string') {
    clubOutput.alert(saving)
    return false
  }
  // A name without a crest isn't saved and leaves the draft. It is kept here for a crest that may still follow.
  if (losesName(draft)) setClubEditing({ name: draft.name })
  updateClubDraft(saved => {
    saved.resetSecs = []
    if (losesName(saved)) Object.assign(saved, clubIdentity() ?? emptyClubIdentity())
  })
  setClubEditing({ tried: '' })
  // While a card is open, what was saved is noted in `seen` only here. If the card is cancelled, the draft gets its old
  // values back, and these are saved again only because they differ from `seen`.
  const saved = clubDraft()!
  if (clubPageState.getState().closeCard)
    setClubEditing({ seen: { club: identityOf(saved), info: clubInfoOwnPart(saved.info) } })
  void rememberClubCard()

  const failure = await saving
  if (failure) {
    // What could not be saved is tried again only with the next change.
    if (isSameEditing(edited)) setClubEditing({ tried: attempt })
    clubOutput.alert(failure)
    return false
  }
  if (losesName(draft)) clubOutput.warn(NAME_NEEDS_CREST)
  else if (clubIdentityKey(crestOf(draft)) === clubIdentityKey(crestOf(before))) clubOutput.toast('Guardado')
  else
    toastWithUndo(() => {
      restoreClubCrest(before, identityOf(draft))
      clubPageState.setState({ tab: 'ident' })
      clubPageState.getState().ir?.()
    }, view)
  return true
}

function crestOf({ logo, c1, c2, pal, nobg }: ClubIdentity): Omit<ClubIdentity, 'name'> {
  return { logo, c1, c2, pal, nobg }
}

/** Takes back a change of the crest. A name that was lost with the crest comes back, unless another was written since. */
async function restoreClubCrest(before: ClubIdentity, made: ClubIdentity): Promise<void> {
  closeOpenCard()
  const draft = clubDraft()
  const now = draft ? identityOf(draft) : (clubIdentity() ?? emptyClubIdentity())
  const restored = withIdentity(now, made, before)
  const identity = { ...restored, name: restored.logo ? now.name || before.name : '' }
  updateClubDraft(shown => Object.assign(shown, identity))
  const info = clubInfoOwnPart(draft?.info ?? clubInfo())
  const failure = await persistClub(identity, info)
  if (failure) {
    clubOutput.alert(failure)
    return
  }
  setClubEditing({ tried: '', crest: undefined })
  void rememberClubCard()
  clubOutput.toast('Deshecho')
}

/** Saves the whole draft. Returns false, after telling the user why, if any of it could not be saved. */
export async function saveClub(): Promise<boolean> {
  takeLatestClub()
  const edited = clubEditing()
  if (!edited) return true
  const info = normalizeClubInfo(edited.draft.info)
  const { kits = [], ct = [] } = info
  const common = commonKitsAndStaff()
  const isNew = stableJson([kits, ct]) !== stableJson([common.kits, common.ct])
  const view = clubView()
  // If another profile is opened meanwhile, the rest is refused: it would be saved among that profile's data.
  const refusal = () => (clubView() === view ? '' : NOT_SAVED)
  const teams = await saveDraftTeams(edited)
  const failure =
    teams.failure ||
    refusal() ||
    (isNew && (await saveCommonKitsAndStaff({ kits, ct }))) ||
    refusal() ||
    (await persistClub(identityOf(edited.draft), clubInfoOwnPart(info)))
  if (failure) {
    clubOutput.alert(failure)
    return false
  }
  void rememberClubCard()
  if (isSameEditing(edited)) openClubDraft()
  const nameless = losesName(edited.draft) ? NAME_NEEDS_CREST : ''
  showOutcome(teams.refusal || lostSeasonMessage(edited) || nameless, 'Guardado')
  return true
}

/** Saves the draft's teams, then calls `after`. Returns false, after telling the user why, if they could not be saved. */
export async function saveClubTeams(after?: () => void): Promise<boolean> {
  const edited = clubEditing()
  if (!edited) return true
  const open = openCards(edited)
  const { failure, refusal } = await saveDraftTeams(edited)
  if (failure) {
    clubOutput.alert(failure)
    return false
  }
  // A card that was opened during the wait has not been saved: the draft must keep it as it is.
  if (isSameEditing(edited)) syncDraftLists(openCards(clubEditing()!).every(id => open.includes(id)))
  after?.()
  showOutcome(refusal || lostSeasonMessage(edited), 'Guardado')
  return true
}

function openCards({ draft }: ClubEditing): (string | undefined)[] {
  return (draft.info.eq ?? []).filter(team => team.ed).map(team => team.id)
}

/**
 * If another device has begun a team's next season meanwhile, returns a message that the changes of the old one are not
 * saved; else an empty text.
 */
function lostSeasonMessage({ draft, teams }: ClubEditing): string {
  for (const team of draft.info.eq ?? []) {
    const [was, is] = [teams, getTeamStore().own].map(list => findOwnTeam(list, team.id ?? ''))
    if (!was || !is || team.t !== was.t || is.t === was.t) continue
    if (!sameJson(normalizeTeamSeason(team), seasonPart(was)))
      return `Otro dispositivo ha pasado «${is.n}» a la ${is.t}. Tus cambios en la ${was.t} no se han guardado.`
  }
  return ''
}

interface TeamsSaved {
  /** Why nothing was saved; empty when it was. */
  readonly failure: string
  /** Why a change was refused in the club's list; empty when none was. */
  readonly refusal: string
}

/** Saves the draft's teams and deletes those missing from it. An emptied name is refused: it would delete its team, too. */
async function saveDraftTeams({ draft, teams }: ClubEditing): Promise<TeamsSaved> {
  const listed = draft.info.eq ?? []
  for (const [i, team] of listed.entries()) {
    const isUnnamed = !team.n.trim()
    // A new team without a name is not saved at all, and a closed card was checked when it was accepted.
    if ((isUnnamed && !team.id) || (!isUnnamed && !team.ed)) continue
    const message = validateTeam(team)
    if (!message) continue
    updateDraftInfo(info => Object.assign(info.eq![i]!, { err: message, ed: true }))
    return { failure: message, refusal: '' }
  }
  const edited = normalizeClubInfo({ eq: listed }).eq ?? []
  // Both start at once, because the team's card is about to close. `useFolderChoices` in it must still see the team store
  // change: only then does it pass on what the coach chose for the folders of deleted mesocycles.
  const [refusal, failure] = await Promise.all([changeClubList(edited, teams), saveOwnTeams(edited, teams)])
  return { failure, refusal }
}

/**
 * Writes the administrator's changes of club teams to the club's list, except a name that he uses only for himself. Start
 * this before `saveOwnTeams`: if the page closes in between, his own teams take over the values of the club's list. Returns
 * the first refusal.
 */
async function changeClubList(edited: readonly unknown[], seen: OwnTeamList): Promise<string> {
  if (!editsClubList()) return ''
  const changes = applyTeamEdits(seen, getTeamStore().club, edited).doc.eq.map(team => {
    const official = officialTeamOf(team)
    const was = findOwnTeam(seen, team.id)
    if (!official || !was) return ''
    const wanted = mergeFields<TeamBasics>(official, was, { ...was, ...followedBasics(team, official) })
    return sameJson(wanted, official) ? '' : editClubTeam(official.id, wanted)
  })
  return (await Promise.all(changes)).find(Boolean) ?? ''
}

// Back to the club's values, or to the app's logo

/** Replaces a coach's own values in a section with the club's. */
export function restoreClubSections(section: ClubSection): void {
  if (!clubOverrideMode()) return
  const { club, info } = clubDoc.getState()
  updateClubDraft(draft => {
    if (section === 'esc') Object.assign(draft, club ?? emptyClubIdentity())
    for (const key of clubSectionKeys(section)) Object.assign(draft.info, { [key]: info[key] })
    if (!draft.resetSecs.includes(section)) draft.resetSecs.push(section)
  })
  setClubEditing({ crest: undefined })
}

/** Removes name, crest and colours from the draft: the app then shows its own logo. */
export function takeBrandLogo(): void {
  updateClubDraft(draft => Object.assign(draft, emptyClubIdentity()))
  setClubEditing({ crest: undefined })
}

// Leaving the page, offering to undo, and opening a tab

/** Returns true if the change of view must wait: the page then asks what to do with unsaved changes. */
export function clubLeaveGuard(go: () => void): boolean {
  closeOpenCard()
  if (clubPageState.getState().auto) void autosaveClub()
  if (!clubDraftChanged()) return false
  setClubEditing({ leaveGo: go })
  return true
}

/** The same for leaving the profile. Kits and staff are saved first: if that fails, the profile stays open. */
export async function leaveClub(go: () => void): Promise<void> {
  closeOpenCard()
  if (await clubPageState.getState().saveLists?.()) return
  if (!clubLeaveGuard(go)) go()
}

/** Has the browser ask before it closes a page with unsaved changes. */
export function holdUnsavedPage(leaving: Event): void {
  if (clubDraftChanged()) leaving.preventDefault()
}

/** Saves the draft at once, even if the user is typing in another field, and offers to undo the last change. */
export async function saveWithUndo(undo: () => void): Promise<void> {
  const view = clubView()
  if (!(await autosaveClub())) return
  toastWithUndo(() => {
    undo()
    clubOutput.toast('Deshecho')
  }, view)
}

/**
 * Offers to undo a change that is saved outside the draft. `saving` and `undo` return an empty text, or why they failed.
 * If `saving` fails, the caller must tell the user.
 */
export async function offerUndoOnceSaved(
  saving: Promise<string>,
  undo: () => Promise<string>,
): Promise<void> {
  const view = clubView()
  if (!(await saving)) toastWithUndo(async () => showOutcome(await undo(), 'Deshecho'), view)
}

function showOutcome(failure: string, done: string): void {
  if (failure) clubOutput.warn(failure)
  else clubOutput.toast(done)
}

/** The offer to undo outlives the page, but must not change the club of a profile that is opened later. */
function toastWithUndo(hacer: () => void, view = clubView()): void {
  clubOutput.toast('Guardado', {
    texto: 'Deshacer',
    hacer: () => (clubView() === view ? hacer() : clubOutput.alert('Ya no se puede deshacer.')),
  })
}

/** Returns a function that opens a tab of the club's page and then runs `action`. */
export function clubTabAction(tab: ClubTab, action: () => void): () => void {
  return () => {
    const { auto, ir } = clubPageState.getState()
    closeOpenCard()
    clubPageState.setState({ tab })
    if (auto || !ir) return action()
    clubPageState.setState({ pend: action })
    ir()
  }
}

function losesName({ name, logo }: ClubDraft): boolean {
  return !logo && !!name.trim()
}

function givesBack(draft: ClubDraft): boolean {
  return draft.resetSecs.length > 0
}

/** The draft's identity as it is stored. */
function identityOf({ name, logo, c1, c2, pal, nobg }: ClubDraft): ClubIdentity {
  return { name: name.trim(), logo, c1, c2, pal, nobg }
}
