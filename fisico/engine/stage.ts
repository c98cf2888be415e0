import './stage.css'
import type { Markup } from '../../common/markup.ts'
import { litArcs } from './angles.ts'
import { frameView } from './framing.ts'
import { glueHolds } from './grips.ts'
import type { Point } from './points.ts'
import { stageParts } from './stage-svg.ts'
import { editor, hooks, poseOf } from './state.ts'

/** The element that the sheet is painted on, and the box that it fills. */
export let stage: Stage | undefined

export interface Stage {
  svg: SVGSVGElement
  box: HTMLElement
  photo: SVGImageElement
  picture: SVGGElement
}

const SVG = 'http://www.w3.org/2000/svg'

/** The id of the photo's element, by which the magnifier refers to it. */
export const PHOTO = 'stage-photo'

/** Takes an empty `<svg>` as the stage; it is painted again whenever its size changes. */
export function setStage(svg: SVGSVGElement, box: HTMLElement): void {
  svg.classList.add('stage')
  svg.setAttribute('role', 'img')
  svg.setAttribute('aria-label', 'Dibujo de la lámina')
  svg.innerHTML = `<image id="${PHOTO}" preserveAspectRatio="none" display="none"/><g></g>`
  const [photo, picture] = [...svg.children] as [SVGImageElement, SVGGElement]
  stage = { svg, box, photo, picture }
  new ResizeObserver(refit).observe(svg)
}

/** Frames both poses in the stage, with the zoom and the shift that the user chose. */
export function computeView(): void {
  const { width = 0, height = 0 } = stage?.svg.getBoundingClientRect() ?? {}
  editor.view = frameView(editor.ex, width && height ? width / height : 0.75, editor)
}

/** Paints the stage again. */
export function render(): void {
  if (!stage) return
  const { ex, drag, frame, anim, animPose, ghost, view } = editor
  if (!drag && anim === null) glueHolds(ex, editor)
  const other = ex.frames.fin && anim === null && ghost ? ex.frames[frame === 'ini' ? 'fin' : 'ini'] : null
  const pose = animPose ?? poseOf(frame)
  paintPhoto(stage.photo)
  paintParts(stage.picture, stageParts(editor, pose, other))
  write(stage.svg, 'viewBox', `${view.x} ${view.y} ${view.w} ${view.h}`)
  if (drag && anim === null) feelAngles()
  hooks.afterRender()
}

export function refit(): void {
  editor.covered = hooks.covered()
  computeView()
  render()
}

/** The stage point under a pointer. */
export function sp({ clientX, clientY }: { clientX: number; clientY: number }): Point {
  const matrix = stage!.svg.getScreenCTM()!.inverse()
  const { x, y } = new DOMPoint(clientX, clientY).matrixTransform(matrix)
  return [x, y]
}

/** How many pixels of the screen a stage unit takes. */
export function pixelsPerUnit(): number {
  return stage!.svg.getBoundingClientRect().width / editor.view.w
}

/** What was last painted in each element. Only what differs is painted again: during a drag, most pieces stay the same. */
const painted = new WeakMap<Element, string>()

function paintParts(picture: Element, parts: readonly Markup[]): void {
  while (picture.children.length > parts.length) picture.lastElementChild!.remove()
  parts.forEach(({ text }, i) => {
    const part = picture.children[i] ?? picture.appendChild(document.createElementNS(SVG, 'g'))
    write(part, 'id', `stage-${i}`)
    if (painted.get(part) === text) return
    part.innerHTML = text
    painted.set(part, text)
  })
}

/** Sets the photo only when it has changed: the browser would read a large one again at each move of a joint. */
function paintPhoto(image: SVGImageElement): void {
  const { bg } = editor
  write(image, 'display', bg ? 'inline' : 'none')
  if (!bg) {
    image.removeAttribute('href')
    painted.delete(image)
    return
  }
  // Compares with `painted`, since reading the attribute would copy a megabyte of text at each move.
  if (painted.get(image) !== bg.src) {
    painted.set(image, bg.src)
    image.setAttribute('href', bg.src)
  }
  write(image, 'x', bg.x)
  write(image, 'y', bg.y)
  write(image, 'width', bg.w)
  write(image, 'height', bg.h)
  write(image, 'opacity', bg.op)
}

/** Sets an attribute only if it differs: the browser would lay texts out anew even for the same value. */
function write(element: Element, name: string, value: string | number): void {
  if (element.getAttribute(name) !== String(value)) element.setAttribute(name, String(value))
}

/** The phone vibrates when a dragged joint brings an angle to a round value. */
function feelAngles(): void {
  const drag = editor.drag!
  const lit = litArcs(editor.ex, poseOf(editor.frame))
  if (drag.lit && lit.some(id => !drag.lit!.includes(id))) vibrate(14)
  drag.lit = lit
}

export function vibrate(milliseconds: number): void {
  try {
    navigator.vibrate?.(milliseconds)
  } catch {
    // Some devices refuse; nothing depends on it.
  }
}
