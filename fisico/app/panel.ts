import './panel.css'
import { type Markup, svg } from '../../common/markup.ts'
import { foldText } from '../../common/text.ts'
import { CAT, SCENES } from '../engine/catalogue.ts'
import { edit, placeScene } from '../engine/commands.ts'
import { removeItems } from '../engine/placing.ts'
import { stopAnim } from '../engine/player.ts'
import type { Ground } from '../engine/sheet.ts'
import { refit, render } from '../engine/stage.ts'
import { editor, ensureFrame } from '../engine/state.ts'
import { store } from '../engine/store.ts'
import { foldTitle, iconButton, tile } from './controls.ts'
import { element, listenForCommands, mark, part, write } from './dom.ts'
import { icon } from './icons.ts'
import { poseStrip } from './pose-strip.ts'
import { ask } from './question.ts'
import {
  foundTiles,
  groupsFor,
  type PanelTab,
  posture,
  TABS,
  type Tile,
  type TileGroup,
} from './tile-groups.ts'
import { toast } from './toast.ts'

/** Postures, equipment and scenes to pick from, under the stage or beside it. */
export const panel = element(svg`<section class="panel" aria-label="Posturas, material y escenas">
<div class="panel-head"><button type="button" class="search-button" data-do="search" title="Buscar postura, material o escena" aria-label="Buscar">${icon('search')}</button></div>
<div class="panel-search" hidden>${icon('search')}<input type="search" placeholder="Buscar postura, material o escena…" aria-label="Buscar postura, material o escena" autocomplete="off" enterkeyhint="done">
${iconButton('closeSearch', 'x', 'Cerrar búsqueda')}</div>
<div class="panel-tabs" role="tablist" aria-label="Qué añadir">${TABS.map(([key, name, picture]) => svg`<button type="button" role="tab" data-do="tab" data-key="${key}">${icon(picture)}${name}</button>`)}</div>
<div class="tiles"></div></section>`)

/** Where the tiles lie; a drag of a material begins here. */
export const tiles = part(panel, '.tiles')

const head = part(panel, '.panel-head')
head.prepend(poseStrip)
const search = part(panel, '.panel-search')
const field = part<HTMLInputElement>(search, 'input')

const storedTab = store.get<string>('velmar-fisico-tab', '')
let tab: PanelTab = TABS.find(([key]) => key === storedTab)?.[0] ?? 'posturas'
let searched = ''
let minimised = false
let typingTimer: ReturnType<typeof setTimeout> | undefined
/** Folded groups by key. */
const folded = new Map(Object.entries(store.get<Record<string, boolean>>('velmar-fisico-grupos', {})))

listenForCommands(panel, {
  search() {
    stopAnim()
    head.hidden = true
    search.hidden = false
    minimised = false
    showPanel()
    field.focus()
  },
  closeSearch,
  tab({ dataset }) {
    const key = dataset.key as PanelTab
    if (key === tab && !searched) {
      minimised = !minimised
      showPanel()
    } else showTab(key)
  },
  fold({ dataset }) {
    const key = dataset.key!
    folded.set(key, !folded.get(key))
    store.set('velmar-fisico-grupos', Object.fromEntries(folded))
    showPanel()
  },
  pose: ({ dataset }) =>
    edit(sheet => {
      ensureFrame()
      sheet.frames[editor.frame] = posture(dataset.key!, sheet)
    }, refit),
  material: ({ dataset }) => armMaterial(dataset.key!),
  scene({ dataset }) {
    const [ground, index] = dataset.key!.split(':')
    askScene(ground as Ground, Number(index))
  },
})

field.addEventListener('input', () => {
  clearTimeout(typingTimer)
  typingTimer = setTimeout(() => {
    searched = field.value
    minimised = false
    showPanel()
  }, 150)
})
field.addEventListener('keydown', event => {
  event.stopPropagation()
  if (event.key === 'Escape') closeSearch()
  if (event.key === 'Enter') field.blur()
})

/**
 * Everything that the tiles depend on. `showPanel` runs at each repaint of the stage, but paints the tiles anew only
 * when this text has changed.
 */
