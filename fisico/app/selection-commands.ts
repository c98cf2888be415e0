import { clamp } from '../../common/clamp.ts'
import type { Markup } from '../../common/markup.ts'
import { ATIT, aMode, aModes, aView } from '../engine/angles.ts'
import { ATTL, entryOf } from '../engine/catalogue.ts'
import { doMirror, edit, resetFig, swapLimbs } from '../engine/commands.ts'
import { release } from '../engine/grips.ts'
import { otherH, twoOn } from '../engine/holds.ts'
import { removeItems } from '../engine/placing.ts'
import { isBack } from '../engine/scene-svg.ts'
import type { FigureArc, FigureArrow, FigureItem, FigureSheet, FigureText } from '../engine/sheet.ts'
import { isHand } from '../engine/skeleton.ts'
import { editor, hooks, poseOf } from '../engine/state.ts'
import { aIcon } from './angle-icons.ts'
import { type IconName, icon } from './icons.ts'
import { toast } from './toast.ts'
import { editText } from './tools.ts'

/** What can be done with what is selected. */
export interface SelectionMenu {
  title: string
  /** Shown while the menu is folded. */
  pill: readonly [name: string, icon: IconName]
  /** What holds the item. */
  held?: string
  /** A question above large buttons. */
  question?: string
  /** Rows of groups of commands. */
  rows: readonly (readonly (readonly MenuCommand[])[])[]
}

export interface MenuCommand {
  icon: Markup
  label: string
  run: () => void
  /** The command's setting is switched on. */
  on?: boolean
  danger?: true
  /** Its label is shown beside the icon. */
  large?: true
}

export function selectionMenu(): SelectionMenu | null {
  const { sel, ex } = editor
  if (!sel) return null
  const chosen = <T extends { id: string }>(list: readonly T[]) => list.find(({ id }) => id === sel.id)
  if (sel.t === 'fig') return mannequin()
  if (sel.t === 'i') return menuOf(chosen(ex.items), item => (item.esc ? ofScene(item) : ofItem(item)))
  if (sel.t === 'a') return menuOf(chosen(ex.arrows), ofArrow)
  if (sel.t === 't') return menuOf(chosen(ex.texts), ofText)
  return menuOf(chosen(ex.arcs), ofArc)
}

function menuOf<T>(chosen: T | undefined, menu: (chosen: T) => SelectionMenu): SelectionMenu | null {
  return chosen ? menu(chosen) : null
}

function command(
  name: IconName,
  label: string,
  run: () => void,
  more?: Pick<MenuCommand, 'on' | 'danger'>,
): MenuCommand {
  return { icon: icon(name), label, run, ...more }
}

function mannequin(): SelectionMenu {
  const side = editor.ex.vista === 'lado'
  return {
    title: 'Maniquí',
    pill: ['Maniquí', 'man'],
    rows: [
      [
        [
          command('man-reset', 'Recolocar: maniquí en el centro y con las medidas normales', resetFig),
          command('flip-vertical', side ? 'Mirar al otro lado' : 'Espejo', doMirror),
          ...(side ? [command('arrows-exchange', 'Cambiar brazo y pierna', swapLimbs)] : []),
        ],
        [
          command(
            'bone-stretch',
            editor.free ? 'Volver a huesos fijos' : 'Estirar huesos: al mover un punto cambia el largo',
            stretch,
            { on: editor.free },
          ),
        ],
      ],
    ],
  }
}

function stretch(): void {
  editor.free = !editor.free
  hooks.afterRender()
  toast(editor.free ? 'Estirar huesos: al mover un punto cambia el largo' : 'Los huesos mantienen su largo')
}

function ofScene(item: FigureItem): SelectionMenu {
  const { n } = entryOf(item.t)
  return {
    title: n,
    pill: [n, 'barbell'],
    rows: [
      [
        [command('flip-vertical', 'Voltear', () => flip(item, 'fx', 1))],
        [remove('Quitar escena', sheet => removeItems(sheet, it => it === item))],
      ],
    ],
  }
}

