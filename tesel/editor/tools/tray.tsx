import { useEffect, useRef, useState } from 'react'
import { session } from '../../model/session.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { useSession } from '../controls/use-session.ts'
import { startPaletteDrag } from './palette-drag.ts'
import { SketchPanel } from './sketch-panel.tsx'
import { ToolButton } from './tool-button.tsx'
import { type PaletteTab, searchTools, TOOL_CATALOGUE } from './tool-catalog.ts'
import { FoldingGroup } from './tool-groups.tsx'
import './tool-panel.css'
import './dock.css'

/** What the dock opens beside itself: a tab's tools, the search over them, or the sketch panel. */
export function FullscreenTray() {
  const open = useSession(({ fs, trayCat, lapiz }) => (fs && isOpenable(trayCat, lapiz.on) ? trayCat : ''))
  if (!open) return <div id="tray" hidden />
  return (
    // The key makes React build each category anew, so that it begins scrolled to its top.
    <div
      key={open}
      id="tray"
      className="tray"
      data-cat={open}
      onPointerDown={event => startPaletteDrag(event.nativeEvent, true)}
    >
      {open === 'sk' ? (
        <SketchPanel />
      ) : open === 'search' ? (
        <TraySearch />
      ) : (
        <TrayCategories tab={open as PaletteTab} />
      )}
    </div>
  )
}

function isOpenable(category: string, sketching: boolean): boolean {
  if (sketching) return category === 'sk'
  return category === 'search' || Object.hasOwn(TOOL_CATALOGUE, category)
}

function TrayCategories({ tab }: { tab: PaletteTab }) {
  return TOOL_CATALOGUE[tab].map(group => <FoldingGroup key={group.g} tab={tab} group={group} />)
}

function TraySearch() {
  const [query, setQuery] = useState('')
  const field = useRef<HTMLInputElement>(null)
  const found = query.trim() ? searchTools(query) : null

  useEffect(() => {
    // Waits until the tray is shown, since the on-screen keyboard would push it about.
    const waiting = setTimeout(() => field.current?.focus(), 30)
    return () => clearTimeout(waiting)
  }, [])

  return (
    <>
      <input
        ref={field}
        id="fsQ"
        className="field"
        placeholder="Buscar…"
        aria-label="Buscar herramienta"
        autoComplete="off"
        enterKeyHint="done"
        value={query}
        onChange={event => setQuery(event.target.value)}
        onKeyDown={event => {
          event.stopPropagation()
          if (event.key === 'Enter') event.currentTarget.blur()
          if (event.key !== 'Escape') return
          session.trayCat = ''
          bumpRev()
        }}
      />
      <div id="fsRes" className="tools">
        {found?.length === 0 && 'Nada'}
        {found?.map(key => (
          <ToolButton key={key} tool={key} />
        ))}
      </div>
    </>
  )
}
