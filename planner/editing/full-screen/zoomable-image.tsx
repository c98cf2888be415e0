import { type TouchEvent, useEffect, useRef, useState } from 'react'
import './zoomable-image.css'
import { classes } from '../../shell/base/classes.ts'
import { pageZoom } from '../../shell/base/screen.ts'
import { type Point, type Size, UNZOOMED, ZoomGesture } from './zoom.ts'

interface ZoomableImageProps {
  src: string
  alt: string
  /** Whether the image is on the page that the carousel shows. */
  activa: boolean
  /** Called with the image's height divided by its width, when it has loaded and its page is shown. */
  onRatio: (ratio: number) => void
}

/** An image that is first shown whole. Pinching or a double tap zooms it, and a finger then pans it. */
export function ZoomableImage({ src, alt, activa, onRatio }: ZoomableImageProps) {
  const image = useRef<HTMLImageElement>(null)
  const gesture = useRef(new ZoomGesture())
  const [{ s, x, y }, setZoom] = useState(UNZOOMED)
  const [isHeld, setHeld] = useState(false)

  function tellRatio() {
    const { naturalWidth, naturalHeight } = image.current!
    if (activa && naturalWidth) onRatio(naturalHeight / naturalWidth)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: another picture or page starts afresh
  useEffect(() => {
    gesture.current = new ZoomGesture()
    setZoom(UNZOOMED)
    tellRatio()
  }, [src, activa])

  function down(event: TouchEvent<HTMLElement>) {
    // A finger on a zoomed image pans it, and must not move the carousel around it.
    if (s > 1) event.stopPropagation()
    gesture.current.down(fingersOf(event), event.timeStamp)
    setHeld(true)
  }

  function up(event: TouchEvent<HTMLElement>) {
    setZoom(gesture.current.up(fingersOf(event), event.timeStamp, frameOf(event)))
    setHeld(event.touches.length > 0)
  }

  return (
    <div
      className={classes('zoomable', isHeld && 'held')}
      onTouchStart={down}
      onTouchMove={event => setZoom(gesture.current.move(fingersOf(event), frameOf(event)))}
      onTouchEnd={up}
      onTouchCancel={up}
    >
      <img
        ref={image}
        src={src}
        alt={alt}
        draggable={false}
        style={s === 1 ? undefined : { transform: `translate(${x}px, ${y}px) scale(${s})` }}
        onLoad={tellRatio}
      />
    </div>
  )
}

function fingersOf({ currentTarget, touches }: TouchEvent<HTMLElement>): Point[] {
  const { left, top, width, height } = currentTarget.getBoundingClientRect()
  const zoom = pageZoom()
  return Array.from(touches, ({ clientX, clientY }) => ({
    x: (clientX - left - width / 2) / zoom,
    y: (clientY - top - height / 2) / zoom,
  }))
}

function frameOf({ currentTarget }: TouchEvent<HTMLElement>): Size {
  return { width: currentTarget.clientWidth, height: currentTarget.clientHeight }
}
