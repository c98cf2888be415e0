import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { foldText } from '../../../common/text.ts'
import './list-box.css'
import { isShortcut, moveByArrows } from '../base/arrow-keys.ts'

interface ListBoxProps {
  id?: string
  /** The accessible name. */
  label: string
  /** Tab leaves the list, which then closes. */
  onLeave: () => void
  /** Buttons with the role `option`; the chosen one has the class `on`. Other buttons may fold groups of options. */
  children: ReactNode
}

/** The list that a button opens below itself; both stand in a container of class `tmw`. */
export function ListBox({ id, label, onLeave, children }: ListBoxProps) {
  const list = useRef<HTMLDivElement>(null)
  const [trigger] = useState(() => document.activeElement as HTMLElement | null)
  useEffect(() => {
    const opened = list.current!
    opened.scrollIntoView({ block: 'nearest' })
    ;(opened.querySelector<HTMLElement>('.on') ?? opened).focus()
    return () => {
      if (document.activeElement === document.body) trigger?.focus({ preventScroll: true })
    }
  }, [trigger])

  return (
    <div
      ref={list}
      id={id}
      className="tml"
      role="listbox"
      aria-label={label}
      tabIndex={-1}
      onKeyDown={event => {
        if (event.key === 'Tab') onLeave()
        else if (!moveByArrows(event, 'button')) moveByLetter(event)
      }}
    >
      {children}
    </div>
  )
}

/** When a letter is typed, the focus moves to the next option that begins with it. */
function moveByLetter(event: KeyboardEvent<HTMLElement>) {
  if (event.key.length > 1 || event.key === ' ' || isShortcut(event)) return
  const options = [...event.currentTarget.querySelectorAll<HTMLElement>('[role=option]')]
  const after = options.indexOf(document.activeElement as HTMLElement) + 1
  const begins = (option: HTMLElement) => foldText(option.textContent ?? '').startsWith(foldText(event.key))
  ;[...options.slice(after), ...options.slice(0, after)].find(begins)?.focus()
}
