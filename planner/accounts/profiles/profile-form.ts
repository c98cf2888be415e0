import { newId } from '../../core/base/ids.ts'
import { type DataKey, type Profile, profileDataKey, profilePalette } from '../../core/profile/profile.ts'
import { countViewers, isViewer, MAX_VIEWERS, viewableProfiles } from '../../core/profile/roles.ts'
import { mergeFields } from '../../core/trees/list-changes.ts'
import type { FormProblem } from '../form-problem.ts'
import { newPinHash, newPinProblem } from './pin.ts'

/** What the profile editor's fields hold. */
export interface ProfileForm {
  readonly name: string
  readonly color: string
  readonly photo?: string
  readonly role: 'coach' | 'viewer'
  /** Profiles that a guest may see. */
  readonly views: readonly string[]
  /** The club teams that this person coaches. */
  readonly teams: readonly string[]
  readonly power: boolean
  readonly pin: string
  readonly repeated: string
}

/** Whom the form is about. */
export interface ProfileFormSubject {
  readonly profiles: readonly Profile[]
  /** Absent for a new profile. */
  readonly edited?: Profile
  /** The account has no administrator: this profile becomes one. */
  readonly first?: boolean
  /** A profile editing itself: its role is not shown. */
  readonly self?: boolean
}

export function profileFormOf({ profiles, edited }: ProfileFormSubject): ProfileForm {
  return {
    name: edited?.name ?? '',
    color: edited?.color ?? profilePalette[edited ? 0 : profiles.length % profilePalette.length]!,
    photo: edited?.photo,
    role: isViewer(edited) ? 'viewer' : 'coach',
    views: edited ? viewableProfiles(edited, profiles) : [],
    teams: edited?.teams ?? [],
    power: !!edited?.power,
    pin: '',
    repeated: '',
  }
}

/** The form with what other devices have changed in the profile since it was opened as `filled`. The user's changes stay. */
export function withOthersChanges(
  form: ProfileForm,
  filled: ProfileForm,
  subject: ProfileFormSubject,
): ProfileForm {
  return subject.edited ? mergeFields(profileFormOf(subject), filled, form) : form
}

/** Why the form cannot be saved. */
export function profileFormError(form: ProfileForm, subject: ProfileFormSubject): FormProblem | undefined {
  const { profiles, edited, first, self } = subject
  if (!form.name.trim()) return { field: 'name', text: 'Escribe un nombre.' }
  if (isNameTaken(form.name, profiles, edited?.id))
    return { field: 'name', text: 'Ya existe un perfil con ese nombre.' }
  if (form.role === 'viewer' && !first && !edited?.admin) {
    // A guest that edits itself cannot choose whom it sees.
    if (!self && !form.views.length)
      return { field: 'views', text: 'Elige al menos un perfil que pueda ver.' }
    if (!mayBeViewer(subject)) return { field: 'views', text: 'Máximo 10 invitados.' }
  }
  return edited && !form.pin && !form.repeated ? undefined : newPinProblem(form)
}

/** Names that differ only in capitals, or in blanks around them, count as the same. */
export function isNameTaken(name: string, profiles: readonly Profile[], except?: string): boolean {
  const plain = (text: string) => text.trim().toLowerCase()
  return profiles.some(other => other.id !== except && plain(other.name) === plain(name))
}

export function mayBeViewer({ profiles, edited }: ProfileFormSubject): boolean {
  return isViewer(edited) || countViewers(profiles) < MAX_VIEWERS
}

/** The account's profiles with the form's changes in place, and the profile that they made or changed. */
export async function savedProfile(
  form: ProfileForm,
  subject: ProfileFormSubject,
  /** The profile that saves the form. */
  actor: Profile | undefined,
): Promise<{ list: Profile[]; profile: Profile }> {
  const { profiles, edited } = subject
  if (!edited) {
    const profile = await newProfile(form, subject)
    return { list: [...profiles, profile], profile }
  }
  const profile = {
    ...edited,
    name: form.name.trim(),
    color: form.color,
    photo: form.photo,
    ...(edited.admin ? {} : roleFields(form, edited)),
    ...(form.pin ? { ...(await newPinHash(form.pin)), pinNote: pinNoteFor(edited, actor) } : {}),
  }
  return { list: profiles.map(other => (other.id === edited.id ? profile : other)), profile }
}

/** The first profile of an account, which administers it. */
export async function firstAdministrator(
  { name, pin }: { name: string; pin: string },
  profiles: readonly Profile[],
): Promise<Profile> {
  return {
    id: newId('p', 2),
    name: name.trim(),
    color: profilePalette[0],
    admin: true,
    dk: freeDataKey(profiles),
    role: 'admin',
    views: [],
    ...(await newPinHash(pin)),
  }
}

async function newProfile(form: ProfileForm, { profiles, first }: ProfileFormSubject): Promise<Profile> {
  const { name, color, photo, pin } = form
  if (first && !profiles.some(other => other.admin))
    return { ...(await firstAdministrator({ name, pin }, profiles)), color, photo, power: false }
  return {
    id: newId('p', 2),
    name: name.trim(),
    color,
    photo,
    admin: false,
    dk: 'pf',
    ...roleFields(form),
    ...(await newPinHash(pin)),
  }
}

function roleFields(
  form: ProfileForm,
  before?: Profile,
): Pick<Profile, 'role' | 'teams' | 'power' | 'views'> {
  const { role, views, teams, power } = form
  if (role === 'viewer') return { role, teams: undefined, power: false, views }
  // `teams` stays absent until somebody has chosen one for this profile. An empty list means: no club team.
  return { role, teams: teams.length || before?.teams ? teams : undefined, power, views: [] }
}

/** Two profiles never share the main tree: a coach who once was the administrator keeps it. */
function freeDataKey(profiles: readonly Profile[]): DataKey {
  return profiles.some(other => profileDataKey(other) === 'root') ? 'pf' : 'root'
}

/** Notes the time if somebody else changes the PIN. Its owner then sees a notice when asked for the PIN. */
function pinNoteFor(edited: Profile, actor: Profile | undefined): number | undefined {
  return actor && actor.id !== edited.id ? Date.now() : undefined
}
