import './selection-toolbar.css'
import { counted } from '../../core/base/text.ts'
import {
  clearSelection,
  patchFolderStore,
  selectedIds,
  useFolderStore,
} from '../../core/folders/folder-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { useBackStep } from '../../shell/base/use-back-step.ts'
import { Icon, type IconKey } from '../../shell/pictures/icons.tsx'
import { favouriteSelection, toggleAll } from './selection.ts'

/** Takes the header's place while cards are selected. */
export function SelectionToolbar() {
  const { store, dataPath } = useApp()
  const selection = useFolderStore(state => state.msel)
  const folders = useFolderStore(state => state.fd)
  useBackStep(!!selection, clearSelection)
  if (!selection) return null

  const movable = selectedIds().length
  // Automatic folders count as selected, though nothing can be done with them.
  const count = selection.f ? folders[selection.w].filter(({ id }) => selection.ids.has(id)).length : movable
  return (
    <div className="selection-bar" role="toolbar" aria-label="Selección">
      <button
        type="button"
        aria-label="Cancelar selección"
        title="Cancelar selección"
        onClick={clearSelection}
      >
        <Icon k="x" z={22} />
      </button>
      <b aria-live="polite">{counted(count, 'seleccionado', 'seleccionados')}</b>
      <Tool k="ck" label="Todos" onClick={toggleAll} />
      {movable > 0 && (
        <Tool k="fo" label="Mover" onClick={() => patchFolderStore({ dlg: { k: 'selmove' } })} />
      )}
      {!selection.f && (
        <>
          <Tool k="ht" label="Favorito" onClick={() => favouriteSelection(store, dataPath())} />
          <Tool k="tr" label="Eliminar" onClick={() => patchFolderStore({ dlg: { k: 'seldel' } })} />
        </>
      )}
    </div>
  )
}

function Tool({ k, label, onClick }: { k: IconKey; label: string; onClick: () => void }) {
  return (
    <button type="button" aria-label={label} title={label} onClick={onClick}>
      <Icon k={k} z={22} />
      <span>{label}</span>
    </button>
  )
}
