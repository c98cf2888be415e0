import './library.css'
import { svg } from '../../common/markup.ts'
import { blank, type FigureSheet, uid } from '../engine/sheet.ts'
import { vibrate } from '../engine/stage.ts'
import { EMBED, editor } from '../engine/state.ts'
import type { Axis } from './browse.ts'
import { cardMenuAge, closeCardMenu, isWide, openCardMenu } from './card-menu.ts'
import { listenForCards } from './card-press.ts'
import { type Card, cardGrid, type OwnCard, ownCards } from './cards.ts'
import { button, iconButton } from './controls.ts'
import { element, keepFocus, listenForCommands, mark, part, write } from './dom.ts'
import { closeFrame, sendCard } from './embed.ts'
import { floatOver } from './floating-buttons.ts'
import { icon } from './icons.ts'
import { type LibraryTab, libTab, setLibraryTab } from './library-tab.ts'
import { deleteOwnSheet, duplicateOwnSheet, lib, NOT_KEPT, ownSheet } from './own-sheets.ts'
import {
  filtersHtml,
  foldZone,
  leaveGroup,
  openGroup,
  predefinedList,
  setAxis,
  setChip,
} from './predefined-browser.ts'
import { PRE } from './predefined-list.ts'
import { ask } from './question.ts'
import { hasUnsavedChanges, hideHome, openInstead } from './screens.ts'
import { toast } from './toast.ts'

/** "Preparación física", the page's first screen: the user's own sheets and the predefined exercises. */
export const library = element(svg`<div class="library"><header class="library-head">
<div class="library-title">${EMBED && iconButton('leave', 'chevron-left', 'Volver a Norba')}<h1>Preparación física</h1></div>
<div class="library-tabs" role="tablist" aria-label="Láminas">${(['mine', 'pre'] as const).map(tab => svg`<button type="button" role="tab" data-do="tab" data-key="${tab}"></button>`)}</div></header>
<div class="library-scroll"><div class="library-page"><label class="library-search">${icon('search')}<input type="search" aria-label="Buscar" autocomplete="off" enterkeyhint="search"></label>
<div class="library-filters"></div><div class="library-list"></div></div></div>
<button type="button" class="to-top" data-do="top" title="Volver arriba" hidden>${icon('arrow-up')}</button>
<button type="button" class="new-sheet" data-do="new"><i>+</i> Nueva Lámina</button></div>`)

const scroller = part(library, '.library-scroll')
const search = part<HTMLInputElement>(library, '.library-search input')
const page = part(library, '.library-page')
const filters = part(page, '.library-filters')
const list = part(page, '.library-list')
const buttons = floatOver(scroller, part(library, '.new-sheet'), part(library, '.to-top'))

/** Whether a tap on a card opens it in the editor, instead of sending it to the planner. */
let direct = false
/** The tab from which the editor was opened. If saving has switched to the other tab, the old search is cleared. */
let leftTab = libTab

/** Shows the library when the user comes back from the editor. */
export function openLibrary(): void {
  library.hidden = false
  // The sheet just edited must be seen: a search that doesn't find its name is cleared.
  const left = libTab === 'mine' ? ownSheet(editor.ex.id)?.nombre : undefined
  const isFound = left === undefined || left.toLowerCase().includes(search.value.trim().toLowerCase())
  if (leftTab !== libTab || !isFound) search.value = ''
  renderLib()
  listTop()
}

export function closeLibrary(): void {
  direct = false
  leftTab = libTab
  library.hidden = true
}

/** Shows the user's sheets again after a change in this or another window. */
export function renewLibrary(): void {
  if (!library.hidden) renderLib()
}

/** The user's sheets as they were last read, so that typing in the search doesn't read them again. */
let own: readonly OwnCard[] = []

function renderLib(): void {
  own = libTab === 'mine' ? ownCards(lib()) : []
  const counts = { mine: `Mis láminas · ${lib().length}`, pre: `Predeterminadas · ${PRE.length}` }
  for (const tab of library.querySelectorAll<HTMLElement>('[role=tab]')) {
    const key = tab.dataset.key as LibraryTab
    write(tab, svg`${counts[key]}`)
    mark(tab, 'aria-selected', key === libTab)
  }
  renderList()
}

function renderList(): void {
  const isPre = libTab === 'pre'
  search.placeholder = isPre ? 'Buscar por nombre, tipo o zona' : 'Buscar por nombre'
  const query = search.value.trim()
  const nodes = isPre ? predefinedList(query) : ownList()
  if (direct && (isPre || lib().length)) nodes.unshift(MODIFY_NOTE)
  keepFocus(page, () => {
    write(filters, svg`${isPre && filtersHtml(query)}`)
    list.replaceChildren(...nodes)
  })
}

