import './cards.css'
import { type Markup, svg } from '../../common/markup.ts'
import { bbox } from '../engine/framing.ts'
import { sceneFixed } from '../engine/scene-svg.ts'
import { type FigureSheet, normalizeSheet } from '../engine/sheet.ts'
import { VIEWN } from '../engine/skeleton.ts'
import { element, part, write } from './dom.ts'
import { ownSheet } from './own-sheets.ts'
import { mkPre, type PredefinedCard } from './predefined.ts'

/** A card of the library: its element, and the sheet that it stands for. */
export interface Card {
  element: HTMLElement
  own: boolean
  /** A new sheet each time, so that edits never reach the card; null if it was deleted in another window. */
  sheet(): FigureSheet | null
}

export interface OwnCard extends Card {
  name: string
}

const cards = new WeakMap<Element, Card>()

/** The card that was pressed. */
export function cardAt(target: Element): Card | undefined {
  return cards.get(target.closest('.card') ?? target)
}

export function cardGrid(cards: readonly Card[]): HTMLElement {
  const grid = element(svg`<div class="card-grid"></div>`)
  grid.append(...cards.map(card => card.element))
  return grid
}

/** Cards of own sheets by their stored text, to be used again: painting their pictures takes long. */
let ownCardsByText = new Map<string, OwnCard>()
/** Gives the arrowheads of each picture an id of their own. */
let pictureCount = 0

/** The cards of the user's own sheets. Stored entries that aren't valid sheets are left out. */
export function ownCards(entries: readonly unknown[]): OwnCard[] {
  const known = ownCardsByText
  ownCardsByText = new Map()
  for (const entry of entries) {
    const text = JSON.stringify(entry)
    const card = known.get(text) ?? ownCard(text)
    if (card) ownCardsByText.set(text, card)
  }
  return [...ownCardsByText.values()]
}

function ownCard(text: string): OwnCard | null {
  const sheet = normalizeSheet(JSON.parse(text))
  if (!sheet) return null
  const { nombre, fecha, vista, frames } = sheet
  const pose = frames.fin ?? frames.ini
  const picture = () =>
    svg`<svg viewBox="${bbox(sheet, pose).join(' ')}" aria-hidden="true">${sceneFixed(sheet, pose, `own-arrow-${pictureCount++}`)}</svg>`
  return {
    ...newCard(picture, nombre, [VIEWN[vista], fecha].filter(Boolean).join(' · '), {
      own: true,
      sheet: () => ownSheet(sheet.id),
    }),
    name: nombre,
  }
}

const predefinedCards = new WeakMap<PredefinedCard, Card>()

export function predefinedCard(exercise: PredefinedCard): Card {
  const known = predefinedCards.get(exercise)
  if (known) return known
  const { P, tag } = exercise
  const card = newCard(() => exercise.svg, P.n, tag, { own: false, sheet: () => mkPre(P) })
  predefinedCards.set(exercise, card)
  return card
}

function newCard(picture: () => Markup, name: string, tag: string, of: Omit<Card, 'element'>): Card {
  const card = {
    ...of,
    element: element(
      svg`<button type="button" class="card"><span class="thumb"></span><b>${name}</b><small>${tag}</small></button>`,
    ),
  }
  cards.set(card.element, card)
  paintWhenNear(part(card.element, '.thumb'), picture)
  return card
}

const waiting = new WeakMap<Element, () => Markup>()

/** Paints a card's picture when the card comes into sight: of hundreds, most never do. */
const painter = new IntersectionObserver(
  entries => {
    for (const { isIntersecting, target } of entries) {
      if (!isIntersecting) continue
      painter.unobserve(target)
      write(target, waiting.get(target)!())
    }
  },
  { scrollMargin: '100%' },
)

function paintWhenNear(place: Element, picture: () => Markup): void {
  waiting.set(place, picture)
  painter.observe(place)
}
