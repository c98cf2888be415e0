import { type ReactNode, type Ref, useEffect, useRef } from 'react'
import { Backdrop } from '../../editor/controls/backdrop.tsx'
import { UI_ICONS } from '../../editor/controls/icons.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import { IconButton } from '../controls/icon-button.tsx'
import { swipeToClose } from './swipe-to-close.ts'
import './side-sheet.css'

interface SideSheetProps {
  title: string
  /** What a screen reader calls the sheet, if not by its title. */
  label?: string
  className?: string
  /** A button that leads back within the sheet; `text` names where to. */
  back?: { text: string; run: () => void }
  /** Buttons beside the title. */
  tools?: ReactNode
  /** Stays in sight below the content. */
  bar?: ReactNode
  /** Lies over the content. */
  over?: ReactNode
  /** Lies beside the sheet. */
  aside?: ReactNode
  body?: Ref<HTMLDivElement>
  close: () => void
  children: ReactNode
}

/** A sheet at the left edge, full height: a tap beside it, its button or a push to the left closes it. */
export function SideSheet({ title, label = title, className = '', close, ...parts }: SideSheetProps) {
  const panel = useRef<HTMLDivElement>(null)
  const latestClose = useRef(close)
  latestClose.current = close
  useEffect(() => {
    panel.current!.focus({ preventScroll: true })
    return swipeToClose(panel.current!, () => latestClose.current())
  }, [])

  const { back, tools, bar, over, aside, body, children } = parts
  return (
    <Backdrop className="side-backdrop" close={close}>
      <div
        ref={panel}
        className={`side-sheet ${className}`}
        role="dialog"
        aria-modal="true"
        aria-label={label}
        tabIndex={-1}
      >
        <header>
          {back && (
            <button type="button" className="back" onClick={back.run}>
              <InlineSvg html={UI_ICONS.chevL} />
              {back.text}
            </button>
          )}
          <h2>{title}</h2>
          {tools}
          <IconButton title="Cerrar" icon={UI_ICONS.x} onClick={() => close()} />
        </header>
        <div ref={body} className="side-body">
          {children}
        </div>
        {bar && <footer>{bar}</footer>}
        {over}
      </div>
      {aside}
    </Backdrop>
  )
}
