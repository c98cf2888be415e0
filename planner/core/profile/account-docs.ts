import { isDataImage } from '../../../common/image.ts'
import { readLocal, writeLocal } from '../../../common/local-storage.ts'
import { isHexColour } from '../../../common/text.ts'
import { isRecord, jsonOf, listOf, recordOf, textOf, textsOf, withoutEmpty } from '../base/stored.ts'
import { codeOf } from '../cloud/cloud-error.ts'
import { lastSegment } from '../cloud/encode.ts'
import type { CloudStore } from '../cloud/store.ts'
import { emptyUiOptions } from '../lists/ui-options.ts'
import { dropWorkOf } from './device-work.ts'
import { type Profile, profileDataKey } from './profile.ts'

/** Where an account's documents lie. Every profile has a tree of its own; the main tree also holds the club. */

export function profilesPath(uid: string): string {
  return `${accountPath(uid)}_profiles`
}

/** The document that marks the account's sign-up as completed. */
export function metaPath(uid: string): string {
  return `${accountPath(uid)}_meta`
}

/** The account's main tree. Its owner keeps it even after handing on the administration. */
export function adminTreePath(uid: string): string {
  return `${accountPath(uid)}_plan`
}

export function treePath(uid: string, profile: Pick<Profile, 'id' | 'dk' | 'admin'>): string {
  return profileDataKey(profile) === 'root' ? adminTreePath(uid) : `${accountPath(uid)}_pf_${profile.id}`
}

function accountPath(uid: string): string {
  return `data/users/${uid}/a_${uid}`
}

export interface ProfileList {
  readonly list: readonly Profile[]
  /** Texts stored with the profiles, and written back as they were read. */
  readonly cats: readonly string[]
}

/** The profiles document; a missing or unreadable one holds no profiles. */
export function readProfiles(document: unknown): ProfileList {
  const { list, cats } = recordOf(parsed(document))
  return { list: listOf(list).filter(isRecord).map(profileOf), cats: textsOf(cats) }
}

/** The profiles as the server has them, whatever this device remembers. Fails without the server's answer. */
export async function readServerProfiles(store: CloudStore, uid: string): Promise<readonly Profile[]> {
  // The app follows this document, so the client answers other reads from memory: only a transaction asks the server.
  const stored = await store.doc(profilesPath(uid)).transact(() => undefined)
  return readProfiles(stored.data()).list
}

export function profilesDocument({ list, cats }: ProfileList): object {
  return { v: 2, json: JSON.stringify({ list, cats }) }
}

const parsed = (document: unknown) => jsonOf(textOf(recordOf(document).json))

/** True for a document without any profile, not for one that can't be read. */
export function holdsNoProfile(document: unknown): boolean {
  if (!recordOf(document).json) return true
  const content = parsed(document)
  if (!isRecord(content)) return false
  return content.list === undefined || (Array.isArray(content.list) && !content.list.length)
}

/** Fields that this version doesn't know stay: profiles are written back whole. */
function profileOf(stored: Readonly<Record<string, unknown>>): Profile {
  const { color, photo, teams, views, ...rest } = stored
  return {
    ...rest,
    id: textOf(stored.id),
    name: textOf(stored.name),
    admin: stored.admin === true,
    ...withoutEmpty({ color: isHexColour(color) ? color : '', photo: isDataImage(photo) ? photo : '' }),
    ...(Array.isArray(teams) && { teams: textsOf(teams) }),
    ...(Array.isArray(views) && { views: textsOf(views) }),
  }
}

/** Writes the mark of a completed sign-up, once on each device. */
export async function markOnboarded(store: CloudStore, uid: string): Promise<void> {
  if (isOnboardedHere(uid)) return
  try {
    await store.doc(metaPath(uid)).set({ onboarded: true, t: Date.now() })
    writeLocal(markKey(uid), '1')
  } catch {
    // Tried again at the next sign-in.
  }
}

/** Whether this device has written the mark of a completed sign-up. */
export function isOnboardedHere(uid: string): boolean {
  return readLocal(markKey(uid)) !== null
}

function markKey(uid: string): string {
  return `velmar-norba-onb-${uid}`
}

/** Documents of the administrator's options that belong to the whole club. */
function isClubOptsDoc(id: string): boolean {
  return ['club', 'club_antes', 'eqclub', 'equipos'].includes(id) || id.startsWith('eqx_')
}

/**
 * Whether a profile's teams, timetables, kits and staff stay when its other data are deleted: the administrator's do, and
 * those in the main tree, which also holds the club's.
 */
function keepsTeams(owner: Pick<Profile, 'dk' | 'admin'>): boolean {
  return owner.admin || profileDataKey(owner) === 'root'
}

export interface WipeOptions {
  /** Also deletes the club's documents, and the administrator's own teams. */
  readonly all?: boolean
  /** Deletes none of the options. */
  readonly keepOpts?: boolean
}

/** Whose data are deleted, and which of them. */
interface Wipe {
  readonly tree: string
  readonly owner: Pick<Profile, 'dk' | 'admin'>
  readonly options?: WipeOptions
}

/** Deletes a profile's data, as `wipeProfiles` does. */
export function wipeProfileData(
  store: CloudStore,
  tree: string,
  owner: Wipe['owner'],
  options?: WipeOptions,
): Promise<void> {
  return wipeProfiles(store, [{ tree, owner, options }])
}

/**
 * Deletes the data of several profiles. The server is asked what there is, since the device may know only a part;
 * without an answer the call fails and nobody's data are deleted. It waits for its deletions and fails when one is
 * refused; another call then finishes the work.
 */
export async function wipeProfiles(store: CloudStore, wipes: readonly Wipe[]): Promise<void> {
  const sessions: string[] = []
  const others: string[] = []
  for (const wipe of wipes) {
    sessions.push(...(await pathsIn(store, wipe.tree, 'saved')))
    others.push(...(await otherPaths(store, wipe)))
  }
  const rest = [...sessions, ...others]
  // Exercises first: without their session nobody would find them again.
  await store.emptyCollections(sessions.map(session => `${session}/blocks`)).catch(async error => {
    // These deletions wait in the device's queue. The rest must join them, or the sessions would stay behind empty.
    if (codeOf(error) === 'velmar/pending') await store.deleteDocs(rest)
    throw error
  })
  for (const { tree, options } of wipes) if (!options?.keepOpts) emptyUiOptions(tree)
  await store.eraseDocs(rest)
  // Otherwise unsaved work would be offered again, and bring back the session or exercise that it belonged to.
  await Promise.all(wipes.map(({ tree }) => dropWorkOf(tree)))
}

async function otherPaths(store: CloudStore, { tree, owner, options = {} }: Wipe): Promise<string[]> {
  const { all, keepOpts } = options
  // In earlier versions the open session lay in the tree's own document and in `blocks`.
  const found = [tree]
  for (const collection of ['exb', 'ex', 'blocks', 'wk', 'cal'])
    found.push(...(await pathsIn(store, tree, collection)))
  if (keepOpts) return found
  const keepsClub = keepsTeams(owner) && !all
  const opts = await pathsIn(store, tree, 'opts')
  return [...found, ...opts.filter(path => !keepsClub || !isClubOptsDoc(lastSegment(path)))]
}

async function pathsIn(store: CloudStore, tree: string, collection: string): Promise<string[]> {
  const { path, idsFromServer } = store.doc(tree).collection(collection)
  return (await idsFromServer()).map(id => `${path}/${id}`)
}
