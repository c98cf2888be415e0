import { type FormEvent, useState } from 'react'
import './folder-settings.css'
import {
  changeFolders,
  getFolderStore,
  patchFolderStore,
  showFolderNote,
} from '../../core/folders/folder-store.ts'
import {
  type Folder,
  findFolder,
  type ListKind,
  parentIdOf,
  putFolder,
} from '../../core/folders/folder-tree.ts'
import { useApp } from '../../core/profile/context.ts'
import { IconButton } from '../../editing/widgets/icon-button.tsx'
import { useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ErrorLine, Field, TextField } from '../../shell/controls/field.tsx'
import { Select } from '../../shell/controls/select.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { ColourChoices } from './colour-choices.tsx'
import { Dropdown } from './dropdown.tsx'
import {
  editedFolderProblem,
  FOLDER_NAME_LENGTH,
  indentedName,
  possibleParents,
  tidyName,
} from './folder-rules.ts'
import { topLevelLabel } from './folder-texts.ts'

const SAVE_FAILURE = 'No se pudo guardar la carpeta.'

interface FolderProps {
  w: ListKind
  f: Folder
}

/** The button that opens a folder's name, place and colour. */
export function FolderSettings({ w, f }: FolderProps) {
  const [holder, setHolder] = useState<HTMLElement | null>(null)
  return (
    <div className="kq">
      <IconButton
        label="Ajustes de la carpeta"
        title="Ajustes"
        aria-expanded={!!holder}
        onClick={event => setHolder(holder ? null : event.currentTarget.parentElement)}
      >
        <Icon k="md" z={20} />
      </IconButton>
      {holder && <FolderSettingsPopover w={w} f={f} holder={holder} onClose={() => setHolder(null)} />}
    </div>
  )
}

function FolderSettingsPopover({
  w,
  f,
  holder,
  onClose,
}: FolderProps & { holder: HTMLElement; onClose: () => void }) {
  const { fields, set, isChanged, busy, error, save } = useFolderForm(w, f, onClose)
  const [parents] = useState(() => parentOptions(w, f))
  const [isAsking, setAsking] = useState(false)
  const submit = (event: FormEvent) => {
    event.preventDefault()
    setAsking(false)
    void save()
  }
  const askToDelete = () => {
    onClose()
    patchFolderStore({ dlg: { k: 'del', w, fid: f.id } })
  }

  return (
    <>
      <Dropdown
        from="button"
        within={holder}
        clase="folder-settings"
        aria-label="Ajustes de la carpeta"
        capa={isAsking}
        onClose={() => (isChanged && !busy ? setAsking(true) : onClose())}
      >
        <form onSubmit={submit}>
          <TextField
            label="Nombre"
            maxLength={FOLDER_NAME_LENGTH}
            autoComplete="off"
            readOnly={!!f.auto}
            title={f.auto && 'Esta carpeta la gestiona el calendario: su nombre cambia solo con el de Club'}
            value={fields.name}
            onChange={event => set({ name: event.target.value })}
          />
          {parents.length > 1 && (
            <Field label="Dentro de">
              {() => (
                <Select
                  label="Dentro de"
                  value={fields.parent}
                  options={parents}
                  onChange={parent => set({ parent })}
                />
              )}
            </Field>
          )}
          <Field label="Color">
            {() => <ColourChoices label="Color" value={fields.col} onPick={col => set({ col })} />}
          </Field>
          <ErrorLine>{error}</ErrorLine>
          <div className="folder-settings-buttons">
            <Button type="submit" tipo="acento" disabled={busy}>
              Guardar
            </Button>
            <Button type="button" peligro onClick={askToDelete}>
              Eliminar
            </Button>
          </div>
        </form>
      </Dropdown>
      {isAsking && (
        <ConfirmDialog
          titulo="Hay cambios sin guardar"
          texto="Has cambiado cosas en esta carpeta. ¿Quieres guardarlas o descartarlas?"
          botones={
            <Button tipo="acento" onClick={submit}>
              Guardar
            </Button>
          }
          segunda={<Button onClick={onClose}>Descartar</Button>}
          onClose={() => setAsking(false)}
        />
      )}
    </>
  )
}

function parentOptions(kind: ListKind, folder: Folder) {
  if (folder.auto) return []
  const parents = possibleParents(getFolderStore(), kind, [folder.id])
  return [
    { v: '', l: topLevelLabel(kind) },
    ...parents.map(({ folder, depth }) => ({ v: folder.id, l: indentedName(folder, depth) })),
  ]
}

function useFolderForm(kind: ListKind, folder: Folder, onSaved: () => void) {
  const { store, dataPath } = useApp()
  const { busy, error, setError, run } = useTask()
  const [first] = useState(() => ({
    name: folder.name,
    col: folder.col ?? '',
    parent: parentIdOf(getFolderStore(), kind, folder),
  }))
  const [fields, setFields] = useState(first)

  /** Applies only what was changed in this form: another device may have changed the rest meanwhile. */
  const edited = (own: Folder): Folder => ({
    ...own,
    ...(fields.col !== first.col && { col: fields.col || undefined }),
    ...(!own.auto && fields.name !== first.name && { name: tidyName(fields.name) }),
    ...(!own.auto && fields.parent !== first.parent && { parent: fields.parent || undefined }),
  })

  async function save() {
    const problem = editedFolderProblem(getFolderStore(), kind, edited(folder))
    if (problem) return setError(problem)
    const write = () =>
      changeFolders(store, dataPath(), tree => {
        const own = findFolder(tree, kind, folder.id)
        return own ? putFolder(tree, kind, edited(own)) : tree
      })
    if (await run(write, () => SAVE_FAILURE)) onSaved()
    // If the folder was moved, its card has left the list, and this form with it: the status line shows the failure.
    else if (fields.parent !== first.parent) showFolderNote(SAVE_FAILURE)
  }

  return {
    fields,
    set: (change: Partial<typeof first>) => setFields({ ...fields, ...change }),
    isChanged: fields.name !== first.name || fields.col !== first.col || fields.parent !== first.parent,
    busy,
    error,
    save,
  }
}
