import { type CSSProperties, type FormEvent, useId, useState } from 'react'
import { changeFolders, getFolderStore } from '../../core/folders/folder-store.ts'
import { type ListKind, newFolderId, putFolder } from '../../core/folders/folder-tree.ts'
import { useApp } from '../../core/profile/context.ts'
import { useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ErrorLine } from '../../shell/controls/field.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { ColourChoices } from './colour-choices.tsx'
import { FOLDER_NAME_LENGTH, newFolderProblem, tidyName } from './folder-rules.ts'

interface NewFolderDialogProps {
  w: ListKind
  parent: string | undefined
  onClose: () => void
}

export function NewFolderDialog({ w, parent, onClose }: NewFolderDialogProps) {
  const { store, dataPath } = useApp()
  const { busy, error, setError, run } = useTask()
  // One id for all attempts: while other changes of the folders are being saved, the folder of a failed attempt stays on
  // the screen. The next attempt then replaces it.
  const [id] = useState(newFolderId)
  const [name, setName] = useState('')
  const [colour, setColour] = useState('')
  const [showsColours, setShowsColours] = useState(false)
  const form = useId()

  async function create(event: FormEvent) {
    event.preventDefault()
    const folder = { id, name: tidyName(name), ...(parent && { parent }), ...(colour && { col: colour }) }
    const problem = newFolderProblem(getFolderStore(), w, folder)
    if (problem) return setError(problem)
    const write = () => changeFolders(store, dataPath(), tree => putFolder(tree, w, folder))
    if (await run(write, () => 'No se pudo crear la carpeta.')) onClose()
  }

  return (
    <Modal cls="new-folder" avisa={() => !!name.trim() || !!colour} onClose={onClose}>
      <h3>{parent ? 'Nueva subcarpeta' : 'Nueva carpeta'}</h3>
      <form id={form} onSubmit={create}>
        <button
          type="button"
          className="new-folder-colour"
          style={colour ? ({ '--fc': colour } as CSSProperties) : undefined}
          aria-label="Elegir color de la carpeta"
          title="Elegir color"
          aria-expanded={showsColours}
          onClick={() => setShowsColours(!showsColours)}
        >
          <Icon k="fo" z={26} />
        </button>
        <input
          className="field-input"
          aria-label="Nombre"
          placeholder="Nombre de la carpeta"
          maxLength={FOLDER_NAME_LENGTH}
          autoComplete="off"
          // biome-ignore lint/a11y/noAutofocus: the dialog was opened to type a name
          autoFocus
          value={name}
          onChange={event => setName(event.target.value)}
        />
      </form>
      {showsColours ? (
        <ColourChoices
          label="Color de la carpeta"
          value={colour}
          onPick={picked => {
            setColour(picked)
            setShowsColours(false)
          }}
        />
      ) : (
        <p className="svm">Toca el icono para elegir un color.</p>
      )}
      <ErrorLine>{error}</ErrorLine>
      <div className="nmbtns">
        <Button type="submit" form={form} tipo="acento" disabled={busy}>
          Crear carpeta
        </Button>
        <Button onClick={onClose}>Cancelar</Button>
      </div>
    </Modal>
  )
}
