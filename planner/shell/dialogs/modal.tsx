import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { keepTabInside } from '../../../common/tab-order.ts'
import './modal.css'
import { classes } from '../base/classes.ts'
import { useFocusScope } from '../base/focus-scope.ts'
import { useBackStep } from '../base/use-back-step.ts'
import { useLatest } from '../base/use-latest.ts'
import { Button } from '../controls/button.tsx'
import { markMoreBelow, stickFooter } from './dialog-footer.ts'
import { swipeDownToClose } from './dialog-swipe.ts'

export interface ModalProps {
  /** Called after "back", Escape, a press on the backdrop or a swipe down: the owner must stop rendering the dialog. */
  onClose: () => void
  /** Only the dialog's own buttons close it; "back" closes neither it nor what lies below. */
  fixed?: boolean
  cls?: string
  /** The accessible name of a dialog without a heading. */
  label?: string
  /** Asks before changes are lost. With `true`, the dialog's fields are compared; a function tells if there are changes. */
  avisa?: true | (() => boolean)
  /** Buttons, and rows of them (`nmbtns`, `lvb`), at the end stay in view while the rest scrolls. */
  children: ReactNode
}

export function Modal({ onClose, fixed = false, cls, label, avisa, children }: ModalProps) {
  const backdrop = useRef<HTMLDivElement>(null)
  const box = useRef<HTMLDivElement>(null)
  const pressedBackdrop = useRef(false)
  const fieldsChanged = useFieldChanges(box)
  const [asking, setAsking] = useState(false)
  const [timesStayed, setTimesStayed] = useState(0)

  const hasChanges = () => (typeof avisa === 'function' ? avisa() : !!avisa && fieldsChanged())
  const requestClose = () => {
    if (!fixed && !hasChanges()) return onClose()
    setAsking(!fixed)
    setTimesStayed(times => times + 1)
  }

  // "Back" uses up the dialog's step, even if the dialog stays open to ask about changes. So `timesStayed` registers a
  // new one. As that comes after the step of the question's own dialog, another "back" leaves the question open.
  useBackStep(true, requestClose, timesStayed)
  useFocusScope(box)

  useLayoutEffect(() => {
    const title = box.current!.querySelector('h1, h2, h3, h4')
    box.current!.ariaLabel = label ?? title?.textContent ?? null
    // For screen readers, a dialog's title is always one level below the page's title.
    if (title) title.ariaLevel = '2'
    stickFooter(box.current!)
  })
  useEffect(() => {
    const restick = () => box.current && stickFooter(box.current)
    window.addEventListener('resize', restick)
    return () => window.removeEventListener('resize', restick)
  }, [])

  const swipe = useLatest({ hasChanges, requestClose })
  useEffect(() => {
    if (!fixed) return swipeDownToClose(box.current!, backdrop.current!, swipe)
  }, [fixed, swipe])

  return (
    <>
      {createPortal(
        // biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard closes it with Escape
        // biome-ignore lint/a11y/noStaticElementInteractions: the same, the backdrop is only a large place to tap
        <div
          ref={backdrop}
          className="ovl in"
          data-a="dlgbg"
          onPointerDown={event => {
            event.stopPropagation()
            pressedBackdrop.current = event.target === event.currentTarget
          }}
          onClick={event => {
            event.stopPropagation()
            if (!fixed && pressedBackdrop.current && event.target === event.currentTarget) requestClose()
          }}
        >
          <div
            ref={box}
            className={classes('dlg', fixed && 'dialog-fixed', cls)}
            role="dialog"
            aria-modal="true"
            tabIndex={-1}
            onKeyDown={keepTabInside}
            onScroll={event => markMoreBelow(event.currentTarget)}
          >
            {children}
          </div>
        </div>,
        document.body,
      )}
      {asking && (
        <Modal onClose={() => setAsking(false)}>
          <h3>¿Descartar los cambios?</h3>
          <p className="svm">Has cambiado cosas en esta ventana. Si la cierras, se pierden.</p>
          <div className="nmbtns">
            <Button tipo="acento" data-a="vent-seguir" onClick={() => setAsking(false)}>
              Seguir editando
            </Button>
          </div>
          <div className="nmbtns">
            <Button
              data-a="vent-descartar"
              onClick={() => {
                setAsking(false)
                onClose()
              }}
            >
              Descartar
            </Button>
          </div>
        </Modal>
      )}
    </>
  )
}

/** Tells whether a field of the box holds something else than when it was first seen. */
function useFieldChanges(box: { readonly current: HTMLElement | null }): () => boolean {
  const [seen] = useState(() => new Map<Field, string>())
  useLayoutEffect(() => {
    for (const field of box.current!.querySelectorAll<Field>('input:not([type=file]), textarea, select'))
      if (!seen.has(field)) seen.set(field, contentOf(field))
  })
  return () => [...seen].some(([field, first]) => field.isConnected && contentOf(field) !== first)
}

type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement

function contentOf(field: Field): string {
  const ticked = field.type === 'checkbox' || field.type === 'radio'
  return ticked ? String((field as HTMLInputElement).checked) : field.value
}
