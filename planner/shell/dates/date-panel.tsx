import { type ComponentProps, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { clamp } from '../../../common/clamp.ts'
import { keepTabInside } from '../../../common/tab-order.ts'
import './date-picker.css'
import { classes } from '../base/classes.ts'
import { useFocusScope } from '../base/focus-scope.ts'
import { pageZoom } from '../base/screen.ts'
import { useBackStep } from '../base/use-back-step.ts'

interface DatePanelProps {
  label: string
  onClose: () => void
  /** Changes whenever the content may have another height. */
  contentKey: string
  children: ReactNode
}

/** Floats by the control that opened it, over everything else. */
export function DatePanel({ label, onClose, contentKey, children }: DatePanelProps) {
  const panel = useRef<HTMLDivElement>(null)
  const scrolledAnchor = useRef(false)
  const [anchor] = useState(lastPressedControl)
  const [compact, setCompact] = useState(false)
  const [place, setPlace] = useState<ComponentProps<'div'>['style']>({ opacity: 0 })
  useBackStep(true, onClose)
  useFocusScope(panel)

  // biome-ignore lint/correctness/useExhaustiveDependencies: new content may need another place
  useLayoutEffect(() => {
    function placePanel() {
      const zoom = pageZoom()
      const size = {
        width: (panel.current?.offsetWidth || 340) * zoom,
        height: (panel.current?.scrollHeight || 380) * zoom,
      }
      const screen = { width: window.innerWidth, height: window.innerHeight }
      const box = anchor?.isConnected ? anchor.getBoundingClientRect() : undefined
      const room = screen.height - (box ? box.bottom + 8 : 16)
      // A panel that is too high is made smaller. If that isn't enough, its control is scrolled to the top of the screen.
      if (size.height > room && !compact) return setCompact(true)
      if (size.height > room && box && !scrolledAnchor.current) {
        scrolledAnchor.current = true
        anchor!.scrollIntoView({ block: 'start' })
        return placePanel()
      }
      const { left, top } = placeUnder(box, size, screen)
      setPlace({ left: left / zoom, top: top / zoom })
    }
    placePanel()
    window.addEventListener('resize', placePanel)
    window.addEventListener('scroll', placePanel, true)
    return () => {
      window.removeEventListener('resize', placePanel)
      window.removeEventListener('scroll', placePanel, true)
    }
  }, [anchor, compact, contentKey])

  return createPortal(
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a large place to tap; the keyboard has Escape */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the same */}
      <div
        className="drx"
        onClick={event => {
          event.stopPropagation()
          onClose()
        }}
      />
      <div className="drpw" style={place}>
        <div
          ref={panel}
          className={classes('drp', compact && 'date-picker-compact')}
          role="dialog"
          aria-label={label}
          tabIndex={-1}
          onKeyDown={keepTabInside}
        >
          {children}
        </div>
      </div>
    </>,
    document.body,
  )
}

let pressed: Element | null = null

/** The control clicked last. It is noted before its own handlers run, so that a panel opened by them finds it. */
function lastPressedControl(): Element | null {
  return pressed
}

if (typeof document !== 'undefined')
  document.addEventListener(
    'click',
    event => {
      pressed = (event.target as Element).closest?.('button, input, select') ?? null
    },
    true,
  )

interface Size {
  width: number
  height: number
}

/** Where a panel goes: under its anchor or, if there is none, to the middle of the screen. It is never cut off. */
function placeUnder(
  anchor: { left: number; bottom: number } | undefined,
  panel: Size,
  screen: Size,
): { left: number; top: number } {
  const free = { width: screen.width - panel.width, height: screen.height - panel.height }
  if (!anchor) return { left: Math.max(8, free.width / 2), top: Math.max(8, free.height / 2) }
  const below = anchor.bottom + 4
  return {
    left: clamp(anchor.left, 8, free.width - 8),
    top: below <= free.height - 4 ? below : Math.max(8, free.height - 8),
  }
}
