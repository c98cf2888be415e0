import { settings } from '../../../common/settings.ts'
import { listOf, recordOf, textOf } from '../../core/base/stored.ts'
import type { ClubInfo } from '../../core/teams/club-sections.ts'

/** Positions, the requests to the map services, and their answers. */

export interface Position {
  readonly lat: number
  readonly lon: number
}

export interface AddressSuggestion {
  /** The text in the list. */
  readonly t: string
  /** Street and number, town, postcode. */
  readonly ed: string
  readonly ec: string
  readonly ep: string
  /** The position as "lat,lon". */
  readonly ll: string
  /** The place's name, when it is more than a street or a town. */
  readonly n: string
}

const LATLON_RE = /^-?\d+(\.\d+)?,-?\d+(\.\d+)?$/
const SUGGESTIONS_SHOWN = 5
/** Kinds of places (`osm_key`) whose name is only that of a road or an area, not of a stadium. */
const NAMELESS_KINDS = ['highway', 'place', 'boundary']

export function joinFilled(parts: readonly (string | false | undefined)[], separator: string): string {
  return parts
    .map(part => (part || '').trim())
    .filter(Boolean)
    .join(separator)
}

/** The text by which maps find the stadium: its position (`el`) or, without that, its address. */
export function venueQuery({ el, ed, ec, ep }: Pick<ClubInfo, 'el' | 'ed' | 'ec' | 'ep'>): string {
  return el || joinFilled([ed, ec, ep], ', ')
}

export function parsePosition(text: string): Position | undefined {
  if (!LATLON_RE.test(text)) return undefined
  const [lat, lon] = text.split(',')
  return positionOf(lat, lon)
}

export function positionText({ lat, lon }: Position): string {
  return `${lat.toFixed(6)},${lon.toFixed(6)}`
}

export function mapFrameUrl(position: Position): string {
  const { lat, lon } = position
  // In degrees: the map shows about 600 by 600 metres.
  const box = [lon - 0.004, lat - 0.0025, lon + 0.004, lat + 0.0025].map(edge => edge.toFixed(6))
  return `${settings.mapFrame}?bbox=${box.join()}&layer=mapnik&marker=${positionText(position)}`
}

/** The first place of the geocoder's answer. */
export function firstPosition(answer: unknown): Position | undefined {
  const { lat, lon } = recordOf(listOf(answer)[0])
  return positionOf(lat, lon)
}

/** The places in the search service's answer. Of several with the same text, only the first is kept. */
export function suggestionsOf(answer: unknown): AddressSuggestion[] {
  const all = listOf(recordOf(answer).features).flatMap(feature => suggestionOf(feature) ?? [])
  return all.filter(({ t }, i) => all.findIndex(other => other.t === t) === i).slice(0, SUGGESTIONS_SHOWN)
}

function suggestionOf(feature: unknown): AddressSuggestion | undefined {
  const { geometry, properties } = recordOf(feature)
  const [lon, lat] = listOf(recordOf(geometry).coordinates)
  const position = positionOf(lat, lon)
  const text = (key: string) => textOf(recordOf(properties)[key])
  const [name, street, ep] = [text('name'), text('street'), text('postcode')]
  const ed = street ? joinFilled([street, text('housenumber')], ' ') : name
  if (!position || !ed) return undefined

  const ec = ['city', 'town', 'village', 'county', 'district'].map(text).find(Boolean) ?? ''
  const place = joinFilled([street && name !== street && name, ed], ' · ')
  const n = street && !NAMELESS_KINDS.includes(text('osm_key')) ? name : ''
  return { t: joinFilled([place, ec, ep, text('state')], ', '), ed, ec, ep, ll: positionText(position), n }
}

/** One service answers with numbers, the other with texts. */
function positionOf(latitude: unknown, longitude: unknown): Position | undefined {
  const [lat, lon] = [Number.parseFloat(String(latitude)), Number.parseFloat(String(longitude))]
  return Number.isFinite(lat) && Number.isFinite(lon) ? { lat, lon } : undefined
}
