import { Pointer } from 'lucide'
import { iconDrawing, outlineIcon } from '../../../common/outline-icon.ts'
import { THEMES } from '../../model/catalog.ts'
import { boardContext } from '../../model/context.ts'
import { hasSketch } from '../../model/sketch.ts'
import type { Board } from '../../model/types.ts'
import { uiStore } from '../../model/ui-store.ts'
import { pickTool } from '../canvas/tool-state.ts'
import { showWholeView } from '../canvas/zoom.ts'
import { UI_ICONS } from '../controls/icons.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { useSession } from '../controls/use-session.ts'
import { canPaste, dropClip, pasteClip } from '../items/clipboard.ts'
import { toolHint } from '../tools/tool-catalog.ts'
import '../controls/controls.css'
import './overlays.css'

/** Hints on the stage: that the board is empty, what to do with the active tool, the zoom, and what can be pasted. */

export function EmptyBoardHint() {
  const shown = useSession(({ tool }) => tool === 'select' && isBlank(boardContext.board))
  if (!shown) return null
  return (
    <div id="empty" className="icons">
      <InlineSvg html={HAND} />
      <b style={ON_GRASS}>Pizarra en blanco</b>
      <p>
        <span style={ON_GRASS}>Elige una ficha, material o línea y toca el campo</span>
      </p>
    </div>
  )
}

/** Hides the pitch's lines behind the letters: the penalty spot would look like an accent on one. */
const ON_GRASS = { background: THEMES.dark.grassA }

function isBlank(board: Board | null): boolean {
  return board?.items.length === 0 && !hasSketch(board.sk)
}

const HAND = outlineIcon(iconDrawing(Pointer), 1.8)

export function ZoomResetButton() {
  const percent = useSession(({ zoom }) => (zoom.k < 1.02 ? 0 : Math.round(100 * zoom.k)))
  if (!percent) return null
  return (
    <button
      type="button"
      id="zoomReset"
      className="panel zoomreset"
      title="Volver al tamaño normal"
      onClick={showWholeView}
    >
      <InlineSvg html={UI_ICONS.fsx} />
      {percent} %
    </button>
  )
}

export function ToolChip() {
  const hint = useSession(({ tool, conePick }) => tool !== 'select' && toolHint(tool, conePick.length))
  if (!hint) return null
  return (
    <div id="toolchip" className="panel toolchip">
      <span id="toolchipTxt">{hint}</span>
      <button type="button" id="toolchipX" className="btn primary" onClick={() => pickTool(null)}>
        Terminar
      </button>
    </div>
  )
}

export function PasteBar() {
  const count = useSession(({ clip }) => canPaste() && clip?.n)
  if (!count) return null
  return (
    <div id="paste" className="panel paste">
      <button type="button" id="pasteGo" className="btn primary" onClick={pasteClip}>
        <InlineSvg html={UI_ICONS.paste} />
        <span id="pasteTxt">Pegar {count === 1 ? '1 elemento' : `${count} elementos`}</span>
      </button>
      <button type="button" id="pasteX" title="Descartar lo copiado" onClick={dropClip}>
        <InlineSvg html={UI_ICONS.x} />
      </button>
    </div>
  )
}

/** A passing message over everything; the root of the app mounts it. */
export function BoardToast() {
  const text = uiStore(({ toastMsg }) => toastMsg)
  const shown = uiStore(({ toastOn }) => toastOn)
  return (
    <div id="toast" className={shown ? 'show' : ''} role="status" aria-live="polite">
      {text}
    </div>
  )
}
