import { type ReactNode, useState } from 'react'
import './own-material-dialogs.css'
import { Button } from '../../shell/controls/button.tsx'
import { Select } from '../../shell/controls/select.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { MaterialIcon } from '../../shell/pictures/material-icon.tsx'
import type { SetBlock } from '../widgets/block-props.ts'
import { renameMaterial } from './block-materials.ts'
import { MAX_NAME_LENGTH } from './dialog-props.ts'
import type { MaterialOffer } from './material-offer.ts'
import {
  capitaliseFirst,
  findName,
  type OwnMaterial,
  withEditedMaterial,
  withMaterial,
  withoutMaterial,
} from './own-lists.ts'
import type { UserLists } from './use-user-lists.ts'

interface DialogProps {
  offer: MaterialOffer
  L: UserLists
  onClose: () => void
}

/**
 * If a material with the typed name exists already, it is added to the exercise instead of a new one. If it is one of the
 * coach's own, it also moves to the category chosen here.
 */
export function NewMaterialDialog({
  offer,
  L,
  onClose,
  onAdded,
}: DialogProps & { onAdded: (name: string) => void }) {
  function confirm(name: string, group: number | undefined) {
    const existing = findName(offer.names, name)
    const own = offer.own.find(material => material.name === existing)
    const movesGroup = own && group !== undefined && group !== own.g
    if (!existing || movesGroup) L.change(lists => withMaterial(lists, offer.list, name, group))
    onAdded(existing ?? name)
    onClose()
  }

  return (
    <MaterialForm
      title="Nuevo material"
      confirmText="Añadir material"
      initial={{ name: '' }}
      groups={offer.groups}
      onConfirm={confirm}
      onClose={onClose}
    />
  )
}

interface EditProps extends DialogProps {
  material: OwnMaterial
  /** Changes all Blocks in the editor. */
  mapAll: SetBlock
}

export function EditMaterialDialog({ offer, L, onClose, material, mapAll }: EditProps) {
  const oldName = material.name

  function confirm(name: string, group: number | undefined) {
    // Changes nothing if another material has the name, or if another device has removed this one.
    const others = offer.names.filter(other => other !== oldName)
    if (findName(others, name) || !offer.own.some(own => own.name === oldName)) return
    L.change(lists => withEditedMaterial(lists, offer.list, oldName, name, group))
    if (name !== oldName) mapAll(block => renameMaterial(block, oldName, name))
    onClose()
  }

  function remove() {
    L.change(lists => withoutMaterial(lists, offer.list, oldName))
    onClose()
  }

  return (
    <MaterialForm
      title="Editar material"
      confirmText="Guardar cambios"
      initial={material}
      groups={offer.groups}
      onConfirm={confirm}
      onClose={onClose}
    >
      <Button peligro onClick={remove}>
        Eliminar material
      </Button>
    </MaterialForm>
  )
}

interface MaterialFormProps {
  title: string
  confirmText: string
  initial: Pick<OwnMaterial, 'name' | 'g'>
  groups: readonly string[]
  onConfirm: (name: string, group: number | undefined) => void
  onClose: () => void
  /** Further buttons. */
  children?: ReactNode
}

function MaterialForm({
  title,
  confirmText,
  initial,
  groups,
  onConfirm,
  onClose,
  children,
}: MaterialFormProps) {
  const [typed, setTyped] = useState(initial.name)
  const [group, setGroup] = useState(initial.g)
  const name = capitaliseFirst(typed)
  const confirm = () => name && onConfirm(name, group)

  return (
    <Modal onClose={onClose} avisa cls="own-material">
      <h3>{title}</h3>
      <div className="own-material-name">
        <MaterialIcon n={name} z={44} />
        <input
          className="field-input"
          value={typed}
          maxLength={MAX_NAME_LENGTH}
          placeholder="Nombre del material"
          aria-label="Nombre del material"
          enterKeyHint="done"
          // biome-ignore lint/a11y/noAutofocus: a new material begins with its name
          autoFocus={!initial.name}
          onChange={event => setTyped(event.target.value)}
          onKeyDown={event => event.key === 'Enter' && confirm()}
        />
      </div>
      <Select
        label="Categoría"
        prefix="Categoría"
        value={group}
        options={[{ v: undefined, l: 'Sin categoría' }, ...groups.map((l, v) => ({ v, l }))]}
        onChange={setGroup}
      />
      <div className="nmbtns">
        <Button tipo="acento" onClick={confirm}>
          {confirmText}
        </Button>
        {children}
        <Button onClick={onClose}>Cancelar</Button>
      </div>
    </Modal>
  )
}
