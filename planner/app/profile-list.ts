import { sleep } from '../core/base/pace.ts'
import { isRecord, listOf } from '../core/base/stored.ts'
import { encodeCloudDoc } from '../core/cloud/encode.ts'
import { cloudStore } from '../core/cloud/signed-in.ts'
import type { DocSnapshot } from '../core/cloud/store.ts'
import {
  holdsNoProfile,
  type ProfileList,
  profilesDocument,
  profilesPath,
  readProfiles,
} from '../core/profile/account-docs.ts'
import { keepWork, readWork, type WorkKey } from '../core/profile/device-work.ts'
import { type Profile, type ProfilePrefs, prefsProfile, type Theme } from '../core/profile/profile.ts'
import { setReportOptions } from '../core/profile/report-options.ts'
import { isAdmin } from '../core/profile/roles.ts'
import { onTeamRenames } from '../core/teams/team-store.ts'
import { mergeEntries, mergeFields, onlyChanges } from '../core/trees/list-changes.ts'
import { popWarning } from '../shell/dialogs/toast.ts'
import { accountKey, getApp, type ProfilesEdit, setApp } from './app-state.ts'

/**
 * The account's profiles. Other devices change the same document: a change made on this device shows at once, but waits
 * until it can be applied to the server's latest list. Applied to an old copy, it would undo what others have done.
 */
type Profiles = readonly Profile[]

/** How long a typed PIN waits for the server's latest list. */
const MOMENT_MS = 1500

/** How long after a failure the server is asked again: not every device notices that it is back online. */
const RETRY_MS = 60_000

/** Shows the profiles. If the server is slow, those of the device's copy come first, and the server's when it answers. */
export async function reloadProfiles(uid: string): Promise<void> {
  const document = cloudStore.doc(profilesPath(uid))
  const answer = document.getLatest()
  const first = await document.get().then(
    known => (known.exists ? known : answer),
    () => answer,
  )
  showRead(uid, first)
  if (first.fromCache)
    answer.then(
      later => showRead(uid, later),
      () => {},
    )
  void uploadProfiles()
}

/** The latest list that can be had within a moment; a later one shows when it comes. */
export async function getLatestProfiles(): Promise<Profiles> {
  const uid = accountKey()
  const show = async () => showRead(uid, await cloudStore.doc(profilesPath(uid)).getLatest())
  await Promise.race([show().catch(() => {}), sleep(MOMENT_MS)])
  return getApp().profs
}

/** Loads the profiles of an account that has just been opened, with the changes that this device has still to write. */
export async function loadProfiles(uid: string): Promise<void> {
  setApp({ unsaved: await unsavedOf(uid) })
  await reloadProfiles(uid)
}

/**
 * Saves the list `made`, which the user made of the list `seen`. Settles once that is in the cloud, or kept on the
 * device until the server answers; fails when there is no room for it.
 */
export async function saveProfiles(seen: Profiles, made: Profiles, cats?: readonly string[]): Promise<void> {
  const { account, profs, tcats, unsaved } = getApp()
  // A dialog may still save just after a sign-out.
  if (!account) return
  const edit = { ...onlyChanges(seen, made), admin: adminOf(seen)?.id, cats }
  const next = withEdit({ list: profs, cats: tcats }, edit)
  // Fails if the list is too large to be stored, before it is shown or kept.
  encodeCloudDoc(profilesDocument(next))
  const keeping = keepUnsaved([...unsaved, edit])
  showProfiles(next)
  await uploadProfiles()
  if (getApp().unsaved.length) await keeping
}

export async function setTeams(profileId: string, teams: readonly string[]): Promise<void> {
  const profile = getApp().profs.find(({ id }) => id === profileId)
  if (profile) await saveProfiles([profile], [{ ...profile, teams: [...teams] }])
}

export async function patchSelf(change: (profile: Profile) => Profile): Promise<Profile> {
  const { prof } = getApp()
  if (!prof) throw new Error('sin perfil')
  const patched = change(prof)
  await saveProfiles([prof], [patched])
  return asListed(patched)
}

export function setTheme(theme: Theme): void {
  patchPreferred(profile => ({ ...profile, theme }))
}

