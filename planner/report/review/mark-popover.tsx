import { type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react'
import './mark-popover.css'
import { clamp } from '../../../common/clamp.ts'
import { classes } from '../../shell/base/classes.ts'
import { isOutside } from '../../shell/base/outside-press.ts'
import { pageZoom } from '../../shell/base/screen.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import type { Decision } from '../diff/marked-text.ts'

interface MarkPopoverProps {
  v: Decision | undefined
  /** The former text or the rejected proposal. It shows once there is a decision. */
  nota: ReactNode
  elegir: (decision: Decision) => void
  /** Where the marked change lies in the box around it and this popover: its middle, its top edge and its height. */
  estilo?: { left: number; top: number; height: number }
}

const CHOICES = [
  { decision: 'si', label: 'Aceptar', icon: 'ck' },
  { decision: 'no', label: 'Rechazar', icon: 'x' },
] as const

/** Accepts or rejects one change. */
export function MarkPopover({ v, nota, elegir, estilo }: MarkPopoverProps) {
  const box = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => keepInSight(box.current!))
  return (
    <div className="mark-anchor" style={estilo}>
      {/* biome-ignore lint/a11y/useSemanticElements: two buttons, not a part of a form */}
      <div
        ref={box}
        className="mark-popover"
        role="group"
        aria-label="Aceptar o rechazar el cambio"
        // Without this, a press would take the caret from the text and close a phone's keyboard.
        onMouseDown={event => event.preventDefault()}
      >
        {CHOICES.map(({ decision, label, icon }) => (
          <button
            key={decision}
            type="button"
            className={classes('mark-choice', `mark-choice-${decision}`, v && v !== decision && 'dimmed')}
            aria-label={label}
            aria-pressed={v === decision}
            onClick={event => {
              event.stopPropagation()
              elegir(decision)
            }}
          >
            <Icon k={icon} z={22} />
          </button>
        ))}
        {v && <p>{nota}</p>}
      </div>
    </div>
  )
}

let newest: { readonly current: () => void } | undefined

/**
 * Calls `close` when another popover opens, or when anything else gets a press or the focus. "Back" doesn't close these
 * popovers, because the mouse opens them just by passing.
 */
export function useCloseElsewhere(owner: RefObject<HTMLElement | null>, isOpen: boolean, close: () => void) {
  const latest = useLatest(close)
  useLayoutEffect(() => {
    if (!isOpen) return
    if (newest !== latest) newest?.current()
    newest = latest
    const listening = new AbortController()
    const notice = (event: Event) => owner.current && isOutside(event, owner.current) && latest.current()
    for (const type of ['pointerdown', 'focusin'])
      document.addEventListener(type, notice, { capture: true, signal: listening.signal })
    return () => listening.abort()
  }, [owner, isOpen, latest])
}

const MARGIN = 8
/** A sheet's grab bar covers what scrolls under it. */
const TOP_MARGIN = 28

/** The popover stands centred above its anchor, unless the dialog would cut it off there. */
function keepInSight(popover: HTMLElement): void {
  const room = popover.closest('[role=dialog]')!.getBoundingClientRect()
  const anchor = popover.parentElement!.getBoundingClientRect()
  const { width, height } = popover.getBoundingClientRect()
  const left = anchor.left - width / 2
  const shift = clamp(left, room.left + MARGIN, room.right - MARGIN - width) - left
  popover.style.left = `${shift / pageZoom()}px`
  popover.toggleAttribute('data-below', anchor.top - height < room.top + TOP_MARGIN)
}
