import './predefined-browser.css'
import { type Markup, svg } from '../../common/markup.ts'
import { store } from '../engine/store.ts'
import { type Axis, byFineZone, type CardGroup, groupsBy, otherAxis, searchCards } from './browse.ts'
import { cardGrid, predefinedCard } from './cards.ts'
import { foldTitle, iconButton } from './controls.ts'
import { element } from './dom.ts'
import { icon } from './icons.ts'
import { type PredefinedCard, preAll } from './predefined.ts'

/**
 * The tab "Predeterminadas" lists the exercises' types or their zones of the body. In an opened type, chips choose a
 * zone, and the other way round.
 */
let axis: Axis = store.get<string>('velmar-fisico-viewby', 't') === 'z' ? 'z' : 't'
let opened = ''
/** The chosen chip; empty for all. */
let chip = ''
const folded = new Map(Object.entries(store.get<Record<string, boolean>>('velmar-fisico-pregrupos', {})))

/** Opens a type or a zone; an empty key leads back to all of them. */
export function openGroup(key = ''): void {
  opened = key
  chip = ''
}

/** Handles "back": shows all types or zones again. Returns `false` if they are shown already. */
export function leaveGroup(): boolean {
  const wasOpen = !!opened
  openGroup()
  return wasOpen
}

export function setAxis(key: Axis): void {
  if (key === axis) return
  axis = key
  store.set('velmar-fisico-viewby', axis)
  openGroup()
}

export function setChip(key: string): void {
  chip = key
}

export function foldZone(key: string): void {
  folded.set(`z${key}`, !folded.get(`z${key}`))
  store.set('velmar-fisico-pregrupos', Object.fromEntries(folded))
}

/** What stands above the list: the choice between types and zones, and the name and the chips of an opened one. */
export function filtersHtml(query: string): Markup {
  const choice = (key: Axis, label: string) =>
    svg`<button type="button" data-do="axis" data-key="${key}" aria-pressed="${String(key === axis)}">${label}</button>`
  const group = query ? undefined : openedGroup()
  return svg`<div class="view-by"><span>Ver por</span><div class="segments" role="group" aria-label="Ver por">${choice('t', 'Tipo')}${choice('z', 'Zona')}</div></div>
${group && svg`<div class="opened">${iconButton('group', 'arrow-left', `Volver a ${axis === 't' ? 'los tipos' : 'las zonas'}`)}<h2>${group.label}</h2></div>${chipsHtml(group)}`}`
}

/** The list itself. */
export function predefinedList(query: string): Node[] {
  if (query) {
    const found = searchCards(query, preAll())
    return found.length
      ? [gridOf(found)]
      : [
          note(
            `Nada con «${query}». Prueba con otra palabra (por ejemplo «plancha», «hombro» o «estiramiento»).`,
          ),
        ]
  }
  const group = openedGroup()
  if (!group) return [firstLevel(axis)]
  const shown = chipsOf(group).find(({ key }) => key === chip)?.cards ?? group.cards
  return byFineZone(shown).flatMap(({ key, label, cards }) => {
    const open = !folded.get(`z${key}`)
    const header = element(foldTitle('foldZone', key, `${label} · ${cards.length}`, open))
    return open ? [header, gridOf(cards)] : [header]
  })
}

function openedGroup(): CardGroup | undefined {
  return opened ? groupsBy(axis, preAll()).find(({ key }) => key === opened) : undefined
}

function chipsOf({ cards }: CardGroup): CardGroup[] {
  return groupsBy(otherAxis(axis), cards)
}

function chipsHtml(group: CardGroup): Markup {
  const chips = chipsOf(group)
  const current = chips.some(({ key }) => key === chip) ? chip : ''
  return svg`<div class="chips">${[{ ...group, key: '', label: 'Todas' }, ...chips].map(
    ({ key, label, cards }) =>
      svg`<button type="button" class="chip" data-do="chip" data-key="${key}" aria-pressed="${String(key === current)}">${label} <small>${cards.length}</small></button>`,
  )}</div>`
}

const firstLevels = new Map<Axis, HTMLElement>()

/** The list of all types, as rows with three pictures, or of all zones, as tiles with one. Each list is built only once. */
function firstLevel(axis: Axis): HTMLElement {
  const known = firstLevels.get(axis)
  if (known) return known
  const [list, item, shown] =
    axis === 't' ? (['type-rows', 'type-row', 3] as const) : (['zone-tiles', 'zone-tile', 1] as const)
  const pictures = (cards: readonly PredefinedCard[]) =>
    cards.slice(0, shown).map(({ svg: picture }) => svg`<span class="thumb">${picture}</span>`)
  const level = element(
    svg`<div class="${list}">${groupsBy(axis, preAll()).map(
      ({ key, label, cards }) => svg`<button type="button" class="${item}" data-do="group" data-key="${key}">
<span class="thumbs">${pictures(cards)}</span><span class="group-name">${label}<small>${cards.length} láminas</small></span>${axis === 't' && icon('chevron-right')}</button>`,
    )}</div>`,
  )
  firstLevels.set(axis, level)
  return level
}

function gridOf(cards: readonly PredefinedCard[]): HTMLElement {
  return cardGrid(cards.map(predefinedCard))
}

function note(text: string): HTMLElement {
  return element(svg`<p class="note">${text}</p>`)
}
