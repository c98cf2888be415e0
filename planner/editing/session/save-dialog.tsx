import { useState } from 'react'
import { foldText } from '../../../common/text.ts'
import './save-dialog.css'
import { selectText } from '../../../common/select-text.ts'
import { changeFolders, getFolderStore, useFolderStore } from '../../core/folders/folder-store.ts'
import { flattenFolders, newFolderId, putFolder } from '../../core/folders/folder-tree.ts'
import { FOLDER_NAME_LENGTH, indentedName, tidyName } from '../../library/folders/folder-rules.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ErrorLine, Field } from '../../shell/controls/field.tsx'
import { Select } from '../../shell/controls/select.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { AutoValueInput } from './header/auto-value-input.tsx'
import type { SessionController } from './model/session-controller.ts'
import { filingTeam } from './model/session-filing.ts'
import { defaultSessionName } from './model/session-names.ts'
import { type SaveForm, TEAM_FOLDER } from './model/session-screen.ts'

const NEW_FOLDER = '__new'

interface SaveDialogProps {
  editor: SessionController
  form: SaveForm
  status: 'busy' | 'failed' | undefined
}

/** Asks for the name and the folder of a session that is saved for the first time. */
export function SaveDialog({ editor, form, status }: SaveDialogProps) {
  const { screen, host } = editor
  const { leaving } = form
  const [name, setName] = useState(form.name)
  const [fid, setFid] = useState(form.fid)
  const [newFolder, setNewFolder] = useState('')
  /** The dialog's own message. Once set, even to an empty one, it replaces that of the last save. */
  const [message, setMessage] = useState<string>()
  const options = useFolderOptions(editor)
  const [autoName] = useState(() => defaultSessionName(''))
  const isBusy = status === 'busy'
  const close = () => (leaving ? screen.openDialog({ k: 'leave' }) : screen.cancelDialog())

  function choose(folderId: string) {
    setFid(folderId)
    setNewFolder('')
    setMessage('')
  }

  function createFolderFromSaveDialog() {
    const folder = { id: newFolderId(), name: tidyName(newFolder) }
    if (!folder.name) return setMessage('Escribe un nombre.')
    if (getFolderStore().fd.tr.some(other => foldText(other.name) === foldText(folder.name)))
      return setMessage('Ya tienes una carpeta con ese nombre.')
    changeFolders(host.store, host.tree, folders => putFolder(folders, 'tr', folder)).then(
      () => choose(folder.id),
      () => setMessage('No se pudo crear la carpeta.'),
    )
  }

  function save() {
    if (fid === NEW_FOLDER) return setMessage('Crea la carpeta nueva o elige otra opción.')
    setMessage(undefined)
    void editor.saveNew({ name, fid, leaving })
  }

  return (
    <Modal onClose={close} avisa fixed={isBusy} cls="save-dialog">
      <h3>Nombre del entrenamiento</h3>
      <p className="svm">
        Ponle un nombre para guardarlo. Si lo dejas vacío, se guardará con uno automático.
      </p>
      <Field label="Nombre">
        {links => (
          <AutoValueInput
            {...links}
            className="field-input"
            maxLength={40}
            autoFocus
            placeholder={autoName}
            auto={autoName}
            value={name}
            onChange={setName}
            // The automatic name is selected, so that typing replaces it.
            onFocus={event => !name && selectText(event)}
          />
        )}
      </Field>
      <Field
        label="Carpeta"
        note={
          fid === TEAM_FOLDER &&
          'Se creará la carpeta del equipo, con su temporada y mesociclo, si no existen.'
        }
      >
        {() => <Select label="Carpeta" value={fid} options={options} onChange={choose} />}
      </Field>
      {fid === NEW_FOLDER && (
        <NewFolderRow name={newFolder} onChange={setNewFolder} onCreate={createFolderFromSaveDialog} />
      )}
      <ErrorLine>{message ?? (status === 'failed' && 'No se pudo guardar.')}</ErrorLine>
      <div className="nmbtns">
        <Button tipo="acento" disabled={isBusy} onClick={save}>
          {isBusy ? 'Guardando…' : 'Guardar'}
        </Button>
        {leaving && (
          <Button peligro disabled={isBusy} onClick={editor.discardAndLeave}>
            Descartar
          </Button>
        )}
        <Button disabled={isBusy} onClick={close}>
          {leaving ? 'Volver' : 'Cancelar'}
        </Button>
      </div>
    </Modal>
  )
}

function useFolderOptions({ copy }: SessionController) {
  const folders = useFolderStore(state => state)
  const team = filingTeam(copy.get())
  return [
    // A team's session always goes into a folder, so "Sin carpeta" isn't offered.
    team ? { v: TEAM_FOLDER, l: `Carpeta del equipo «${team}» (automática)` } : { v: '', l: 'Sin carpeta' },
    ...flattenFolders(folders, 'tr').map(({ folder, depth }) => ({
      v: folder.id,
      l: indentedName(folder, depth),
    })),
    { v: NEW_FOLDER, l: '+ Nueva carpeta…' },
  ]
}

interface NewFolderRowProps {
  name: string
  onChange: (name: string) => void
  onCreate: () => void
}

function NewFolderRow({ name, onChange, onCreate }: NewFolderRowProps) {
  return (
    <div className="save-dialog-new-folder">
      <input
        className="field-input"
        aria-label="Nombre de la carpeta nueva"
        placeholder="Nombre de la carpeta"
        maxLength={FOLDER_NAME_LENGTH}
        autoComplete="off"
        // biome-ignore lint/a11y/noAutofocus: it has just been asked for
        autoFocus
        value={name}
        onChange={event => onChange(event.target.value)}
        onKeyDown={event => event.key === 'Enter' && onCreate()}
      />
      <Button onClick={onCreate}>Crear</Button>
    </div>
  )
}
