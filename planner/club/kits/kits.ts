import { type Kit, normalizeKit, teamColors } from '../../core/teams/team-model.ts'
import { shownClubIdentity } from '../base/shown-club.ts'

/** Default names of a team's kits, by position. */
const KIT_NAMES = ['Principal', 'Secundaria', 'Tercera', 'Cuarta', 'Quinta'] as const

/** More may be stored, but no more can be added. */
export const MAX_KITS = 3

/** Titles of the colour picker. */
export const KIT_COLOUR_LABELS = {
  c1: 'Color de la camiseta',
  c2: 'Color del estampado',
  sh: 'Color del pantalón',
  so: 'Color de las medias',
} as const satisfies Partial<Record<keyof Kit, string>>

/** A kit without colours of its own gets a shirt in the club's colour. */
export function normalizeClubKit(kit: unknown): Kit {
  return normalizeKit(kit, shownClubIdentity()?.c1 || teamColors[0])
}

export function defaultKit(): Kit {
  return normalizeClubKit({})
}

/** A team always has a kit to show. */
export function shownKits(kits: readonly Kit[]): readonly Kit[] {
  return kits.length ? kits : [defaultKit()]
}

export function kitName({ n }: Pick<Kit, 'n'>, position: number): string {
  return n.trim() || (KIT_NAMES[position] ?? '')
}

/** A kit's default name, which comes from its position, is not stored. */
export function storedKitName(typed: string, position: number): string {
  return typed.trim() === KIT_NAMES[position] ? '' : typed
}
