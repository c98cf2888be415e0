import { foldText } from '../../common/text.ts'
import { TIPOS, ZONAS, ZONF } from './classification.ts'
import type { PredefinedCard } from './predefined.ts'

/** The predefined exercises are browsed by type or by body zone. In a type, a zone narrows the list, and vice versa. */
export type Axis = 't' | 'z'

export interface CardGroup {
  key: string
  label: string
  cards: readonly PredefinedCard[]
}

export const otherAxis = (axis: Axis): Axis => (axis === 't' ? 'z' : 't')

/** Groups exercises by type or zone, in the order of `TIPOS` or `ZONAS`. Groups without exercises are left out. */
export function groupsBy(axis: Axis, cards: readonly PredefinedCard[]): CardGroup[] {
  return withoutEmpty(
    Object.entries(axis === 't' ? TIPOS : ZONAS).map(([key, label]) => ({
      key,
      label,
      cards: cards.filter(card => card[axis] === key),
    })),
  )
}

export function byFineZone(cards: readonly PredefinedCard[]): CardGroup[] {
  return withoutEmpty(
    Object.entries(ZONF).map(([key, [label]]) => ({
      key,
      label,
      cards: cards.filter(({ zf }) => zf === key),
    })),
  )
}

/** Finds the exercises whose name, type or zones contain a text. Accents and capitals make no difference. */
export function searchCards(text: string, cards: readonly PredefinedCard[]): PredefinedCard[] {
  const wanted = foldText(text)
  return cards.filter(({ P, t, z, zf }) =>
    foldText([P.n, TIPOS[t], ZONAS[z], ZONF[zf][0]].join(' ')).includes(wanted),
  )
}

function withoutEmpty(groups: CardGroup[]): CardGroup[] {
  return groups.filter(({ cards }) => cards.length)
}
