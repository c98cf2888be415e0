import { useEffect, useLayoutEffect, useRef } from 'react'
import { type Markup, svg } from '../../common/markup.ts'
import { FIELD_VIEWS, THEMES } from '../model/catalog.ts'
import { boardContext, fieldView } from '../model/context.ts'
import { GRID_STEPS, gridLabel, renderFieldSvg, renderGridSvg } from '../model/field.ts'
import type { ViewKey } from '../model/types.ts'
import { changeView, setGrid } from './board-view.ts'
import { closeMenu, type HeaderMenu, modalStore } from './dialogs/modal-store.ts'
import { InlineSvg } from './inline-svg.tsx'
import { useSession } from './use-session.ts'

/** The header's button under which each menu opens. */
const BUTTONS: Readonly<Record<HeaderMenu, string>> = { views: 'bView', grids: 'bGrid' }

/** The part of the field, or the dots on it, to choose from. */
export function ViewGridMenus() {
  const open = modalStore(({ menu }) => menu)
  return open && <ViewGridMenu key={open} open={open} />
}

function ViewGridMenu({ open }: { open: HeaderMenu }) {
  const menu = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => placeUnder(menu.current!, BUTTONS[open]), [open])
  useEffect(() => {
    const isOutside = (target: Element) => !target.closest('.views, #bView, #bGrid')
    const close = ({ target }: PointerEvent) => target instanceof Element && isOutside(target) && closeMenu()
    window.addEventListener('pointerdown', close)
    return () => window.removeEventListener('pointerdown', close)
  }, [])
  return (
    <div
      ref={menu}
      className={open === 'grids' ? 'views grids' : 'views'}
      onPointerDown={event => event.stopPropagation()}
    >
      {open === 'views' ? <Views /> : <Grids />}
    </div>
  )
}

function Views() {
  const current = useSession(() => boardContext.board?.view)
  return Object.entries(FIELD_VIEWS).map(([view, { n }]) => (
    <button
      key={view}
      type="button"
      data-v={view}
      className={view === current ? 'on' : undefined}
      aria-pressed={view === current}
      onClick={() => {
        changeView(view as ViewKey)
        closeMenu()
      }}
    >
      <InlineSvg html={fieldPicture(view)} />
      {n}
    </button>
  ))
}

function Grids() {
  const [view, current] = [boardContext.board?.view ?? '', useSession(() => boardContext.board?.grid ?? 0)]
  return GRID_STEPS.map(step => (
    <button
      key={step}
      type="button"
      data-g={step}
      className={step === current ? 'on' : undefined}
      aria-pressed={step === current}
      onClick={() => {
        setGrid(step)
        closeMenu()
      }}
    >
      <InlineSvg html={fieldPicture(view, renderGridSvg(view, step, undefined, true, 'menu'))} />
      {gridLabel(step)}
    </button>
  ))
}

function fieldPicture(view: string, dots?: Markup): Markup {
  return svg`<svg viewBox="${fieldView(view).vb.join(' ')}" preserveAspectRatio="xMidYMid slice">${renderFieldSvg(view, THEMES.dark)}${dots}</svg>`
}

function placeUnder(menu: HTMLElement, buttonId: string): void {
  const stage = menu.offsetParent!.getBoundingClientRect()
  const button = document.getElementById(buttonId)?.getBoundingClientRect() ?? stage
  const left = button.left + button.width / 2 - stage.left - menu.offsetWidth / 2
  menu.style.left = `${Math.max(8, Math.min(stage.width - menu.offsetWidth - 8, left))}px`
}
