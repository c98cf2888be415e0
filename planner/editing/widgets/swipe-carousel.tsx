import { type MouseEvent, type ReactNode, type TouchEvent, useRef, useState } from 'react'
import './swipe-carousel.css'
import { classes } from '../../shell/base/classes.ts'
import { pageZoom } from '../../shell/base/screen.ts'
import { type Axis, swipeAxis, swipeOffset, swipeStep } from './swipe.ts'

export interface Slide {
  readonly key: string
  readonly node: ReactNode
}

interface SwipeCarouselProps {
  /** The slide that shows. */
  i: number
  onGo: (index: number) => void
  slides: readonly Slide[]
  cls?: string
}

/** A click this soon after a swipe comes from the same touch, and is ignored. */
const AFTER_SWIPE_MS = 400

/** Slides side by side, one of them in sight; a swipe asks for its neighbour. */
export function SwipeCarousel({ i, onGo, slides, cls }: SwipeCarouselProps) {
  const [offset, setOffset] = useState<number>()
  const gesture = useRef<{ x: number; y: number; time: number; axis?: Axis }>(undefined)
  const swipedAt = useRef(Number.NEGATIVE_INFINITY)

  function forget() {
    gesture.current = undefined
    setOffset(undefined)
  }

  function start(event: TouchEvent) {
    forget()
    if (event.touches.length !== 1 || slides.length < 2 || !isFromInside(event)) return
    const { clientX: x, clientY: y } = event.touches[0]!
    gesture.current = { x, y, time: event.timeStamp }
  }

  function move({ touches, timeStamp }: TouchEvent) {
    const from = gesture.current
    if (!from || touches.length !== 1) return
    // A long press has lifted a card or a row: the finger drags that.
    if (document.body.classList.contains('kdrag')) return forget()
    const dx = touches[0]!.clientX - from.x
    from.axis ??= swipeAxis(dx, touches[0]!.clientY - from.y, timeStamp - from.time)
    if (from.axis === 'horizontal') setOffset(swipeOffset(dx, i, slides.length) / pageZoom())
  }

  function end({ changedTouches, currentTarget, timeStamp }: TouchEvent) {
    const from = gesture.current
    forget()
    if (from?.axis !== 'horizontal') return
    swipedAt.current = timeStamp
    const { width } = currentTarget.getBoundingClientRect()
    const step = swipeStep(changedTouches[0]!.clientX - from.x, width, timeStamp - from.time)
    if (step && slides[i + step]) onGo(i + step)
  }

  function swallowTap(event: MouseEvent) {
    if (event.timeStamp - swipedAt.current >= AFTER_SWIPE_MS) return
    event.preventDefault()
    event.stopPropagation()
  }

  return (
    <div
      className={classes('carr', cls)}
      onTouchStart={start}
      onTouchMove={move}
      onTouchEnd={end}
      onTouchCancel={forget}
      onClickCapture={swallowTap}
    >
      <div
        className={classes('carrt', offset !== undefined && 'drag')}
        style={{ translate: `calc(${-100 * i}% + ${offset ?? 0}px)` }}
      >
        {slides.map(({ key, node }, index) => (
          <div
            key={key}
            className={classes('carrs', index === i && 'on')}
            aria-hidden={index !== i}
            inert={index !== i}
          >
            {node}
          </div>
        ))}
      </div>
    </div>
  )
}

/** React also passes on touches in the dialogs that a slide has opened, which lie elsewhere in the page. */
function isFromInside({ currentTarget, target }: TouchEvent): boolean {
  return currentTarget.contains(target as Node)
}
