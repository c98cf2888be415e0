import { clamp } from '../../../common/clamp.ts'

/** How an image is zoomed: its scale, and its shift in pixels. */
export interface Zoom {
  readonly s: number
  readonly x: number
  readonly y: number
}

/** In pixels from the centre of the frame. */
export interface Point {
  readonly x: number
  readonly y: number
}

export interface Size {
  readonly width: number
  readonly height: number
}

export const UNZOOMED: Zoom = { s: 1, x: 0, y: 0 }

const MAX_SCALE = 4
const DOUBLE_TAP_SCALE = 2.5
/** Less than this isn't meant as a zoom. */
const LEAST_SCALE = 1.05
const TAP = { ms: 250, slack: 12 }
const DOUBLE_TAP = { ms: 320, slack: 40 }

/** Follows the fingers on an image. Each call gets those that are down now; `move` and `up` return the resulting zoom. */
export class ZoomGesture {
  zoom = UNZOOMED
  /** The fingers and the zoom when the number of fingers last changed. */
  private start = { fingers: [] as readonly Point[], zoom: UNZOOMED }
  /** Set while the touch may still be a tap. */
  private tap: { at: Point; time: number } | undefined
  private lastTap: { at: Point; time: number } | undefined

  down(fingers: readonly Point[], time: number): void {
    this.start = { fingers, zoom: this.zoom }
    this.tap = fingers.length === 1 ? { at: fingers[0]!, time } : undefined
  }

  move(fingers: readonly Point[], frame: Size): Zoom {
    const { fingers: from, zoom } = this.start
    if (!from.length || fingers.length !== from.length) return this.zoom
    if (this.tap && distance(this.tap.at, fingers[0]!) > TAP.slack) this.tap = undefined
    const s = clamp((zoom.s * spread(fingers)) / spread(from), 1, MAX_SCALE)
    return this.set(movedZoom(zoom, middle(from), middle(fingers), s, frame))
  }

  up(fingers: readonly Point[], time: number, frame: Size): Zoom {
    const { tap } = this
    this.start = { fingers, zoom: this.zoom }
    this.tap = undefined
    if (fingers.length) return this.zoom
    if (tap && time - tap.time <= TAP.ms && this.isSecondTap(tap.at, time))
      return this.set(
        this.zoom.s > 1 ? UNZOOMED : movedZoom(UNZOOMED, tap.at, tap.at, DOUBLE_TAP_SCALE, frame),
      )
    return this.set(this.zoom.s < LEAST_SCALE ? UNZOOMED : this.zoom)
  }

  private isSecondTap(at: Point, time: number): boolean {
    const first = this.lastTap
    const isSecond =
      !!first && time - first.time <= DOUBLE_TAP.ms && distance(first.at, at) <= DOUBLE_TAP.slack
    this.lastTap = isSecond ? undefined : { at, time }
    return isSecond
  }

  private set(zoom: Zoom): Zoom {
    this.zoom = zoom
    return zoom
  }
}

/** The zoom at scale `s` that moves what was at `from` to `to`, as far as the image still covers its frame. */
function movedZoom(zoom: Zoom, from: Point, to: Point, s: number, { width, height }: Size): Zoom {
  if (s === 1) return UNZOOMED
  const shift = (axis: 'x' | 'y', length: number) => {
    const most = ((s - 1) * length) / 2
    return clamp(to[axis] - ((from[axis] - zoom[axis]) * s) / zoom.s, -most, most)
  }
  return { s, x: shift('x', width), y: shift('y', height) }
}

/** One finger is its own middle and has no spread: it pans. */
function middle([a, b = a]: readonly Point[]): Point {
  return { x: (a!.x + b!.x) / 2, y: (a!.y + b!.y) / 2 }
}

function spread([a, b = a]: readonly Point[]): number {
  return distance(a!, b!) || 1
}

function distance(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.y - b.y)
}
