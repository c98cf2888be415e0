import { useEffect, useRef } from 'react'
import { renderBoard } from '../model/render-board.ts'
import { useSession } from './controls/use-session.ts'
import { CornerPanels } from './overlays/corner-panels.tsx'
import { EmptyBoardHint, PasteBar, ToolChip, ZoomResetButton } from './overlays/stage-hints.tsx'
import { initEditor } from './pointer/init-editor.ts'
import { PropertiesPopover } from './popover/popover.tsx'
import { Dock, ShowToolsTab } from './tools/dock.tsx'
import { FullscreenTray } from './tools/tray.tsx'
import { ViewGridMenus } from './view-grid-menus.tsx'
import './stage.css'

/** The field with everything on it, and what floats over it. */
export function Stage() {
  const stage = useRef<HTMLDivElement>(null)
  const isPlacing = useSession(({ tool }) => tool !== 'select')

  useEffect(() => {
    const release = initEditor(stage.current!)
    renderBoard()
    return release
  }, [])

  return (
    <main ref={stage} id="stage" className={isPlacing ? 'placing' : undefined}>
      {/* The layers are painted without React, to keep up with a finger. */}
      {/* biome-ignore lint/a11y/noSvgWithoutTitle: the texts on the board describe it */}
      <svg id="svg" xmlns="http://www.w3.org/2000/svg" preserveAspectRatio="xMidYMid meet">
        <g id="gField" />
        <g id="gPaper" />
        <g id="gGrid" />
        <g id="gItems" />
        <g id="gSk">
          <g id="gSkDone" />
          <g id="gSkLive" />
        </g>
        <g id="gLock" />
        <g id="gAnch" />
        <g id="gTemp" />
        <g id="gSel" />
      </svg>
      <EmptyBoardHint />
      <CornerPanels />
      <ZoomResetButton />
      <ToolChip />
      <PropertiesPopover />
      <PasteBar />
      <FullscreenTray />
      <ShowToolsTab />
      <Dock />
      <ViewGridMenus />
    </main>
  )
}