export function setPref<K extends keyof ProfilePrefs>(key: K, value: ProfilePrefs[K] | '' | null): void {
  const chosen = value === '' || value === null ? undefined : value
  patchPreferred(profile => ({ ...profile, prefs: { ...profile.prefs, [key]: chosen } }))
}

// The preferred team for new sessions is stored by its name, which must change when the team is renamed.
onTeamRenames(nameByNow => {
  const { prof, datap } = getApp()
  const team = prefsProfile(prof, datap)?.prefs?.team
  if (team && nameByNow(team) !== team) setPref('team', nameByNow(team))
})

/** Preferences show at once and are saved in the background. */
function patchPreferred(change: (profile: Profile) => Profile): void {
  const { prof, datap } = getApp()
  const profile = prefsProfile(prof, datap)
  if (profile) saveProfiles([profile], [change(profile)]).catch(() => {})
}

let saving: Promise<void> | undefined
let retry: ReturnType<typeof setTimeout> | undefined

/** Settles once every change is in the cloud, or has to wait for the server. */
export async function uploadProfiles(): Promise<void> {
  if (getApp().unsaved.length) saving ??= saveAll()
  await saving
}

/** Writes all unsaved changes. Those made meanwhile go with the next write. */
async function saveAll(): Promise<void> {
  const uid = accountKey()
  for (let edits = getApp().unsaved; edits.length && uid === accountKey(); edits = getApp().unsaved) {
    const written = await cloudStore
      .doc(profilesPath(uid))
      .transact(document => editedDocument(document, edits))
      .catch(() => undefined)
    if (!written || uid !== accountKey()) break
    const noting = keepUnsaved(getApp().unsaved.filter(edit => !edits.includes(edit)))
    showStored(uid, written.data())
    setApp({ replaced: written.stamp })
    // Left on the device, the changes would be written again at the next start, over what others have done since.
    await noting
  }
  saving = undefined
  clearTimeout(retry)
  if (getApp().unsaved.length) retry = setTimeout(uploadProfiles, RETRY_MS)
}

/** `undefined` (write nothing) where the list is empty before and after: a damaged document may still be repaired. */
function editedDocument(document: unknown, edits: readonly ProfilesEdit[]): object | undefined {
  const stored = readProfiles(document)
  const edited = edits.reduce(withEdit, stored)
  return stored.list.length || edited.list.length ? profilesDocument(edited) : undefined
}

/** Settles once the changes would survive a browser that is killed. */
export async function keepUnsaved(edits: readonly ProfilesEdit[]): Promise<void> {
  setApp({ unsaved: edits })
  await keepWork(unsavedKey(accountKey()), { edits })
}

const unsavedKey = (uid: string): WorkKey => [uid, '', 'profiles']

/** Whether a change is to preferences only, so that it can wait for the account's next sign-in on this device. */
export function isPreference({ seen, made }: ProfilesEdit): boolean {
  const fields = [...seen, ...made].flatMap(Object.keys)
  return fields.every(field => ['id', 'theme', 'prefs', 'pinNote'].includes(field))
}

/** What this device has still to write of an account's profiles. */
export async function unsavedOf(uid: string): Promise<readonly ProfilesEdit[]> {
  return listOf((await readWork(unsavedKey(uid)))?.edits).filter(isEdit)
}

function isEdit(value: unknown): value is ProfilesEdit {
  return (
    isRecord(value) && [value.seen, value.made].every(list => Array.isArray(list) && list.every(isRecord))
  )
}

/** Shows a list that was read, unless it is older than the last save: it would hide what was just saved. */
function showRead(uid: string, answer: DocSnapshot): void {
  if (!answer.stamp || answer.stamp > getApp().replaced) showStored(uid, answer.data())
}

/** Shows a stored list with this device's unsaved changes. A damaged document leaves the known profiles as they are. */
function showStored(uid: string, document: unknown): void {
  const isKnown = getApp().profs.length > 0
  if (isKnown && !readProfiles(document).list.length && !holdsNoProfile(document)) return
  if (uid !== accountKey()) return
  const before = getApp().profs
  showProfiles(getApp().unsaved.reduce(withEdit, readProfiles(document)))
  closeOutdated(before)
}

