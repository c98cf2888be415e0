import { CalendarDays, ChartColumn, Clock, Folder, type IconNode, MapPin, Shield, UsersRound } from 'lucide'
import { recordOf } from '../../core/base/stored.ts'

/** What the session editor's header can show. */
export const HEADER_FIELDS = [
  { key: 'crest', label: 'Escudo del club', icon: Shield },
  { key: 'team', label: 'Equipo', icon: UsersRound },
  { key: 'date', label: 'Fecha', icon: CalendarDays },
  { key: 'time', label: 'Hora', icon: Clock },
  { key: 'camp', label: 'Campo', icon: MapPin },
  { key: 'season', label: 'Temporada', icon: ChartColumn },
  { key: 'meso', label: 'Mesociclo', icon: Folder },
] as const satisfies readonly { key: string; label: string; icon: IconNode }[]

type HeaderField = (typeof HEADER_FIELDS)[number]['key']

export type HeaderSwitches = Readonly<Record<HeaderField, boolean>>

/** The fields that a profile wants to see: all that it hasn't switched off. */
export function normaliseHeaderPrefs(stored: unknown): HeaderSwitches {
  const chosen = recordOf(stored)
  return Object.fromEntries(HEADER_FIELDS.map(({ key }) => [key, chosen[key] !== false])) as HeaderSwitches
}
