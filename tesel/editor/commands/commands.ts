import { boardContext } from '../../model/context.ts'
import { round2 } from '../../model/points.ts'
import { makeId } from '../../model/records.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem, session } from '../../model/session.ts'
import { addTokenStep } from '../../model/steps.ts'
import type { BoardItem, LineKind } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'
import { pushUndo, redo, undo } from '../../model/undo.ts'
import { cancelGesture } from '../canvas/gesture.ts'
import type { IconKey } from '../controls/icons.ts'
import { copySelection, pasteClip } from '../items/clipboard.ts'
import { deleteSelection } from '../items/delete.ts'
import { duplicateSelection } from '../items/duplicate.ts'
import { makeStraight } from '../items/item-kinds.ts'
import { nextAutoNumber } from '../items/numbering.ts'
import { endsOn, isPinned, pinningLines, warnPinned } from '../items/pins.ts'
import { applyToSelection, clearSelection, isAnythingSelected, selectedItems } from '../items/selection.ts'
import { cutSketchStroke, endSketchStroke } from '../sketch/sketch-pointer.ts'
import { clearSketch, redoSketch, sketchStrokes, undoSketch } from '../sketch/sketch-strokes.ts'
import { clearBoard } from './clear-board.ts'

/** One action of the editor, shared by its buttons and its keys. */
export interface Command {
  label: string
  icon?: IconKey
  /** "Mod" is Ctrl, or Cmd on a Mac. */
  keys?: readonly string[]
  /** The browser's own use of the key is always prevented, even while the command doesn't apply. */
  owned?: true
  applies: () => boolean
  run: () => unknown
}

export const COMMANDS = {
  undo: {
    label: 'Deshacer',
    icon: 'undo',
    keys: ['Mod+Z'],
    owned: true,
    applies: () => history().undo.length > 0,
    run: () => goThroughHistory(undoSketch, undo),
  },
  redo: {
    label: 'Rehacer',
    icon: 'redo',
    keys: ['Mod+Y', 'Mod+Shift+Z'],
    owned: true,
    applies: () => history().redo.length > 0,
    run() {
      // A stroke that stayed would leave nothing to redo.
      endSketchStroke()
      goThroughHistory(redoSketch, redo)
    },
  },
  clear: {
    label: 'Borrar todo',
    icon: 'trash',
    applies: () => sketchStrokes().length > 0 || (!session.lapiz.on && !!boardContext.board?.items.length),
    run: () => (session.lapiz.on ? clearSketch() : clearBoard()),
  },
  paste: {
    label: 'Pegar',
    keys: ['Mod+V'],
    applies: () => session.clip !== null && !session.lapiz.on,
    run: pasteClip,
  },

  close: { label: 'Cerrar', applies: isAnythingSelected, run: clearSelection },
  lock: {
    label: 'Bloquear',
    icon: 'candado_abierto',
    applies: isAnythingSelected,
    run: () =>
      changeEach(item => {
        item.lock = true
      }),
  },
  unlock: {
    label: 'Desbloquear',
    icon: 'candado',
    applies: isAnythingSelected,
    run: () => changeEach(item => delete item.lock),
  },
  dup: {
    label: 'Duplicar',
    icon: 'copy',
    keys: ['Mod+D'],
    owned: true,
    applies: isAnythingSelected,
    run: duplicateSelection,
  },
  copy: {
    label: 'Copiar para otra pizarra',
    icon: 'clip',
    keys: ['Mod+C'],
    applies: isAnythingSelected,
    run: copySelection,
  },
  front: {
    label: 'Traer al frente',
    icon: 'front',
    applies: isAnythingSelected,
    run: () => applyToSelection(bringToFront),
  },
  back: {
    label: 'Llevar al fondo',
    icon: 'front',
    applies: isAnythingSelected,
    run: () => applyToSelection(sendToBack),
  },
  del: {
    label: 'Borrar',
    icon: 'trash',
    keys: ['Delete', 'Backspace'],
    applies: isAnythingSelected,
    run: deleteSelection,
  },

  group: { label: 'Agrupar', icon: 'agrupar', applies: areSeveralSelected, run: group },
  ungroup: { label: 'Desagrupar', icon: 'desagrupar', applies: areSeveralSelected, run: ungroup },

  unpin: { label: 'Soltar de la flecha bloqueada', icon: 'soltar', applies: isOneSelected, run: unpin },
  bigger: {
    label: 'Más grande',
    icon: 'plus',
    applies: isOneResizable,
    run: () => resize(size => Math.min(3, size * 1.15)),
  },
  smaller: {
    label: 'Más pequeño',
    icon: 'minus',
    applies: isOneResizable,
    run: () => resize(size => Math.max(0.4, size / 1.15)),
  },
  size1: { label: 'Tamaño normal', applies: isOneResizable, run: () => resize(() => undefined) },
  rot45: {
    label: 'Girar 45°',
    icon: 'rot',
    applies: isOneSelected,
    run: () => applyToSelection(turn45, true),
  },
  straight: {
    label: 'Dejar recta',
    icon: 'straight',
    applies: isOneSelected,
    run: () => applyToSelection(item => item.t === 'line' && makeStraight(item)),
  },
  flip: {
    label: 'Invertir sentido',
    icon: 'flip',
    applies: isOneSelected,
    run: () => applyToSelection(flip),
  },
} as const satisfies Record<string, Command>

