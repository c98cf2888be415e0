import { type ProfileList, profilesDocument, profilesPath, readProfiles } from '../core/account-docs.ts'
import { type Profile, type ProfilePrefs, prefsProfile, type Theme } from '../core/app/profile.ts'
import { cloudStore } from '../core/cloud/session.ts'
import { updateDoc } from '../core/cloud/update-doc.ts'
import { devicePrefsStore } from '../core/device-prefs.ts'
import { withChanges } from '../core/list-changes.ts'
import { sleep } from '../core/pace.ts'
import { isRecord, listOf } from '../core/stored.ts'
import { accountKey, getApp, setApp } from './app-state.ts'

/**
 * The account's profiles. Other devices change the same document: every change is made to the list as it is stored
 * by then, never by writing back what this device happens to remember.
 */
type Profiles = readonly Profile[]
type Change = (profiles: Profiles) => Profiles

/** How long the server is waited for while this device knows the profiles itself. */
const PATIENCE_MS = 3000

/** Shows the profiles: those that this device knows when the server is slow, and the server's once they come. */
export async function reloadProfiles(uid: string): Promise<void> {
  const document = cloudStore.doc(profilesPath(uid))
  const answer = document.get()
  const copy = sleep(PATIENCE_MS)
    .then(() => document.getFromCache())
    .then(
      known => (known.exists ? known : answer),
      () => answer,
    )
  const first = await Promise.race([answer, copy])
  showStored(uid, first.data())
  if (first.fromCache)
    answer.then(
      later => showStored(uid, later.data()),
      () => {},
    )
  savePrefs()
}

/** The same for an account that has just been opened, with what this device has still to write of its profiles. */
export async function loadProfiles(uid: string): Promise<void> {
  unsaved = listOf(devicePrefsStore.get(unsavedKey(uid))).filter(isPrefChange)
  await reloadProfiles(uid)
}

/** Settles once the write is queued, and then shows the list with everybody's changes. */
export async function changeProfiles(change: Change, cats?: readonly string[]): Promise<void> {
  await writeProfiles(stored => ({ list: change(stored.list), cats: cats ?? stored.cats }))
}

/** `change` writes nothing by answering nothing. Answers whether something was written. */
async function writeProfiles(
  change: (stored: ProfileList, fromCache: boolean) => ProfileList | undefined,
): Promise<boolean> {
  const uid = accountKey()
  const written = await updateDoc(cloudStore, profilesPath(uid), (document, fromCache) => {
    const next = change(readProfiles(document), fromCache)
    return next && profilesDocument(next)
  })
  if (written) showStored(uid, written)
  return !!written
}

/** What was changed here meanwhile shows over it. */
function showStored(uid: string, document: unknown): void {
  if (uid !== accountKey()) return
  const { list, cats } = readProfiles(document)
  showProfiles(unsaved.reduce(applied, list), cats)
}

/** Takes over what somebody made of the list that he saw: by now it may be another. */
export function saveProfiles(seen: Profiles, list: Profiles, cats?: readonly string[]): Promise<void> {
  return changeProfiles(stored => withChanges(stored, seen, list), cats)
}

export function setTeams(profileId: string, teams: readonly string[]): Promise<void> {
  return changeProfiles(changeOf(profileId, profile => ({ ...profile, teams: [...teams] })))
}

export async function patchSelf(change: (profile: Profile) => Profile): Promise<Profile> {
  const { prof } = getApp()
  if (!prof) throw new Error('sin perfil')
  let patched = change(prof)
  const patch = (profile: Profile) => {
    patched = change(profile)
    return patched
  }
  await changeProfiles(changeOf(prof.id, patch))
  return patched
}

export function setTheme(theme: Theme): void {
  changePref('theme', theme)
}

export function setPref<K extends keyof ProfilePrefs>(key: K, value: ProfilePrefs[K] | '' | null): void {
  changePref(key, value)
}

/** What somebody chose for a profile; without a value, the default. */
interface PrefChange {
  readonly id: string
  readonly key: 'theme' | keyof ProfilePrefs
  readonly value?: unknown
}

/**
 * Choices that show already and are still to be written. They wait on the device until the server says what the list
 * is by then: one made without a line, over an old copy, would undo what others have done to their profiles.
 */
let unsaved: readonly PrefChange[] = []
let saving: Promise<void> | undefined

/** Settles once every preference is on its way to the cloud, or has to wait for the server. */
export async function profilesSaved(): Promise<void> {
  await saving
}

/** Preferences follow the finger: they show at once and are saved behind the screens. */
function changePref(key: PrefChange['key'], value: unknown): void {
  const { prof, datap, profs, tcats } = getApp()
  const target = prefsProfile(prof, datap)
  if (!target) return
  const change = { id: target.id, key, value }
  keepUnsaved([...unsaved.filter(other => other.id !== change.id || other.key !== key), change])
  showProfiles(applied(profs, change), tcats)
  savePrefs()
}

function savePrefs(): void {
  if (unsaved.length) saving ??= saveAll()
}

/** What comes while a save is under way goes with the next one. */
async function saveAll(): Promise<void> {
  const uid = accountKey()
  while (unsaved.length) {
    const changes = unsaved
    const isWritten = await writeProfiles(({ list, cats }, fromCache) =>
      fromCache ? undefined : { list: changes.reduce(applied, list), cats },
    ).catch(() => false)
    if (!isWritten || uid !== accountKey()) break
    keepUnsaved(unsaved.filter(change => !changes.includes(change)))
  }
  saving = undefined
}

function keepUnsaved(changes: readonly PrefChange[]): void {
  unsaved = changes
  const key = unsavedKey(accountKey())
  if (changes.length) devicePrefsStore.set(key, changes)
  else devicePrefsStore.del(key)
}

function isPrefChange(value: unknown): value is PrefChange {
  return isRecord(value) && typeof value.id === 'string' && typeof value.key === 'string'
}

function unsavedKey(uid: string): string {
  return `unsaved-${uid}`
}

/** The profile that is in, and the one shown, follow the list. */
function showProfiles(profs: Profiles, tcats: readonly string[]): void {
  const { prof, datap } = getApp()
  setApp({ profs, tcats, prof: prof && asListed(prof, profs), datap: datap && asListed(datap, profs) })
}

/** The profile as the list has it by now; one that is no longer in it stays as it was. */
export function asListed(profile: Profile, profs: Profiles = getApp().profs): Profile {
  return profs.find(({ id }) => id === profile.id) ?? profile
}

function changeOf(id: string, change: (profile: Profile) => Profile): Change {
  return profiles => profiles.map(profile => (profile.id === id ? change(profile) : profile))
}

function applied(profiles: Profiles, { id, key, value }: PrefChange): Profiles {
  return changeOf(id, profile =>
    key === 'theme' ? { ...profile, theme: value as Theme } : withPref(profile, key, value),
  )(profiles)
}

function withPref({ prefs, ...profile }: Profile, key: keyof ProfilePrefs, value: unknown): Profile {
  const { [key]: _, ...others } = prefs ?? {}
  const isSet = value !== undefined && value !== null && value !== ''
  const next: ProfilePrefs = isSet ? { ...others, [key]: value } : others
  return Object.keys(next).length ? { ...profile, prefs: next } : profile
}
