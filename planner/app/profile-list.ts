import { profilesDocument, profilesPath, readProfiles } from '../core/account-docs.ts'
import { type Profile, type ProfilePrefs, prefsProfile, type Theme } from '../core/app/profile.ts'
import { cloudStore } from '../core/cloud/session.ts'
import { updateDoc } from '../core/cloud/update-doc.ts'
import { withChanges } from '../core/list-changes.ts'
import { sleep } from '../core/pace.ts'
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
export async function loadProfiles(uid: string): Promise<void> {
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
}

/** Settles once the write is queued, and then shows the list with everybody's changes. */
export async function changeProfiles(change: Change, cats?: readonly string[]): Promise<void> {
  const uid = accountKey()
  const written = await updateDoc(cloudStore, profilesPath(uid), document => {
    const stored = readProfiles(document)
    return profilesDocument({ list: change(stored.list), cats: cats ?? stored.cats })
  })
  showStored(uid, written)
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
  changePrefsProfile(profile => ({ ...profile, theme }))
}

export function setPref<K extends keyof ProfilePrefs>(key: K, value: ProfilePrefs[K] | '' | null): void {
  changePrefsProfile(({ prefs, ...profile }) => {
    const { [key]: _, ...others } = prefs ?? {}
    const isSet = value !== undefined && value !== null && value !== ''
    const next: ProfilePrefs = isSet ? { ...others, [key]: value } : others
    return Object.keys(next).length ? { ...profile, prefs: next } : profile
  })
}

/** Changes that show already and are still to be written, the oldest first. */
let unsaved: readonly Change[] = []
let saving: Promise<void> | undefined

/** Settles once every change is on its way to the cloud or has failed. */
export async function profilesSaved(): Promise<void> {
  await saving
}

/** Preferences follow the finger: they show at once and are saved behind the screens. */
function changePrefsProfile(change: (profile: Profile) => Profile): void {
  const { prof, datap, profs, tcats } = getApp()
  const target = prefsProfile(prof, datap)
  if (!target) return
  const changeList = changeOf(target.id, change)
  unsaved = [...unsaved, changeList]
  showProfiles(changeList(profs), tcats)
  saving ??= saveAll()
}

/** What comes while a save is under way goes with the next one. */
async function saveAll(): Promise<void> {
  while (unsaved.length) {
    const changes = unsaved
    await changeProfiles(profiles => changes.reduce(applied, profiles)).catch(() => {})
    unsaved = unsaved.slice(changes.length)
  }
  saving = undefined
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

function applied(profiles: Profiles, change: Change): Profiles {
  return change(profiles)
}
