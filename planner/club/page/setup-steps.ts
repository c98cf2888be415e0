import type { SignupClub } from '../../core/profile/context.ts'
import { teamColors } from '../../core/teams/team-model.ts'
import { type ClubDraft, clubDraftInfo, updateClubDraft } from '../base/club-draft.ts'
import { clubOutput } from '../base/club-output.ts'
import { closeOpenCard } from '../base/club-page-state.ts'
import { clubDraftChanged, saveClub } from '../base/club-saving.ts'
import type { ClubTab } from '../base/club-texts.ts'
import { flushTeamLists } from '../kits/team-kits.ts'

export const CLUB_SETUP_STEPS = [
  {
    k: 'ident',
    t: 'Identidad',
    d: 'Escudo, colores y datos de tu club. Saldrán en la app y en los informes. El nombre se guarda junto al escudo.',
  },
  { k: 'inst', t: 'Instalaciones', d: 'El estadio, la sede y los campos donde entrenáis.' },
  {
    k: 'org',
    t: 'Organización',
    d: 'Los equipos del club y, si quieres, su temporada y horarios. Para empezar basta con el nombre de cada equipo.',
  },
  { k: 'kits', t: 'Equipación', d: 'Las equipaciones de portero de cada equipo.' },
  { k: 'ct', t: 'Equipo', d: 'El cuerpo técnico de cada equipo.' },
] as const satisfies readonly { k: ClubTab; t: string; d: string }[]

/**
 * Whether nothing is filled in yet; from "Organización" on, whether the club has no team yet. The button to the next step
 * then says "Saltar".
 */
export function isEmptyStep(step: ClubTab, { logo, name, info }: Readonly<ClubDraft>): boolean {
  const hasValue = (value?: string | readonly unknown[]) =>
    (typeof value === 'string' ? value.trim() : value)?.length
  if (step === 'ident') return ![logo, name, info.sg, info.yr, info.web, info.sc].some(hasValue)
  if (step === 'inst') return ![info.en, info.ed, info.sd, info.cp].some(hasValue)
  return !info.eq?.some(team => !team.hid)
}

/** Fills in what the club still lacks, from what the coach entered at sign-up. */
export function takeSignupClub({ name, logo, c1 }: SignupClub): void {
  updateClubDraft(draft => {
    draft.name ||= name
    if (!draft.logo && logo)
      Object.assign(draft, { logo, c1: c1 || teamColors[0], c2: draft.c2 || '#1D1D1F' })
  })
}

/** Saves what was changed in the step. If the step can't be left, it shows why and returns false. */
export async function saveStep(): Promise<boolean> {
  closeOpenCard()
  if (clubDraftInfo().eq?.some(team => team.ed)) {
    clubOutput.warn('Acepta o descarta la ficha del equipo que tienes abierta')
    return false
  }
  // Kits and staff must be stored before the set-up ends: the app then reads the teams anew, and refuses late changes.
  if (await flushTeamLists()) return false
  return !clubDraftChanged() || saveClub()
}
