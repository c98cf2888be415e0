import { aFromTap, aModes } from '../engine/angles.ts'
import { edit } from '../engine/commands.ts'
import { removeItems } from '../engine/placing.ts'
import { stopAnim } from '../engine/player.ts'
import { startPen } from '../engine/pointer/pointer.ts'
import type { Point } from '../engine/points.ts'
import { uid } from '../engine/sheet.ts'
import type { Joint } from '../engine/skeleton.ts'
import { render, stage } from '../engine/stage.ts'
import { editor, type Tool } from '../engine/state.ts'
import { store } from '../engine/store.ts'
import type { IconName } from './icons.ts'
import { askText } from './inline-text.ts'
import { arrowFromStroke } from './stroke.ts'
import { toast } from './toast.ts'

/** The annotation tools, as the tool bar shows them. */
export const TOOLS: readonly {
  key: Tool
  icon: IconName
  name: string
  tip: string
  /** What the user is told to do next. */
  hint: () => string
}[] = [
  {
    key: 'pen',
    icon: 'arrow-up-right',
    name: 'Boli de flechas',
    tip: 'Boli: dibuja y se convierte en flecha',
    hint: () => 'Dibuja la flecha con el dedo',
  },
  {
    key: 'txt',
    icon: 'letter-t',
    name: 'Texto',
    tip: 'Texto: toca donde quieras ponerlo',
    hint: () => 'Toca donde quieras escribir',
  },
  {
    key: 'ras',
    icon: 'trail',
    name: 'Rastro del movimiento',
    tip: 'Rastro: toca un punto del maniquí',
    hint: () =>
      editor.ex.frames.fin ? 'Toca los puntos cuyo camino quieres ver' : 'Primero crea la postura final',
  },
  {
    key: 'arc',
    icon: 'angle',
    name: 'Arco y grados',
    tip: 'Arco y grados: toca codo, rodilla, cadera o cuello',
    hint: () => 'Toca una articulación',
  },
  {
    key: 'goma',
    icon: 'eraser',
    name: 'Goma',
    tip: 'Goma: toca lo que quieras borrar',
    hint: () => 'Toca lo que quieras borrar',
  },
]

/** Activates a tool, or puts it away if it is active already. */
export function setTool(key: Tool): void {
  stopAnim()
  editor.placeMat = null
  editor.tool = editor.tool === key ? null : key
  editor.sel = null
  render()
  const tool = TOOLS.find(({ key }) => key === editor.tool)
  if (tool) toast(tool.hint())
}

/** Puts away what the next press on the stage would use: a tool, or equipment. Answers whether there was any. */
export function emptyHand(): boolean {
  if (!editor.tool && !editor.placeMat) return false
  Object.assign(editor, { tool: null, placeMat: null })
  render()
  return true
}

/** Uses the active tool at a point of the stage; `target` is the element under the finger. */
export function toolDown(at: Point, target: Element | null): void {
  const dataOf = (name: string) => target?.getAttribute(`data-${name}`) ?? null
  if (editor.tool === 'pen') startPen(at)
  if (editor.tool === 'txt') writeAt(at)
  if (editor.tool === 'ras') toggleTrail(dataOf('j') as Joint | null)
  if (editor.tool === 'arc') measure(dataOf('arc'), dataOf('j') as Joint | null)
  if (editor.tool === 'goma') erase(dataOf, !!target?.closest('[data-f], [data-j]'))
}

/** When the pen is lifted, its stroke becomes an arrow. */
export function finishPen(stroke: Point[]): void {
  if (stroke.length < 2) return
  const arrow = arrowFromStroke(stroke)
  if (!arrow) {
    toast('Haz un trazo un poco más largo')
    return
  }
  edit(sheet => void sheet.arrows.push({ id: uid(), ...arrow, ...(editor.penDash && { dash: true }) }))
}

function writeAt(at: Point): void {
  editor.tool = null
  askText('', text => addText(text, at), at, null)
}

function addText(s: string, [x, y]: Point): void {
  if (!s) {
    render()
    return
  }
  const id = uid()
  edit(sheet => {
    sheet.texts.push({ id, s, x: Math.round(x), y: Math.round(y) })
    editor.sel = { t: 't', id }
  })
  if (store.get('velmar-fisico-txthint', false)) return
  toast('Arrastra el texto para moverlo. Doble toque para cambiarlo')
  store.set('velmar-fisico-txthint', true)
}

/** Lets the user edit a text in its place. A text that is left empty is deleted. */
export function editText(id: string): void {
  const text = editor.ex.texts.find(text => text.id === id)
  if (!text) return
  const accept = (s: string) => {
    if (s === text.s) render()
    else if (s)
      edit(() => {
        text.s = s
      })
    else
      edit(sheet => {
        sheet.texts = sheet.texts.filter(it => it !== text)
        editor.sel = null
      })
  }
  askText(text.s, accept, [text.x, text.y], id)
}

function toggleTrail(joint: Joint | null): void {
  if (!joint) toast('Toca uno de los puntos del maniquí')
  else if (!editor.ex.frames.fin) toast('Crea primero la postura final para ver el camino')
  else
    edit(sheet => {
      const { trails } = sheet
      sheet.trails = trails.includes(joint) ? trails.filter(it => it !== joint) : [...trails, joint]
    })
}

/** Selects the angle that was pressed, or that of the pressed joint. If the joint has none yet, adds one. */
function measure(arcId: string | null, joint: Joint | null): void {
  const wanted = joint && aFromTap(joint)
  const { arcs } = editor.ex
  const found = arcId
    ? arcs.find(({ id }) => id === arcId)
    : wanted && arcs.find(({ g, s }) => g === wanted.g && s === wanted.s)
  if (found) editor.sel = { t: 'g', id: found.id }
  else if (wanted)
    edit(sheet => {
      const arc = { id: uid(), ...wanted, m: '' }
      sheet.arcs.push({ ...arc, m: aModes(sheet, arc)[0]![0] })
      editor.sel = { t: 'g', id: arc.id }
    })
  else toast('Toca un codo, una rodilla, la cadera o el cuello')
}

function erase(dataOf: (name: string) => string | null, isMannequin: boolean): void {
  const without = <T extends { id: string }>(list: T[], id: string | null) => list.filter(it => it.id !== id)
  const [item, arrow, text, trail, arc] = ['i', 'a', 't', 'tr', 'arc'].map(dataOf)
  if (!(item || arrow || text || trail || arc)) {
    toast(isMannequin ? 'El maniquí no se borra' : 'Toca lo que quieras borrar')
    return
  }
  edit(sheet => {
    if (item) removeItems(sheet, ({ id }) => id === item)
    sheet.arrows = without(sheet.arrows, arrow!)
    sheet.texts = without(sheet.texts, text!)
    sheet.arcs = without(sheet.arcs, arc!)
    sheet.trails = sheet.trails.filter(joint => joint !== trail)
    editor.sel = null
  })
}

/** The most milliseconds between the two presses of a double tap. */
const DOUBLE_TAP = 380

/** A double tap on a text lets the user edit it. The stage must not get the second press: it would begin a drag. */
export function listenForDoubleTap(): void {
  let last: { id: string; at: number } | null = null
  stage!.svg.addEventListener(
    'pointerdown',
    event => {
      const id = (event.target as Element).closest('[data-t]')?.getAttribute('data-t')
      const again = !!id && id === last?.id && event.timeStamp - last.at < DOUBLE_TAP
      last = id ? { id, at: event.timeStamp } : null
      if (!again) return
      event.stopPropagation()
      editText(id)
    },
    true,
  )
}
