import type { MouseEvent } from 'react'
import type { Markup } from '../../../common/markup.ts'
import { session } from '../../model/session.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { setTrayCollapsed } from '../canvas/tool-state.ts'
import { COMMANDS, runMenuAction } from '../commands/commands.ts'
import { UI_ICONS } from '../controls/icons.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { useSession } from '../controls/use-session.ts'
import { setFullscreen } from '../dialogs/fullscreen.ts'
import { toggleSketchMode } from '../sketch/sketch-mode.ts'
import { carryDock } from './dock-drag.ts'
import { paletteIcon, pencilIcon } from './sketch-panel.tsx'
import { PALETTE_TABS } from './tool-catalog.ts'
import '../controls/controls.css'
import './dock.css'

/** In full screen the whole window is stage: the tools float over it in a small bar. */
export function Dock() {
  const fs = useSession(state => state.fs)
  const sketching = useSession(({ lapiz }) => lapiz.on)
  if (!fs) return <div id="dock" hidden />
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: its buttons can be pressed by key; only moving it takes a pointer
    // biome-ignore lint/a11y/useKeyWithClickEvents: as above
    <div ref={carryDock} id="dock" className="dock" onClick={runDockCommand}>
      {sketching ? (
        <>
          <DockButton command="sklapiz" title="Salir del dibujo" icon={pencilIcon} on />
          <CategoryButton id="sk" title="Herramientas de dibujo" icon={paletteIcon} />
        </>
      ) : (
        <>
          <CategoryButton id="search" title="Buscar herramienta" icon={UI_ICONS.search} />
          {PALETTE_TABS.map(({ id, n, icon }) => (
            <CategoryButton key={id} id={id} title={n} icon={UI_ICONS[icon]} />
          ))}
          <DockButton command="sklapiz" title="Dibujo a mano alzada" icon={pencilIcon} />
        </>
      )}
      <hr />
      <ChangeButton command="undo" />
      <ChangeButton command="redo" />
      <ChangeButton command="clear" />
      <DockButton command="exit" title="Salir de pantalla completa" icon={UI_ICONS.fsx} />
    </div>
  )
}

/** What shows dock and tray again after they folded away. */
export function ShowToolsTab() {
  return (
    <button
      type="button"
      id="fsTab"
      className="show-tools"
      title="Mostrar herramientas"
      onClick={() => setTrayCollapsed(false, 'tab')}
    >
      <InlineSvg html={UI_ICONS.chevR} />
    </button>
  )
}

/** Opens and closes one category of the tray. */
function CategoryButton({ id, title, icon }: { id: string; title: string; icon: Markup }) {
  const open = useSession(({ trayCat }) => trayCat === id)
  return <DockButton command={id} title={title} icon={icon} on={open} />
}

function ChangeButton({ command }: { command: 'undo' | 'redo' | 'clear' }) {
  const { label, icon, applies } = COMMANDS[command]
  return <DockButton command={command} title={label} icon={UI_ICONS[icon]} disabled={!useSession(applies)} />
}

function DockButton({
  command,
  title,
  icon,
  on,
  disabled,
}: {
  command: string
  title: string
  icon: Markup
  on?: boolean
  disabled?: boolean
}) {
  return (
    <button type="button" data-dk={command} title={title} aria-pressed={on} disabled={disabled}>
      <InlineSvg html={icon} />
    </button>
  )
}

function runDockCommand({ target }: MouseEvent): void {
  const command = (target as Element).closest<HTMLElement>('[data-dk]')?.dataset.dk
  if (!command) return
  if (command === 'sklapiz') toggleSketchMode()
  else if (command === 'exit') setFullscreen(false)
  else if (command === 'undo' || command === 'redo' || command === 'clear') runMenuAction(command)
  else {
    session.trayCat = session.trayCat === command ? '' : command
    bumpRev()
  }
}
