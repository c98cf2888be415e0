import { Minimize } from 'lucide'
import { type CSSProperties, type MouseEvent, useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import './full-screen-block-view.css'
import { keepTabInside } from '../../../common/tab-order.ts'
import { classes } from '../../shell/base/classes.ts'
import { useFocusScope } from '../../shell/base/focus-scope.ts'
import { useBackStep } from '../../shell/base/use-back-step.ts'
import { SvgIcon } from '../../shell/pictures/icons.tsx'
import { useBoardFrame } from '../frames/use-board-frame.tsx'
import type { BlockProps } from '../widgets/block-props.ts'
import { IconButton } from '../widgets/icon-button.tsx'
import { BlockBottomSheet } from './block-bottom-sheet.tsx'
import { useKeyboardMode, useTypingGoesOn } from './keyboard-mode.ts'
import { fullScreenImages, sheetSections } from './pages.ts'
import { PictureStage } from './picture-stage.tsx'
import { enterFullscreen, useFullScreen } from './use-full-screen.ts'

const NOTE_MS = 4000

interface FullScreenBlockViewProps extends BlockProps {
  onMats: () => void
  onClose: () => void
}

/** An exercise as it is shown on the pitch: its pictures large, its texts in a sheet below. */
export function FullScreenBlockView({ onMats, onClose, ...given }: FullScreenBlockViewProps) {
  const view = useRef<HTMLDivElement>(null)
  const [note, onNote] = useNote(given.onNote)
  const props = { ...given, onNote }
  const { b } = props

  const [at, setAt] = useState({ page: 0, section: 0 })
  const pages = fullScreenImages(b)
  const pageIndex = Math.min(at.page, pages.length - 1)
  const page = pages[pageIndex]!
  const sections = sheetSections(b, pageIndex)
  const keepTyping = useTypingGoesOn(view, at)
  const go = (to: Partial<typeof at>) => {
    keepTyping()
    setAt({ ...at, ...to })
  }

  // The view closes when the coach ends full screen. It stays open if the board app (`frame`) has ended it, or on a page
  // without a picture, where the device's photo picker may have done so.
  const markInterruption = useFullScreen(() => page.img && !frame && onClose())
  const { draw, frame } = useBoardFrame(props, markInterruption)
  const isKeyboardOpen = useKeyboardMode(view)
  const [ratio, setRatio] = useState<number>()

  useBackStep(true, onClose)
  useFocusScope(view)

  function exit(event: MouseEvent) {
    event.stopPropagation()
    onClose()
  }

  return createPortal(
    <>
      <div
        ref={view}
        className={classes('fsw', isKeyboardOpen && 'tec')}
        style={{ '--fsar': ratio } as CSSProperties}
        role="dialog"
        aria-modal="true"
        aria-label="Ejercicio a pantalla completa"
        tabIndex={-1}
        onKeyDown={keepTabInside}
        onClick={() => page.img && !isKeyboardOpen && enterFullscreen()}
      >
        <header className="full-screen-header">
          <h2>
            <span>{b.name.trim() || 'Ejercicio'}</span>
            {page.name && <small>{page.name}</small>}
          </h2>
          <IconButton label="Salir de la pantalla completa" onClick={exit}>
            <SvgIcon d={Minimize} size={22} />
          </IconButton>
        </header>
        <PictureStage
          {...props}
          pages={pages}
          i={pageIndex}
          onGo={page => go({ page })}
          onDraw={draw}
          onRatio={setRatio}
        />
        <BlockBottomSheet
          {...props}
          sections={sections}
          i={Math.min(at.section, sections.length - 1)}
          onGo={section => go({ section })}
          onMats={onMats}
        />
        <p className="full-screen-note" role="status">
          {note}
        </p>
      </div>
      {frame}
    </>,
    document.body,
  )
}

/** The view covers the editor's status line, so it shows the line's messages itself for a moment. */
function useNote(onNote: (message: string) => void) {
  const [note, setNote] = useState('')
  useEffect(() => {
    const timer = note ? setTimeout(setNote, NOTE_MS, '') : undefined
    return () => clearTimeout(timer)
  }, [note])
  const tell = (message: string) => {
    setNote(message)
    onNote(message)
  }
  return [note, tell] as const
}
