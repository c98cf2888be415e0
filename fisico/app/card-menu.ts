import './card-menu.css'
import { clamp } from '../../common/clamp.ts'
import { type Markup, svg } from '../../common/markup.ts'
import type { Point } from '../engine/points.ts'
import type { FigureSheet } from '../engine/sheet.ts'
import type { Card } from './cards.ts'
import { element, ignoreOpeningPress, part, showDialog, write } from './dom.ts'
import { icon } from './icons.ts'
import { pullDown } from './pull-down.ts'

/** What the menu of a library card offers. It opens at the pointer or, on phones, at the window's bottom. */
interface CardActions {
  use(sheet: FigureSheet, card: Card): void
  edit(sheet: FigureSheet, card: Card): void
  duplicate(sheet: FigureSheet): void
  remove(sheet: FigureSheet): void
}

const dialog = element<HTMLDialogElement>(
  svg`<dialog class="card-menu" aria-label="Opciones de la lámina"><div class="card-menu-box"></div></dialog>`,
)
const box = part(dialog, '.card-menu-box')

/** Whether the menu opens as a small box at the pointer. On narrower screens it is a sheet at the bottom. */
export const isWide = () => matchMedia('(min-width: 720px)').matches
const MARGIN = 8
const WIDTH = 250
/** For this many milliseconds, a press on the backdrop may still be the one that opened the menu. */
const STRAY = 800

let openedAt = -Infinity
let pulledAt = -Infinity
let run: (action: keyof CardActions) => void = () => {}

export function cardMenuAge(): number {
  return performance.now() - openedAt
}

export function openCardMenu(sheet: FigureSheet, card: Card, [x, y]: Point, actions: CardActions): void {
  openedAt = performance.now()
  run = action => actions[action](sheet, card)
  write(box, menuHtml(sheet, card))
  const wide = isWide()
  part(box, '.thumb').innerHTML = part(card.element, '.thumb').innerHTML
  showDialog(dialog)
  const top = wide ? Math.min(y, innerHeight - MARGIN - box.offsetHeight) : 0
  box.style.left = wide ? `${clamp(x, MARGIN, innerWidth - WIDTH - MARGIN)}px` : ''
  box.style.top = wide ? `${Math.max(MARGIN, top)}px` : ''
}

export function closeCardMenu(): void {
  dialog.close()
}

function menuHtml({ nombre }: FigureSheet, { own, element }: Card): Markup {
  const row = (action: keyof CardActions, picture: Markup, label: string, look = '') =>
    svg`<button type="button" class="${look}" data-do="${action}">${picture}${label}</button>`
  return svg`<div class="card-menu-head"><span class="thumb"></span><div><b>${nombre || 'Lámina'}</b><small>${part(element, 'small').textContent}</small></div></div>
${row('use', icon('arrow-right'), 'Meter en el ejercicio', 'accent')}${row('edit', icon('pencil'), 'Editar')}
${own && svg`${row('duplicate', icon('copy'), 'Duplicar')}<hr>${row('remove', icon('trash'), 'Borrar', 'danger')}`}`
}

ignoreOpeningPress(dialog)
dialog.addEventListener('click', ({ target }) => {
  const chosen = (target as Element).closest<HTMLElement>('[data-do]')
  // A finger that has pulled the menu down ends with a click, too: that must not choose a row.
  if (!chosen || performance.now() - pulledAt < 300) return
  closeCardMenu()
  run(chosen.dataset.do as keyof CardActions)
})
dialog.addEventListener('pointerdown', ({ target }) => {
  if (target === dialog && cardMenuAge() > STRAY) closeCardMenu()
})
dialog.addEventListener('contextmenu', event => event.preventDefault())

pullDown({
  sheet: box,
  from: () => !isWide(),
  slack: 6,
  closes({ distance, speed }) {
    if (distance > 6) pulledAt = performance.now()
    return distance > 90 || (distance > 6 && speed > 0.5)
  },
  close: closeCardMenu,
})
