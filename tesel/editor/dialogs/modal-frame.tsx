import { type KeyboardEvent, type MouseEvent, type ReactNode, useEffect, useRef } from 'react'
import { keepTabInside } from '../../../common/tab-order.ts'
import { Backdrop } from '../controls/backdrop.tsx'
import { closeModal, type ModalEntry } from './modal-store.ts'
import '../controls/controls.css'
import './dialogs.css'

/**
 * The backdrop and the box of every dialog. A tap beside the box or Escape dismisses it. The focus begins in its text field,
 * or else on its last button; when the dialog closes, the focus returns to where it was before. The element with the id
 * `titleId` is the dialog's title for screen readers.
 */
export function ModalFrame({
  entry,
  className,
  onEnter,
  children,
}: {
  entry: ModalEntry
  className: string
  /** Called when Enter is pressed, except on a button: there it presses the button. */
  onEnter?: () => void
  children: ReactNode
}) {
  const box = useRef<HTMLDivElement>(null)
  const dismiss = () => closeModal(entry.id, entry.kind === 'news' ? undefined : null)

  useEffect(() => {
    const before = document.activeElement
    // Scrolling to the button would hide the beginning of a long text.
    box.current!.querySelector<HTMLElement>('input, button:last-of-type')?.focus({ preventScroll: true })
    // `select` alone would not focus the field in every browser.
    box.current!.querySelector('input')?.select()
    return () => {
      if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true })
    }
  }, [])

  function onKeyDown(event: KeyboardEvent) {
    if (event.key === 'Escape') {
      event.stopPropagation()
      dismiss()
    }
    keepTabInside(event)
    if (event.key === 'Enter' && onEnter) {
      event.stopPropagation()
      if (event.target instanceof HTMLButtonElement) return
      event.preventDefault()
      onEnter()
    }
  }

  return (
    <Backdrop className="modal-wrap" close={dismiss} onClickCapture={ignoreSecondTap} onKeyDown={onKeyDown}>
      <div
        ref={box}
        className={`modal ${className}`}
        role="dialog"
        aria-modal="true"
        aria-labelledby={titleId(entry)}
      >
        {children}
      </div>
    </Backdrop>
  )
}

export function titleId({ id }: ModalEntry): string {
  return `dialog-title-${id}`
}

/** Hurried thumbs tap twice: the second tap was meant for what opened the dialog. */
function ignoreSecondTap(event: MouseEvent): void {
  if (event.detail > 1) event.stopPropagation()
}
