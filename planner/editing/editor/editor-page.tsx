import { type ReactNode, useEffect, useRef } from 'react'
import './editor-page.css'
import { glide } from '../../shell/base/screen.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { endTyping } from './end-typing.ts'
import { useKeptReadingPosition } from './use-kept-reading-position.ts'

/** The page of an editor: its bar, which stays at the top, and below it the content. */
export function EditorPage({ bar, children }: { bar: ReactNode; children: ReactNode }) {
  useKeptReadingPosition()
  return (
    <div className="editor">
      <header className="keb" onPointerDown={endTyping}>
        {bar}
      </header>
      <main className="editor-sheet">{children}</main>
    </div>
  )
}

/** The editor's one line for errors and notices. It scrolls into view, as the coach may be working far below it. */
export function EditorNote({ text }: { text: string }) {
  const line = useRef<HTMLParagraphElement>(null)
  useEffect(() => {
    if (text) line.current?.scrollIntoView({ block: 'nearest', behavior: glide() })
  }, [text])

  return (
    <p ref={line} className="editor-note" role="status">
      {text && <Icon k="al" z={20} />}
      {text}
    </p>
  )
}
