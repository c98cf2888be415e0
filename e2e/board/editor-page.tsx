import { createRoot } from 'react-dom/client'
import '../../public/tesel/base.css'
import './editor-page.css'
import { ignoreHeldEnter } from '../../common/held-enter.ts'
import { svg } from '../../common/markup.ts'
import { pickTool } from '../../tesel/editor/canvas/tool-state.ts'
import { useBodyClasses } from '../../tesel/editor/commands/body-classes.ts'
import { COMMANDS, runShortcut } from '../../tesel/editor/commands/commands.ts'
import { openBoard } from '../../tesel/editor/commands/open-board.ts'
import { useSession } from '../../tesel/editor/controls/use-session.ts'
import { confirmBox, folderBox } from '../../tesel/editor/dialogs/boxes.ts'
import { setFullscreen } from '../../tesel/editor/dialogs/fullscreen.ts'
import { ModalHost } from '../../tesel/editor/dialogs/modal-host.tsx'
import * as modals from '../../tesel/editor/dialogs/modal-store.ts'
import { BoardToast } from '../../tesel/editor/overlays/stage-hints.tsx'
import { toggleSketchMode } from '../../tesel/editor/sketch/sketch-mode.ts'
import { Stage } from '../../tesel/editor/stage.tsx'
import { SketchSidePanel } from '../../tesel/editor/tools/sketch-panel.tsx'
import { ToolPanel } from '../../tesel/editor/tools/tool-panel.tsx'
import { newBoard } from '../../tesel/model/board.ts'
import { boardContext } from '../../tesel/model/context.ts'
import { renderBoard } from '../../tesel/model/render-board.ts'
import { renderHooks } from '../../tesel/model/render-hooks.ts'
import { session } from '../../tesel/model/session.ts'

/** This page shows the board's editor without the app around it. Tests reach these parts of it as `editor`. */
const editorParts = {
  svg,
  confirmBox,
  folderBox,
  ...modals,
  COMMANDS,
  openBoard,
  setFullscreen,
  toggleSketchMode,
  pickTool,
  newBoard,
  boardContext,
  renderBoard,
  renderHooks,
  session,
}

declare global {
  var editor: typeof editorParts
}
globalThis.editor = editorParts

function EditorPage() {
  useBodyClasses()
  const sketching = useSession(({ lapiz }) => lapiz.on)
  return (
    <>
      <header>
        <button type="button" id="bView" onClick={() => modals.toggleMenu('views')}>
          Vista
        </button>
        <button type="button" id="bGrid" onClick={() => modals.toggleMenu('grids')}>
          Cuadrícula
        </button>
      </header>
      <div className="editor">
        <Stage />
        {sketching ? <SketchSidePanel /> : <ToolPanel />}
      </div>
      <BoardToast />
      <ModalHost />
    </>
  )
}

document.addEventListener('keydown', event => {
  if (!modals.hasOpenModal()) runShortcut(event)
})
openBoard(newBoard())
ignoreHeldEnter()
createRoot(document.getElementById('app')!).render(<EditorPage />)
