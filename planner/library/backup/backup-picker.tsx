import { useCallback, useLayoutEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import './backup-picker.css'
import { patchExerciseStore, useExerciseStore } from '../../core/exercises/exercise-store.ts'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import { patchSessionStore, useSessionStore } from '../../core/sessions/session-store.ts'
import { Button } from '../../shell/controls/button.tsx'
import { CheckBox } from '../../shell/controls/check-box.tsx'
import { PageHeader } from '../../shell/controls/page-header.tsx'
import { Tabs } from '../../shell/controls/tabs.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { backupStore, useBackupStore } from '../../shell/views/backup-picker.ts'
import { ExportDialog } from './export-dialog.tsx'
import type { Outcome } from './outcome-line.tsx'
import { PickExercises, PickSessions } from './pick-lists.tsx'

/** Lets the coach choose what the backup contains. At first everything is chosen. */
export function BackupPicker({ onEnd }: { onEnd: (outcome?: Outcome) => void }) {
  const tab = useBackupStore(state => state.pt)
  const items = { tr: useSessionStore(state => state.saved), ex: useExerciseStore(state => state.exs) }
  const [leftOut, setLeftOut] = useState({ tr: new Set<string>(), ex: new Set<string>() })
  const [isNaming, setIsNaming] = useState(false)
  const [isGrid, toggleLayout] = useLayout(tab)
  useLayoutEffect(() => void window.scrollTo(0, 0), [])

  const idsOf = (kind: ListKind) => items[kind].map(item => item.id)
  const chosenOf = (kind: ListKind) => new Set(idsOf(kind).filter(id => !leftOut[kind].has(id)))
  const chosen = { tr: chosenOf('tr'), ex: chosenOf('ex') }
  const total = chosen.tr.size + chosen.ex.size
  const toggle = useCallback(
    (id: string) =>
      setLeftOut(leftOut => {
        const ids = new Set(leftOut[tab])
        if (!ids.delete(id)) ids.add(id)
        return { ...leftOut, [tab]: ids }
      }),
    [tab],
  )

  const label = (text: string, kind: ListKind) => (
    <>
      {text} <small>{`${chosen[kind].size}/${items[kind].length}`}</small>
    </>
  )
  const layoutLabel = isGrid ? 'Ver en lista' : 'Ver en cuadrícula'
  const List = tab === 'ex' ? PickExercises : PickSessions
  return (
    <>
      <PageHeader
        volver="Cancelar"
        onVolver={() => onEnd()}
        titulo="Elige qué exportar"
        derecha={
          <button
            type="button"
            className="backup-picker-layout"
            aria-label={layoutLabel}
            title={layoutLabel}
            onClick={toggleLayout}
          >
            <Icon k={isGrid ? 'ls' : 'gr'} z={22} />
          </button>
        }
      />
      <div className="backup-picker">
        <Tabs
          etiqueta="Qué exportar"
          pestanas={[
            ['tr', label('Entrenamientos', 'tr')],
            ['ex', label('Ejercicios', 'ex')],
          ]}
          actual={tab}
          onCambia={pt => backupStore.setState({ pt })}
        />
        {items[tab].length > 0 && (
          <CheckBox
            checked={chosen[tab].size === items[tab].length}
            onChange={on => setLeftOut({ ...leftOut, [tab]: new Set(on ? [] : idsOf(tab)) })}
          >
            Seleccionar todo <small>{`${chosen[tab].size} de ${items[tab].length}`}</small>
          </CheckBox>
        )}
        <List chosen={chosen[tab]} isGrid={isGrid} onToggle={toggle} />
      </div>
      {createPortal(
        <div className="backup-picker-bar">
          <Button tipo="acento" disabled={!total} onClick={() => setIsNaming(true)}>
            Exportar ({total})
          </Button>
        </div>,
        document.body,
      )}
      {isNaming && <ExportDialog chosen={chosen} onCancel={() => setIsNaming(false)} onEnd={onEnd} />}
    </>
  )
}

/** The switch between grid and list, shared with the library's list of that kind. */
function useLayout(kind: ListKind): [isGrid: boolean, toggle: () => void] {
  const layouts = { tr: useSessionStore(state => state.trv), ex: useExerciseStore(state => state.xv) }
  const isGrid = layouts[kind] === 'grid'
  const other = isGrid ? 'list' : 'grid'
  return [
    isGrid,
    () => (kind === 'ex' ? patchExerciseStore({ xv: other }) : patchSessionStore({ trv: other })),
  ]
}
