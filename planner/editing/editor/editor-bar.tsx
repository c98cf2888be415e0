import { FilePlus } from 'lucide'
import { type ReactNode, useState } from 'react'
import { useStore } from 'zustand'
import './editor-bar.css'
import { classes } from '../../shell/base/classes.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Popover } from '../../shell/dialogs/popover.tsx'
import { Icon, type IconKey, type IconNode, SvgIcon } from '../../shell/pictures/icons.tsx'
import { IconButton } from '../widgets/icon-button.tsx'
import type { UndoHistory } from '../widgets/undo-history.ts'
import { UndoRedoButtons } from '../widgets/undo-redo-buttons.tsx'

/** The buttons in the bars of the session editor and the exercise editor. */

interface LeaveButtonProps {
  k: IconKey
  /** Shows only the icon on phones, where the bar has no room for the text. */
  terse?: boolean
  onClick: () => void
  children: string
}

export function LeaveButton({ k, terse, onClick, children }: LeaveButtonProps) {
  return (
    <button
      type="button"
      className={classes('editor-leave', terse && 'terse')}
      aria-label={children}
      onClick={onClick}
    >
      <Icon k={k} z={22} />
      <span>{children}</span>
    </button>
  )
}

export function EditorUndoButtons({ history }: { history: Pick<UndoHistory<unknown>, 'controls'> }) {
  return <UndoRedoButtons u={useStore(history.controls)} />
}

export function SaveButton({
  saving,
  saved,
  onSave,
}: {
  saving: boolean
  saved: boolean
  onSave: () => void
}) {
  const isDone = saved && !saving
  return (
    <>
      {/* Not disabled while it saves: it would lose the focus. */}
      <Button
        type="button"
        tipo={isDone ? 'secundario' : 'acento'}
        className={classes('editor-save', isDone && 'ok')}
        aria-disabled={saving}
        onClick={() => !saved && !saving && onSave()}
      >
        {!saving && <Icon k={saved ? 'ck' : 'sa'} z={19} />}
        {saving ? 'Guardando…' : saved ? 'Guardado' : 'Guardar'}
      </Button>
      <span className="visually-hidden" role="status">
        {isDone && 'Guardado'}
      </span>
    </>
  )
}

interface OptionsMenuProps {
  onNew: () => void
  /** The entries above "Nuevo". */
  children: (close: () => void) => ReactNode
}

export function OptionsMenu({ onNew, children }: OptionsMenuProps) {
  /** `armed`: "Nuevo" was pressed, and waits for the second press that confirms it. */
  const [menu, setMenu] = useState<'closed' | 'open' | 'armed'>('closed')
  const close = () => setMenu('closed')

  function pressNew() {
    if (menu !== 'armed') return setMenu('armed')
    close()
    onNew()
  }

  return (
    <div className="editor-options">
      <IconButton
        label="Más opciones"
        aria-haspopup="menu"
        aria-expanded={menu !== 'closed'}
        onClick={() => setMenu(menu === 'closed' ? 'open' : 'closed')}
      >
        <Icon k="md" z={22} />
      </IconButton>
      {menu !== 'closed' && (
        <Popover onClose={close} clase="cfgp" role="menu" aria-label="Más opciones">
          {children(close)}
          <MenuEntry icon={FilePlus} peligro={menu === 'armed'} onClick={pressNew}>
            {menu === 'armed' ? '¿Seguro? Se vacía el actual' : 'Nuevo'}
          </MenuEntry>
        </Popover>
      )}
    </div>
  )
}

interface MenuEntryProps {
  icon: IconNode
  peligro?: boolean
  disabled?: boolean
  /** Runs before `onClick`. */
  closeMenu?: () => void
  onClick: () => void
  children: string
}

export function MenuEntry({ icon, closeMenu, onClick, children, ...button }: MenuEntryProps) {
  function press() {
    closeMenu?.()
    onClick()
  }

  return (
    <Button type="button" tipo="menu" role="menuitem" {...button} onClick={press}>
      <SvgIcon d={icon} size={22} />
      {children}
    </Button>
  )
}
