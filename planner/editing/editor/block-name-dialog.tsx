import { useState } from 'react'
import { Button } from '../../shell/controls/button.tsx'
import { TextField } from '../../shell/controls/field.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'

interface BlockNameDialogProps {
  init: string
  placeholder?: string
  /** Gets the name without blanks around it; it may be empty. */
  onOk: (name: string) => void
  onClose: () => void
  /** Leaves the editor without saving; only given if the name is asked for on the way out. */
  onDiscard?: () => void
}

export function BlockNameDialog(props: BlockNameDialogProps) {
  const { init, placeholder = 'Nombre del ejercicio', onOk, onClose, onDiscard } = props
  const [name, setName] = useState(init)
  const accept = () => onOk(name.trim())

  return (
    <Modal onClose={onClose} avisa>
      <h3>Nombre del ejercicio</h3>
      {onDiscard && <p className="svm">Ponle un nombre para guardarlo.</p>}
      <TextField
        label="Nombre"
        placeholder={placeholder}
        autoFocus
        autoComplete="off"
        data-corr="1"
        value={name}
        onChange={event => setName(event.target.value)}
        onKeyDown={event => {
          if (event.key !== 'Enter') return
          // Once the dialog has closed, Enter would also press the button that gets the focus back.
          event.preventDefault()
          accept()
        }}
      />
      <div className="nmbtns">
        <Button tipo="acento" onClick={accept}>
          {onDiscard ? 'Guardar' : 'Aceptar'}
        </Button>
        {onDiscard && (
          <Button peligro onClick={onDiscard}>
            Descartar
          </Button>
        )}
        <Button onClick={onClose}>Cancelar</Button>
      </div>
    </Modal>
  )
}