function ofItem(item: FigureItem): SelectionMenu {
  const { n, two } = entryOf(item.t)
  const pose = poseOf(editor.frame)
  const both = twoOn(item, pose)
  // `cs` is a side of the line between the hands. Which side is above depends on which hand is on the left.
  const isUnderHands = both && (item.cs ?? -1) * (pose.manoD![0] - pose.manoI![0]) > 0
  const back = isBack(item, editor.ex)
  const holder = both ? 'las dos manos' : holderOf(item)
  return {
    title: n,
    pill: [n, 'barbell'],
    ...(holder && { held: `Enganchado a ${holder}` }),
    rows: [
      [
        [
          command('rotate', 'Girar a la izquierda', () => turn(item, -15)),
          command('rotate-clockwise', 'Girar a la derecha', () => turn(item, 15)),
        ],
        [
          command('zoom-out', 'Más pequeño', () => resize(item, -0.1)),
          command('zoom-in', 'Más grande', () => resize(item, 0.1)),
        ],
      ],
      [
        [
          command('layers-up', 'Delante del cuerpo', () => back && layer(item, 'front'), { on: !back }),
          command('layers-down', 'Detrás del cuerpo', () => back || layer(item, 'back'), { on: back }),
        ],
        [
          ...(holder
            ? [command('link-off', `Soltar de ${both ? 'las manos' : holder}`, () => letGo(item))]
            : []),
          ...(both && two === 'ring'
            ? [
                command(
                  'flip-vertical',
                  isUnderHands ? 'Manos por debajo del balón' : 'Manos por encima del balón',
                  () => flip(item, 'cs', -1),
                ),
              ]
            : []),
          remove('Borrar', sheet => removeItems(sheet, it => it === item)),
        ],
      ],
    ],
  }
}

/** Names the joint that holds the item. Seen from behind, or looking to the left, the figure's right hand is `manoI`. */
function holderOf({ att }: FigureItem) {
  const { vista, dir } = editor.ex
  const isSwapped = vista === 'espalda' || (vista === 'lado' && dir === -1)
  return att && ATTL[isSwapped && isHand(att) ? otherH(att) : att]
}

/** `usual` is the side that counts while the item has no value of its own. */
function flip(item: FigureItem, side: 'fx' | 'cs', usual: 1 | -1): void {
  edit(() => {
    item[side] = (item[side] ?? usual) === 1 ? -1 : 1
  })
}

function turn(item: FigureItem, degrees: number): void {
  edit(() => {
    item.ru = true
    item.r = ((item.r ?? 0) + degrees) % 360
  })
}

function resize(item: FigureItem, step: number): void {
  edit(() => {
    item.s = clamp(Math.round(((item.s ?? 1) + step) * 100) / 100, 0.4, 2.5)
  })
}

function layer(item: FigureItem, z: 'front' | 'back'): void {
  edit(() => {
    item.z = z
  })
}

/** Puts the item beside the hand, to show that the hand no longer holds it. */
function letGo(item: FigureItem): void {
  edit(() => {
    release(item, poseOf(editor.frame))
    item.x += 30
  })
}

function ofText(text: FigureText): SelectionMenu {
  return {
    title: 'Texto',
    pill: ['Texto', 'man'],
    rows: [
      [
        [command('pencil', 'Editar el texto', () => editText(text.id))],
        [remove('Borrar', sheet => removeFrom(sheet.texts, text))],
      ],
    ],
  }
}

function ofArrow(arrow: FigureArrow): SelectionMenu {
  const { dash, xc } = arrow
  return {
    title: 'Flecha',
    pill: ['Flecha', 'arrow-up-right'],
    rows: [
      [
        [
          command('arrows-exchange', 'Invertir la flecha', () =>
            edit(() => {
              const { x1, y1, x2, y2 } = arrow
              Object.assign(arrow, { x1: x2, y1: y2, x2: x1, y2: y1 })
            }),
          ),
          command(
            'line-dashed',
            dash ? 'Hacerla continua' : 'Hacerla discontinua',
            () =>
              edit(() => {
                arrow.dash = !dash
              }),
            { on: !!dash },
          ),
          ...(xc === undefined
            ? []
            : [
                command('line', 'Enderezar', () =>
                  edit(() => {
                    delete arrow.xc
                    delete arrow.yc
                  }),
                ),
              ]),
        ],
        [remove('Borrar', sheet => removeFrom(sheet.arrows, arrow))],
      ],
    ],
  }
}

function ofArc(arc: FigureArc): SelectionMenu {
  const { ex } = editor
  const current = aMode(ex, arc)?.[0]
  const modes = aModes(ex, arc).map(
    ([key, label]): MenuCommand => ({
      icon: aIcon(aView(ex), arc.g, key),
      label,
      on: key === current,
      large: true,
      run: () =>
        key === current ||
        edit(() => {
          arc.m = key
        }),
    }),
  )
  return {
    title: `Ángulo ${ATIT[arc.g]}`,
    pill: ['Ángulo', 'angle'],
    question: '¿Qué mido?',
    rows: [[modes, [remove('Borrar el ángulo', sheet => removeFrom(sheet.arcs, arc))]]],
  }
}

function remove(label: string, change: (sheet: FigureSheet) => void): MenuCommand {
  const run = () =>
    edit(sheet => {
      change(sheet)
      editor.sel = null
    })
  return command('trash', label, run, { danger: true })
}

function removeFrom<T>(list: T[], gone: T): void {
  list.splice(list.indexOf(gone), 1)
}
