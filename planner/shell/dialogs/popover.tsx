import { type ComponentProps, type PointerEvent, useRef } from 'react'
import { createPortal } from 'react-dom'
import { isPageZoomed } from '../../../common/page-zoom.ts'
import { keepTabInside } from '../../../common/tab-order.ts'
import './popover.css'
import { moveByArrows } from '../base/arrow-keys.ts'
import { useFocusScope } from '../base/focus-scope.ts'
import { isCoarse, isPhone } from '../base/screen.ts'
import { useBackStep } from '../base/use-back-step.ts'

interface PopoverProps extends Omit<ComponentProps<'div'>, 'className'> {
  /** Called after "back", Escape or a press on the backdrop: the owner must stop rendering the panel. */
  onClose: () => void
  /** Class of the backdrop. */
  fondo?: string
  /** Class of the panel. */
  clase: string
  /** Drawn at the end of the page, where no card clips it. */
  aparte?: boolean
  /** When this value changes, the popover becomes the layer that "back" closes next. */
  capa?: unknown
}

/** A panel over a backdrop: beside its button on wide screens, a sheet at the bottom edge on phones. */
export function Popover({ onClose, fondo = 'cfgbg', clase, aparte = false, capa, ...rest }: PopoverProps) {
  const panel = useRef<HTMLDivElement>(null)
  const press = useRef<{ x: number; y: number; dragged: boolean }>(undefined)
  useBackStep(true, onClose, capa)
  useFocusScope(panel)

  function move({ clientX, clientY }: PointerEvent) {
    const from = press.current
    if (!from || from.dragged) return
    from.dragged = Math.hypot(clientX - from.x, clientY - from.y) > 8
    // On a tablet, a drag on the backdrop is meant to scroll the page below: the panel closes.
    // On a zoomed page it may be meant to find the rest of the panel.
    if (from.dragged && !isPhone() && isCoarse() && !isPageZoomed()) {
      press.current = undefined
      onClose()
    }
  }

  const layer = (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a large place to tap; the keyboard has Escape */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the same */}
      <div
        className={fondo}
        onPointerDown={event => {
          press.current = { x: event.clientX, y: event.clientY, dragged: false }
        }}
        onPointerMove={move}
        onClick={event => {
          event.stopPropagation()
          if (!press.current?.dragged) onClose()
          press.current = undefined
        }}
      />
      <div
        role="dialog"
        tabIndex={-1}
        onKeyDown={event => {
          if (rest.role === 'menu') moveByArrows(event, 'button')
          keepTabInside(event)
        }}
        {...rest}
        ref={panel}
        className={clase}
      />
    </>
  )
  if (!aparte) return layer
  return createPortal(
    <div className="kc fcr">
      <div className="kq">{layer}</div>
    </div>,
    document.body,
  )
}
