import { useEffect, useLayoutEffect, useRef } from 'react'
import { clamp } from '../../common/clamp.ts'
import { type Markup, svg } from '../../common/markup.ts'
import { FIELD_VIEWS, THEMES } from '../model/catalog.ts'
import { boardContext, fieldView } from '../model/context.ts'
import { GRID_STEPS, gridLabel, renderFieldSvg, renderGridSvg } from '../model/field.ts'
import type { ViewKey } from '../model/types.ts'
import { changeView, setGrid } from './canvas/board-view.ts'
import { InlineSvg } from './controls/inline-svg.tsx'
import { returnFocus } from './controls/return-focus.ts'
import { useSession } from './controls/use-session.ts'
import { closeMenu, type HeaderMenu, modalStore } from './dialogs/modal-store.ts'

/** The header's button under which each menu opens. */
const BUTTONS: Readonly<Record<HeaderMenu, string>> = { views: 'bView', grids: 'bGrid' }

/** The header's two menus: one chooses which part of the field is shown, the other the grid of dots on it. */
export function ViewGridMenus() {
  const open = modalStore(({ menu }) => menu)
  return open && <ViewGridMenu key={open} open={open} />
}

function ViewGridMenu({ open }: { open: HeaderMenu }) {
  const menu = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const [list, button] = [menu.current!, document.getElementById(BUTTONS[open])]
    placeUnder(list, button)
    return () => returnFocus(list, button)
  }, [open])
  useEffect(() => {
    const isOutside = (target: Element) => !target.closest('.views, #bView, #bGrid')
    const close = ({ target }: PointerEvent) => target instanceof Element && isOutside(target) && closeMenu()
    window.addEventListener('pointerdown', close)
    return () => window.removeEventListener('pointerdown', close)
  }, [])
  return (
    <div ref={menu} className={open === 'grids' ? 'views grids' : 'views'}>
      {open === 'views' ? <Views /> : <Grids />}
    </div>
  )
}

function Views() {
  const current = useSession(() => boardContext.board?.view)
  return Object.entries(FIELD_VIEWS).map(([view, { n }]) => (
    <Choice
      key={view}
      data-v={view}
      picture={fieldPicture(view)}
      name={n}
      isOn={view === current}
      choose={() => changeView(view as ViewKey)}
    />
  ))
}

function Grids() {
  const view = boardContext.board?.view ?? ''
  const current = useSession(() => boardContext.board?.grid ?? 0)
  return GRID_STEPS.map(step => (
    <Choice
      key={step}
      data-g={step}
      picture={fieldPicture(view, renderGridSvg(view, step, undefined, true, 'menu'))}
      name={gridLabel(step)}
      isOn={step === current}
      choose={() => setGrid(step)}
    />
  ))
}

function Choice({
  picture,
  name,
  isOn,
  choose,
  ...data
}: {
  picture: Markup
  name: string
  isOn: boolean
  choose: () => void
  'data-v'?: string
  'data-g'?: number
}) {
  const pick = () => {
    choose()
    closeMenu()
  }
  return (
    <button {...data} type="button" className={isOn ? 'on' : undefined} aria-pressed={isOn} onClick={pick}>
      <InlineSvg html={picture} />
      {name}
    </button>
  )
}

function fieldPicture(view: string, dots?: Markup): Markup {
  return svg`<svg viewBox="${fieldView(view).vb.join(' ')}" preserveAspectRatio="xMidYMid slice">${renderFieldSvg(view, THEMES.dark)}${dots}</svg>`
}

function placeUnder(menu: HTMLElement, opener: HTMLElement | null): void {
  const stage = menu.offsetParent!.getBoundingClientRect()
  const button = opener?.getBoundingClientRect() ?? stage
  const left = button.left + button.width / 2 - stage.left - menu.offsetWidth / 2
  menu.style.left = `${clamp(left, 8, stage.width - menu.offsetWidth - 8)}px`
}
