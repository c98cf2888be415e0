import './view-popover.css'
import { svg } from '../../common/markup.ts'
import { setVista } from '../engine/commands.ts'
import type { View } from '../engine/skeleton.ts'
import { render } from '../engine/stage.ts'
import { editor, hooks } from '../engine/state.ts'
import { store } from '../engine/store.ts'
import { switchRow, tile } from './controls.ts'
import { element, listenForCommands, mark, onPressBeside, part, write } from './dom.ts'
import { stageBox } from './stage-box.ts'
import { postureSvg } from './tile-groups.ts'

const VIEWS: readonly (readonly [View, string])[] = [
  ['lado', 'Lado'],
  ['frente', 'Frente'],
  ['espalda', 'Espalda'],
]

/** "Ajustes de vista": from where the figure is seen, and what helps to place it. */
export const viewPopover =
  element(svg`<div class="view-popover" role="dialog" aria-label="Ajustes de vista" hidden>
<div class="views"></div>${switchRow('grid', 'Cuadrícula', 'grid-dots')}${switchRow('magnet', 'Imán', 'magnet')}${switchRow('ghost', 'Otra postura en gris', 'ghost')}</div>`)

const views = part(viewPopover, '.views')

listenForCommands(viewPopover, {
  view({ dataset }) {
    closeViews()
    setVista(dataset.key as View)
  },
  grid() {
    editor.grid = !editor.grid
    store.set('velmar-fisico-grid', editor.grid)
    render()
  },
  magnet: () => flip('magnet'),
  ghost: () => flip('ghost'),
})

function flip(setting: 'magnet' | 'ghost'): void {
  editor[setting] = !editor[setting]
  render()
}

export function toggleViews(): void {
  viewPopover.hidden = !viewPopover.hidden
  hooks.afterRender()
}

/** Closes the popover, and returns whether it was open. If it had the focus, the button that opens it gets the focus. */
export function closeViews(): boolean {
  if (viewPopover.hidden) return false
  const hadFocus = viewPopover.contains(document.activeElement)
  toggleViews()
  if (hadFocus) part(stageBox, '[data-do=views]').focus()
  return true
}

export function showViews(): void {
  if (viewPopover.hidden) return
  const { ex } = editor
  write(
    views,
    svg`${VIEWS.map(([vista, name]) =>
      tile(
        svg` data-do="view" data-key="${vista}"`,
        postureSvg('pie', { vista, dir: ex.dir }),
        name,
        vista === ex.vista,
      ),
    )}`,
  )
  for (const setting of ['grid', 'magnet', 'ghost'] as const)
    mark(part(viewPopover, `[data-do=${setting}]`), 'aria-checked', editor[setting])
}

onPressBeside('.view-popover, [data-do=views]', closeViews)
stageBox.addEventListener('keydown', event => {
  if (event.key === 'Escape') closeViews()
})
