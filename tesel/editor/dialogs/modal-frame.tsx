import { type KeyboardEvent, type ReactNode, useEffect, useRef } from 'react'
import { closeModal, type ModalEntry } from './modal-store.ts'
import '../controls.css'
import './dialogs.css'

/**
 * The backdrop and the box of every dialog. A tap beside the box or Escape dismisses it. Its text field,
 * or else its last button, has the focus at first; when it closes, whatever had it before.
 */
export function ModalFrame({
  entry,
  className,
  label,
  onEnter,
  children,
}: {
  entry: ModalEntry
  className: string
  label?: string
  /** Enter pressed anywhere but on a button, which it presses. */
  onEnter?: () => void
  children: ReactNode
}) {
  const box = useRef<HTMLDivElement>(null)
  const dismiss = () => closeModal(entry.id, entry.kind === 'news' ? undefined : null)

  useEffect(() => {
    const before = document.activeElement
    const field = box.current!.querySelector('input')
    if (field) field.select()
    else box.current!.querySelector<HTMLElement>('button:last-of-type')?.focus()
    return () => {
      if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true })
    }
  }, [])

  function onKeyDown(event: KeyboardEvent) {
    if (event.key === 'Escape') {
      event.stopPropagation()
      dismiss()
    }
    if (event.key === 'Tab') keepFocusInside(event, box.current!)
    if (event.key === 'Enter' && onEnter && !event.nativeEvent.isComposing) {
      event.stopPropagation()
      if (event.target instanceof HTMLButtonElement) return
      event.preventDefault()
      onEnter()
    }
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the backdrop is only another way to dismiss the dialog
    <div
      className="modal-wrap"
      onClick={event => event.target === event.currentTarget && dismiss()}
      onKeyDown={onKeyDown}
    >
      <div ref={box} className={`modal ${className}`} role="dialog" aria-modal="true" aria-label={label}>
        {children}
      </div>
    </div>
  )
}

function keepFocusInside(event: KeyboardEvent, box: HTMLElement): void {
  const stops = box.querySelectorAll<HTMLElement>('button:not(:disabled), input')
  const [leaving, entering] = event.shiftKey
    ? [stops[0], stops[stops.length - 1]]
    : [stops[stops.length - 1], stops[0]]
  if (document.activeElement !== leaving) return
  event.preventDefault()
  entering?.focus()
}
