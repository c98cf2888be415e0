import { useState } from 'react'
import './undo-redo-buttons.css'
import { Button } from '../../shell/controls/button.tsx'
import { Popover } from '../../shell/dialogs/popover.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import type { UndoControls } from './undo-history.ts'

export function UndoRedoButtons({ u }: { u: UndoControls }) {
  const [isOpen, setIsOpen] = useState(false)
  const closeThen = (action: () => void) => () => {
    setIsOpen(false)
    action()
  }
  const showsMenu = isOpen && u.recent.length > 0

  return (
    // biome-ignore lint/a11y/useSemanticElements: three buttons are no form
    <div className="undo-buttons" role="group" aria-label="Deshacer y rehacer">
      <button
        type="button"
        aria-label="Deshacer"
        title="Deshacer"
        disabled={!u.canUndo}
        onClick={closeThen(u.undo)}
      >
        <UndoIcon />
      </button>
      <button
        type="button"
        aria-label="Rehacer"
        title="Rehacer"
        disabled={!u.canRedo}
        onClick={closeThen(u.redo)}
      >
        <UndoIcon r />
      </button>
      <button
        type="button"
        className="undo-buttons-more"
        aria-label="Últimos cambios"
        title="Últimos cambios"
        aria-haspopup="menu"
        aria-expanded={showsMenu}
        disabled={!u.recent.length}
        onClick={() => setIsOpen(!showsMenu)}
      >
        <Icon k="cd" z={18} />
      </button>
      {showsMenu && (
        <Popover
          onClose={() => setIsOpen(false)}
          fondo="ubg"
          clase="amenu"
          role="menu"
          aria-label="Últimos cambios"
        >
          <p className="undo-buttons-title">Volver a antes de…</p>
          {u.recent.map((label, index) => (
            <Button
              // biome-ignore lint/suspicious/noArrayIndexKey: labels repeat, and the position is what is chosen
              key={index}
              type="button"
              tipo="menu"
              role="menuitem"
              onClick={closeThen(() => u.jump(index))}
            >
              <UndoIcon />
              {label}
            </Button>
          ))}
        </Popover>
      )}
    </div>
  )
}

/** The arrow of undo; with `r`, of redo. */
function UndoIcon({ r = false }: { r?: boolean }) {
  return (
    <svg
      width={18}
      height={18}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={2.2}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      <path
        d="M9 14 4 9l5-5M4 9h10.5a5.5 5.5 0 0 1 0 11H11"
        transform={r ? 'matrix(-1 0 0 1 24 0)' : undefined}
      />
    </svg>
  )
}