export const adminOf = (profs: Profiles) => profs.find(isAdmin)

/** After a change by another device: closes what is open here but no longer allowed, or is about a deleted profile. */
function closeOutdated(before: Profiles): void {
  const { profs, phase, wel } = getApp()
  const [was, is] = [adminOf(before), adminOf(profs)]
  if (was && is && is.id !== was.id) endAdministration(`Ahora el administrador es ${is.name}`)
  // The PIN may have been changed because of the very person who has just used the old one here.
  else if (was && is && is.pin !== was.pin && phase === 'welcome' && wel.unlocked)
    endAdministration('El administrador ha cambiado su PIN')

  const { dlg } = getApp()
  if (!was && is && dlg?.k === 'pform' && dlg.first) closeDialog(`Ahora el administrador es ${is.name}`)
  const pid = dlg?.k === 'pform' || dlg?.k === 'ppin' ? dlg.pid : undefined
  const isIn = (list: Profiles) => list.some(({ id }) => id === pid)
  if (isIn(before) && !isIn(profs)) closeDialog('Este perfil se ha eliminado en otro dispositivo')
}

/** Ends managing the profiles, and closes dialogs about other profiles, which could lock out or delete the administrator. */
function endAdministration(reason: string): void {
  const { phase, wel, dlg } = getApp()
  if (phase === 'welcome') setApp({ wel: { ...wel, unlocked: false, manage: false } })
  const isOwn = dlg?.k === 'pform' ? dlg.self : dlg?.k === 'ppin' && dlg.purpose === 'enter'
  if (dlg && !isOwn) closeDialog(reason)
}

function closeDialog(reason: string): void {
  setApp({ dlg: undefined })
  popWarning(reason)
}

/** Shows a list of profiles, and updates the open profile and the one whose data are shown. */
function showProfiles({ list, cats }: ProfileList): void {
  const { prof, datap } = getApp()
  setApp({
    profs: list,
    tcats: cats,
    prof: prof && asListed(prof, list),
    datap: datap && asListed(datap, list),
  })
  // Another device may have chosen how the reports look.
  const { prof: current, datap: viewed } = getApp()
  setReportOptions(prefsProfile(current, viewed)?.prefs?.inf)
}

/** The profile as it stands in the list. One that is no longer in the list is returned as it is. */
export function asListed(profile: Profile, profs: Profiles = getApp().profs): Profile {
  return profs.find(({ id }) => id === profile.id) ?? profile
}

function withEdit({ list, cats }: ProfileList, edit: ProfilesEdit): ProfileList {
  const admin = adminOf(list)
  // An edit by an administrator who has handed that role on since must not change the new administrator's profile.
  const isMeant = ({ id }: Profile) => !edit.admin || edit.admin === admin?.id || id !== admin?.id
  const made = edit.made
    .filter(isMeant)
    .map(profile => (admin && isFirst(profile, edit) ? asCoach(profile) : profile))
  return {
    list: mergeEntries(list, edit.seen.filter(isMeant), made, withFieldsOf),
    cats: edit.cats ?? cats,
  }
}

/** Whether a profile was made as the administrator of an account that had none. Another device may have made one since. */
function isFirst({ id, admin }: Profile, { seen }: ProfilesEdit): boolean {
  return admin && !seen.some(other => other.id === id)
}

/** Makes the profile a coach with a tree of its own: only one profile may own the account's main tree. */
function asCoach(profile: Profile): Profile {
  return { ...profile, admin: false, role: 'coach', dk: 'pf' }
}

/** Merges preferences one by one. `pinNote`, which tells of a new PIN, stays with the PIN that it was set for. */
function withFieldsOf(stored: Profile, was: Profile, is: Profile): Profile {
  const prefs = mergeFields(stored.prefs ?? {}, was.prefs ?? {}, is.prefs ?? {})
  const isNoteOfOtherPin = is.pin === was.pin && stored.pinNote !== was.pinNote
  return {
    ...mergeFields(stored, was, is),
    prefs: Object.values(prefs).some(value => value !== undefined) ? prefs : undefined,
    pinNote: isNoteOfOtherPin ? stored.pinNote : is.pinNote,
  }
}
