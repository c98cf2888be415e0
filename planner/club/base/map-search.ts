import { settings } from '../../../common/settings.ts'
import type { ClubInfoKey } from '../../core/teams/club-sections.ts'
import { clubDraftInfo } from './club-draft.ts'

/** A latitude and a longitude. */
export const LATLON_RE = /^-?\d+(\.\d+)?,-?\d+(\.\d+)?$/

/** Opens a map at an address of the club's draft. For the stadium, `found` is the position that was looked up. */
export function openMapSearch(field: ClubInfoKey, typed: string, found?: string): void {
  const place = field === 'ed' ? (found && LATLON_RE.test(found) ? found : typed) : clubDraftInfo()[field]
  if (place?.trim()) window.open(settings.mapSearch + encodeURIComponent(place.trim()), '_blank', 'noopener')
}
