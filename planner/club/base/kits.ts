import { type Kit, normalizeKit, teamColors } from '../../core/teams/team-model.ts'
import { shownClubIdentity } from './shown-club.ts'

/** Names of a team's kits by their place, where people gave none. */
export const KIT_NAMES = ['Principal', 'Secundaria', 'Tercera', 'Cuarta', 'Quinta'] as const

/** More may be stored, but no more can be added. */
export const MAX_KITS = 3

/** Titles of the colour picker. */
export const KIT_COLOUR_LABELS = {
  c1: 'Color de la camiseta',
  c2: 'Color del estampado',
  sh: 'Color del pantalón',
  so: 'Color de las medias',
} as const satisfies Partial<Record<keyof Kit, string>>

/** The outline of a goalkeeper's shirt in a box 120 wide, from the left shoulder over the collar and round. */
export const SHIRT_PATH = 'M30 8 45 4Q60 14 75 4L90 8 112 30 98 46 88 38V100H32V38L22 46 8 30Z'

/** A kit without colours of its own has the club's shirt. */
export function normalizeClubKit(kit: unknown): Kit {
  return normalizeKit(kit, shownClubIdentity()?.c1 || teamColors[0])
}

export function defaultKit(): Kit {
  return normalizeClubKit({})
}

interface KitList {
  kits?: Kit[]
}

/** A team always has a kit to show. */
export function kitsOfInfo({ kits }: Readonly<KitList>): Kit[] {
  return kits?.length ? kits : [defaultKit()]
}

/** The same for a list that is being edited: what it shows is in it. */
export function kitsOfDraft(info: KitList): Kit[] {
  info.kits = kitsOfInfo(info)
  return info.kits
}