let shown = ''

export function showPanel(): void {
  const { vista, dir, items } = editor.ex
  const scenes = items.filter(({ esc }) => esc).map(({ t }) => t)
  const text = searched.trim()
  const now = JSON.stringify([tab, text, vista, dir, editor.placeMat, [...folded], scenes])
  panel.classList.toggle('minimised', minimised)
  if (now === shown) return
  shown = now
  for (const button of panel.querySelectorAll<HTMLElement>('[role=tab]'))
    mark(button, 'aria-selected', !text && button.dataset.key === tab)
  write(tiles, text ? resultsHtml(text) : tabHtml())
}

function tabHtml(): Markup {
  return svg`${groupsFor(tab, editor.ex, editor.placeMat).map(groupHtml)}
${tab === 'escenas' && svg`<p class="note">Si ya hay una escena, al elegir otra te pregunto si quieres añadirla o cambiarla. Toca la escena en el dibujo para moverla o ajustarla con sus puntos naranjas.</p>`}`
}

function resultsHtml(text: string): Markup {
  const found = foundTiles(foldText(text), editor.ex, editor.placeMat)
  return found.length
    ? svg`<h3 class="group-title">Resultados · ${found.length}</h3>${gridHtml(found)}`
    : svg`<p class="note">Nada con «${text}». Prueba con otra palabra (por ejemplo «banco», «cono» o «sentadilla»).</p>`
}

function groupHtml({ key, title, tiles }: TileGroup): Markup {
  const open = !folded.get(key)
  return svg`${foldTitle('fold', key, title, open)}${open && gridHtml(tiles)}`
}

function gridHtml(tiles: readonly Tile[]): Markup {
  return svg`<div class="tile-grid">${tiles.map(({ press, picture, name, on }) => tile(press, picture(), name, on))}</div>`
}

function showTab(key: PanelTab): void {
  tab = key
  minimised = false
  store.set('velmar-fisico-tab', tab)
  closeSearch()
}

/** Closes the search; answers whether it was open. */
export function closeSearch(): boolean {
  const wasOpen = !search.hidden
  clearTimeout(typingTimer)
  searched = field.value = ''
  field.blur()
  search.hidden = true
  head.hidden = false
  showPanel()
  return wasOpen
}

/** The next press on the stage puts the material there; a second press on its tile calls that off. */
function armMaterial(key: string): void {
  stopAnim()
  const armed = editor.placeMat !== key
  Object.assign(editor, { tool: null, sel: null, placeMat: armed ? key : null })
  render()
  toast(armed ? `Toca el dibujo para poner: ${CAT.get(key)!.n.toLowerCase()}` : '')
}

/**
 * Places a scene on the sheet. If it is there already, asks whether to remove it; if another one is there, asks whether
 * to add the scene or to replace the other.
 */
function askScene(ground: Ground, index: number): void {
  const { n, t } = SCENES.find(({ g }) => g === ground)!.list[index]!
  const scenes = editor.ex.items.filter(({ esc }) => esc)
  const same = scenes.filter(item => item.t === t).length
  if (same)
    ask(
      `¿Quitar «${n}»?`,
      same > 1
        ? `Hay ${same} en el dibujo y se quitan todas. Puedes deshacerlo.`
        : 'Se quita del dibujo. Puedes deshacerlo.',
      [['Quitar', () => removeScenes(t), 'pri'], ['Cancelar']],
    )
  else if (!scenes.length) placeScene(ground, index, false)
  else
    ask('Ya hay una escena', `¿Quieres añadir «${n}» a lo que ya hay o cambiar la escena por esta?`, [
      ['Añadir', () => placeScene(ground, index, true), 'pri'],
      ['Cambiar', () => placeScene(ground, index, false)],
      ['Cancelar'],
    ])
}

function removeScenes(kind: string): void {
  edit(sheet => {
    removeItems(sheet, ({ esc, t }) => !!esc && t === kind)
    editor.sel = null
  }, refit)
}
