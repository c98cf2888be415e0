import { useState } from 'react'
import { iconSvg, UI_ICONS } from '../../editor/controls/icons.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import type { Board } from '../../model/types.ts'
import { IconButton } from '../controls/icon-button.tsx'
import {
  deleteMarked,
  duplicateMarked,
  exportMarked,
  makeTemplatesOfMarked,
  moveMarked,
  saveMarked,
} from './bulk-actions.ts'
import { counted } from './counted.ts'
import { idsOf, stopSelecting, usePanel } from './panel.ts'

export function SelectionBar() {
  const { backup } = usePanel()
  return backup ? <BackupBar boards={backup.boards} /> : <BulkBar />
}

function BulkBar() {
  const panel = usePanel()
  const boards = panel.state(state => state.boards)
  const folders = panel.state(state => state.folders)
  const count = boards.size + folders.size
  return (
    <>
      <p className="marked">
        {counted(count, 'seleccionada')}
        {folders.size > 0 && <small> ({counted(folders.size, 'carpeta')})</small>}
      </p>
      {BULK.map(([title, icon, action]) => (
        <IconButton
          key={title}
          className={title === 'Borrar' ? 'icon-button danger' : 'icon-button'}
          title={title}
          icon={icon}
          disabled={!count}
          onClick={() => void action(panel)}
        />
      ))}
      <button type="button" className="btn" onClick={() => stopSelecting(panel)}>
        Hecho
      </button>
    </>
  )
}

const BULK = [
  ['Duplicar', UI_ICONS.copy, duplicateMarked],
  ['Exportar', UI_ICONS.share, exportMarked],
  ['Guardar como plantilla', UI_ICONS.tpl, makeTemplatesOfMarked],
  ['Mover a…', iconSvg('carpeta'), moveMarked],
  ['Borrar', UI_ICONS.trash, deleteMarked],
] as const

function BackupBar({ boards }: { boards: readonly Board[] }) {
  const panel = usePanel()
  const marked = panel.state(({ boards }) => boards.size)
  const all = boards.length
  const [saving, setSaving] = useState(false)
  const toggleAll = () => panel.state.setState({ boards: idsOf(marked === all ? [] : boards) })

  async function save(): Promise<void> {
    setSaving(true)
    await saveMarked(panel)
    setSaving(false)
  }

  return (
    <>
      <p className="marked">
        {marked} de {all}
      </p>
      <button type="button" className="btn" onClick={toggleAll}>
        {marked === all ? 'Ninguna' : 'Todas'}
      </button>
      <button type="button" className="btn primary" disabled={!marked || saving} onClick={() => void save()}>
        {saving ? <i className="ring" /> : <InlineSvg html={UI_ICONS.down} />}
        Guardar copia ({marked})
      </button>
    </>
  )
}