const MODIFY_NOTE = element(
  svg`<p class="note">Elige la lámina que quieres modificar: se abre directo en el editor.</p>`,
)
const MODIFY = element(button('modify', 'Modificar una ya creada'))
const RESUME = element(button('resume', 'Seguir con la lámina sin guardar'))
const EMPTY = element(
  svg`<p class="empty">Todavía no tienes láminas propias. Modifica una predeterminada y pulsa Guardar, o crea una nueva con el botón naranja.</p>`,
)

function ownList(): Node[] {
  searchOwn()
  return [
    ...(!EMBED && hasUnsavedChanges() ? [RESUME] : []),
    ...(lib().length ? [cardGrid(own)] : [EMPTY]),
    MODIFY,
  ]
}

/** Hides the cards that don't match: with hundreds of them, filling the list anew takes longer. */
function searchOwn(): void {
  const wanted = search.value.trim().toLowerCase()
  for (const { element, name } of own) element.hidden = !name.toLowerCase().includes(wanted)
}

function listTop(): void {
  scroller.scrollTop = 0
  buttons.reset()
}

function showTab(tab: LibraryTab): void {
  setLibraryTab(tab)
  search.value = ''
  renderLib()
  listTop()
}

/** Goes back from an opened type or zone to all of them; false when none is open. */
export function stepBackInLibrary(): boolean {
  if (libTab !== 'pre' || search.value.trim() || !leaveGroup()) return false
  renderLib()
  listTop()
  return true
}

/** Makes a command that changes which predefined exercises are shown, and scrolls to the top. */
function browse(change: (key: string) => void) {
  return ({ dataset }: HTMLElement) => {
    change(dataset.key ?? '')
    renderLib()
    listTop()
  }
}

listenForCommands(library, {
  leave: closeFrame,
  tab({ dataset }) {
    direct = false
    showTab(dataset.key as LibraryTab)
  },
  modify() {
    direct = true
    showTab('pre')
  },
  resume: hideHome,
  new: () => openInstead(blank()),
  top: buttons.toTop,
  axis: browse(key => setAxis(key as Axis)),
  group: browse(openGroup),
  chip: browse(setChip),
  foldZone({ dataset }) {
    foldZone(dataset.key!)
    renderLib()
  },
})

search.addEventListener('input', () => {
  if (libTab === 'mine') searchOwn()
  else renderList()
  listTop()
})
search.addEventListener('keydown', event => {
  if (event.key === 'Enter') search.blur()
})

/** For so many milliseconds after a card's menu has opened, a tap is only the end of the long press that opened it. */
const RELEASE = 700

listenForCards(scroller, {
  tap(card) {
    const sheet = cardMenuAge() > RELEASE && card.sheet()
    if (!sheet) return
    if (direct) openWithHint(sheet)
    else sendCard(sheet, card.element)
  },
  hold(card, at) {
    const sheet = !direct && cardMenuAge() > RELEASE && card.sheet()
    if (!sheet) return
    vibrate(20)
    openCardMenu(sheet, card, at, ACTIONS)
  },
})
scroller.addEventListener('scroll', () => isWide() && closeCardMenu())

const ACTIONS = {
  use: (sheet: FigureSheet, card: Card) => void sendCard(sheet, card.element),
  edit(sheet: FigureSheet, card: Card) {
    if (!card.own) openWithHint(sheet)
    // In the planner, the exercise gets a copy of the sheet, with an id of its own.
    else openInstead(EMBED ? { ...sheet, id: uid() } : sheet)
  },
  duplicate(sheet: FigureSheet) {
    void showOutcome(duplicateOwnSheet(sheet), 'Duplicado')
  },
  remove(sheet: FigureSheet) {
    ask(`¿Borrar «${sheet.nombre}»?`, 'No se puede deshacer.', [
      ['Cancelar'],
      ['Borrar', () => void showOutcome(deleteOwnSheet(sheet.id), 'Borrado'), 'pri'],
    ])
  },
}

function openWithHint(sheet: FigureSheet): void {
  openInstead(sheet, 'Cámbialo a tu gusto y pulsa Guardar')
}

async function showOutcome(storing: Promise<boolean>, message: string): Promise<void> {
  const isStored = await storing
  renewLibrary()
  toast(isStored ? message : NOT_KEPT)
}