export type CommandKey = keyof typeof COMMANDS

/** Runs a command if it applies, and returns whether it did. */
export function runMenuAction(key: CommandKey): boolean {
  const command = COMMANDS[key]
  if (!command.applies()) return false
  command.run()
  return true
}

/** Runs the command of a key. A key whose command doesn't apply keeps its use in the browser, unless it is `owned`. */
export function runShortcut(event: KeyboardEvent): void {
  const keys = pressed(event)
  const found = Object.entries<Command>(COMMANDS).find(([, command]) => command.keys?.includes(keys))
  if (!found) return
  const [key, { owned, applies }] = found
  if (owned || applies()) event.preventDefault()
  runMenuAction(key as CommandKey)
}

/** Gives the selected person another position, with a line of the given kind that leads there. */
export function addStepFromSelection(kind: LineKind | 'none'): void {
  const [token] = selectedItems()
  if (session.multi.length || token?.t !== 'tok') return
  pushUndo()
  selectItem(addTokenStep(token, kind, nextAutoNumber).id)
  renderBoard()
  showToast('Arrastra la ficha a su nueva posición')
}

/** The steps that can be undone and redone. In sketch mode these are those of the sketch, which has its own history. */
function history(): { undo: readonly unknown[]; redo: readonly unknown[] } {
  return session.lapiz.on ? session.lapiz : { undo: session.undoS, redo: session.redoS }
}

/** Undoes or redoes a step. Ends a drag or a stroke first, as the step may change what is being dragged or drawn. */
function goThroughHistory(inSketch: () => void, onBoard: () => void): void {
  cancelGesture()
  cutSketchStroke()
  if (session.lapiz.on) inSketch()
  else onBoard()
}

function areSeveralSelected(): boolean {
  return session.multi.length > 1
}

function isOneSelected(): boolean {
  return session.sel !== null && !session.multi.length
}

function isOneResizable(): boolean {
  const [item] = selectedItems()
  return isOneSelected() && (item?.t === 'tok' || item?.t === 'mat' || item?.t === 'text')
}

/** Changes each selected item, locked or not, in one undo step. */
function changeEach(change: (item: BoardItem) => void): void {
  const items = selectedItems()
  if (!items.length) return
  pushUndo()
  items.forEach(change)
  renderBoard()
}

function group(): void {
  const name = `g${makeId()}`
  changeEach(item => {
    item.grp = name
  })
  showToast('Agrupados: al tocar uno se selecciona el grupo entero')
}

function ungroup(): void {
  changeEach(item => delete item.grp)
  showToast('Grupo deshecho')
}

function bringToFront(item: BoardItem): void {
  const { items } = boardContext.board!
  item.fr = Math.max(0, ...items.map(({ fr = 0 }) => fr)) + 1
  items.push(...items.splice(items.indexOf(item), 1))
}

function sendToBack(item: BoardItem): void {
  const { items } = boardContext.board!
  delete item.fr
  items.unshift(...items.splice(items.indexOf(item), 1))
}

function unpin(): void {
  const [item] = selectedItems()
  if (!item || !isPinned(item.id)) return
  pushUndo()
  for (const line of pinningLines(item.id))
    for (const end of ['a1', 'a2'] as const) if (endsOn(line[end], item.id)) delete line[end]
  renderBoard()
  showToast(item.t === 'tok' ? 'Ficha soltada: ya puedes moverla' : 'Soltado: ya puedes moverlo')
}

function resize(next: (size: number) => number | undefined): void {
  if (isPinned(session.sel!)) {
    warnPinned()
    return
  }
  applyToSelection(item => {
    if (item.t !== 'tok' && item.t !== 'mat' && item.t !== 'text') return
    const size = next(item.s ?? 1)
    if (size === undefined) delete item.s
    else item.s = round2(size)
  })
}

function turn45(item: BoardItem): void {
  if ('rot' in item) item.rot = ((item.rot || 0) + 45) % 360
}

/** Swaps a line's ends, with what they are tied to. A line of a pair stays on its side of the other one. */
function flip(item: BoardItem): void {
  if (item.t !== 'line') return
  const { x1, y1, x2, y2, a1, a2 } = item
  Object.assign(item, { x1: x2, y1: y2, x2: x1, y2: y1 })
  item.pts?.reverse()
  delete item.a1
  delete item.a2
  if (a2) item.a1 = a2
  if (a1) item.a2 = a1
  if (item.off) item.off = -item.off
}

/** The pressed keys, written as in a command's `keys`. Shift only counts with Z, where it tells redo from undo. */
function pressed({ key, ctrlKey, metaKey, shiftKey }: KeyboardEvent): string {
  if (key.length > 1) return key
  const letter = key.toUpperCase()
  const mod = ctrlKey || metaKey ? 'Mod+' : ''
  return `${mod}${shiftKey && letter === 'Z' ? 'Shift+' : ''}${letter}`
}
