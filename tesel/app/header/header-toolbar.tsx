import { svg } from '../../../common/markup.ts'
import { outlineIcon } from '../../../common/outline-icon.ts'
import { removeGrid } from '../../editor/canvas/board-view.ts'
import { COMMANDS, runMenuAction } from '../../editor/commands/commands.ts'
import { UI_ICONS } from '../../editor/controls/icons.ts'
import { useSession } from '../../editor/controls/use-session.ts'
import { setFullscreen } from '../../editor/dialogs/fullscreen.ts'
import { closeMenu, toggleMenu } from '../../editor/dialogs/modal-store.ts'
import { toggleSketchMode } from '../../editor/sketch/sketch-mode.ts'
import { pencilIcon } from '../../editor/tools/sketch-panel.tsx'
import { ASSETS } from '../../model/assets.ts'
import { boardContext } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import { IconButton } from '../controls/icon-button.tsx'
import { exportWhatIsOpen } from '../export/open-export.tsx'
import { OTHER_BOARDS, saveOpenBoard } from '../planner-or-library.ts'
import { openSettings } from '../settings/open-settings.tsx'
import { LabelButton } from './label-button.tsx'
import { TitleInput } from './title-input.tsx'
import '../../editor/controls/controls.css'
import './header.css'

/** The bar above the board, with its title and the buttons that concern the whole board. */
export function HeaderToolbar() {
  const board = useSession(() => boardContext.board?.id)
  const title = useSession(() => boardContext.board?.title ?? '')
  const hasGrid = useSession(() => !!boardContext.board?.grid)
  const sketching = useSession(({ lapiz }) => lapiz.on)
  const dirty = useSession(state => state.dirty)
  const { embed } = session
  return (
    <header className="header">
      <IconButton id="bBoards" {...OTHER_BOARDS} />
      <IconButton id="bSettings" title="Ajustes" icon={UI_ICONS.gear} onClick={openSettings} />
      <img className="logo" src={ASSETS.logoCabecera} alt="VELMAR" />
      <TitleInput key={board} value={title} />
      <span className="spacer" />
      <CommandButton id="bUndo" command="undo" keys="Ctrl+Z" />
      <CommandButton id="bRedo" command="redo" keys="Ctrl+Y" />
      <CommandButton id="bClear" command="clear" />
      <hr />
      <IconButton
        id="bView"
        title="Vista del campo"
        icon={UI_ICONS.field}
        onClick={() => toggleMenu('views')}
      />
      <IconButton
        id="bGrid"
        title="Cuadrícula de puntos (doble toque para quitarla)"
        label="Cuadrícula de puntos"
        icon={DOTS}
        on={hasGrid}
        onClick={pressGrid}
      />
      <IconButton
        id="bSk"
        title="Dibujo a mano alzada (croquis)"
        label="Dibujo a mano alzada"
        icon={pencilIcon}
        on={sketching}
        onClick={toggleSketchMode}
      />
      <IconButton
        id="bFs"
        title="Pantalla completa"
        icon={UI_ICONS.fs}
        onClick={() => setFullscreen(!session.fs)}
      />
      <hr />
      <LabelButton
        id="bSave"
        title={embed ? 'Guardar en VELMAR Norba' : 'Guardar en Mis pizarras'}
        icon={UI_ICONS.save}
        dot={dirty}
        onClick={saveOpenBoard}
      >
        Guardar
      </LabelButton>
      <LabelButton
        id="bExport"
        title="Exportar imagen"
        icon={UI_ICONS.share}
        variant="primary"
        onClick={exportWhatIsOpen}
      >
        Exportar
      </LabelButton>
    </header>
  )
}

const DOTS = outlineIcon(
  svg`${[5.5, 12, 18.5].flatMap(y => [5.5, 12, 18.5].map(x => svg`<circle cx="${x}" cy="${y}" r="1.7" fill="currentColor" stroke="none"/>`))}`,
  1.9,
)

function CommandButton({
  id,
  command,
  keys,
}: {
  id: string
  command: 'undo' | 'redo' | 'clear'
  keys?: string
}) {
  const { label, icon, applies } = COMMANDS[command]
  return (
    <IconButton
      id={id}
      title={keys ? `${label} (${keys})` : label}
      label={keys && label}
      icon={UI_ICONS[icon]}
      disabled={!useSession(applies)}
      onClick={() => runMenuAction(command)}
    />
  )
}

const DOUBLE_TAP_MS = 380
let lastGridTap = 0

/** A tap opens the menu of grids, a double tap removes the grid. */
function pressGrid(): void {
  const now = performance.now()
  if (lastGridTap && now - lastGridTap < DOUBLE_TAP_MS) {
    lastGridTap = 0
    closeMenu()
    removeGrid()
    return
  }
  lastGridTap = now
  toggleMenu('grids')
}
