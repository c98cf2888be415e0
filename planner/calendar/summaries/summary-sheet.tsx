import { type ReactNode, useEffect, useRef, useState } from 'react'
import './summary-sheet.css'
import { classes } from '../../shell/base/classes.ts'
import { glide, isPhone } from '../../shell/base/screen.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { startGridSnapping } from '../gestures/grid-snapping.ts'
import { type Sheet, summarySheetGestures } from '../gestures/sheet-pulls.ts'

/** The height of the navigation and the floating buttons at a phone's lower edge. */
const PHONE_BARS = 132

/** The summary below a calendar that fills the window. Until it is pulled up, only its handle shows. */
export function SummarySheet({ children }: { children: ReactNode }) {
  const element = useRef<HTMLElement>(null)
  // Undefined until it is first opened: nothing is counted for a sheet that nobody looks at.
  const [isOpen, setIsOpen] = useState<boolean>()
  const top = () => element.current?.getBoundingClientRect().top ?? 0
  const scrollSheetTo = (y: number) => window.scrollTo({ top: window.scrollY + top() - y, behavior: glide() })
  const sheet = useLatest<Sheet>({
    isOpen: !!isOpen,
    top,
    open() {
      setIsOpen(true)
      // The page gets long enough to scroll there only once the open sheet is rendered.
      setTimeout(() => element.current && scrollSheetTo(8), 80)
    },
    close() {
      setIsOpen(false)
      // Leaves the handle in sight.
      scrollSheetTo(window.innerHeight - 48 - (isPhone() ? PHONE_BARS : 0))
    },
    fold: () => setIsOpen(false),
  })
  useEffect(() => summarySheetGestures(sheet), [sheet])
  useEffect(startGridSnapping, [])

  return (
    <section ref={element} className={classes('summary-sheet', isOpen && 'on')}>
      <button
        type="button"
        className="summary-sheet-handle"
        aria-label="Mostrar u ocultar el resumen"
        aria-expanded={!!isOpen}
        onClick={isOpen ? sheet.current.close : sheet.current.open}
      />
      <div className="summary-sheet-fold">
        <div>{isOpen !== undefined && children}</div>
      </div>
    </section>
  )
}
