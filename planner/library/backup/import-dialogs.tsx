import { useState } from 'react'
import { itemNouns } from '../../core/folders/folder-store.ts'
import { classes } from '../../shell/base/classes.ts'
import { Button } from '../../shell/controls/button.tsx'
import { CheckBox } from '../../shell/controls/check-box.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import type { ImportResult } from './import-backup.ts'
import { ProgressDialog } from './progress-dialog.tsx'
import type { ImportRun, ItemClash } from './use-import.ts'

export function ImportRunDialog({ progress, clash, cancel }: ImportRun) {
  if (clash) return <DuplicateNameDialog {...clash} />
  return (
    <ProgressDialog title="Importando…" text={progress}>
      <Button onClick={cancel}>Cancelar</Button>
    </ProgressDialog>
  )
}

function DuplicateNameDialog({ kind, name, answer }: ItemClash) {
  const [all, setAll] = useState(false)
  return (
    <Modal fixed cls="backup-clash" onClose={() => {}}>
      <h3>Ya existe «{name}»</h3>
      <p className="svm">
        Este perfil ya tiene un {itemNouns(kind)[0]} con ese nombre. ¿Qué hago con el del archivo?
      </p>
      <CheckBox checked={all} onChange={setAll}>
        Aplicar a todos los demás
      </CheckBox>
      <p className="backup-muted">
        «Conservar ambos» añade un número entre paréntesis al nombre importado. «Reemplazar el existente»
        borra el tuyo y pone el del archivo en su lugar.
      </p>
      <div className="nmbtns">
        <Button tipo="acento" onClick={() => answer({ act: 'add', all })}>
          Conservar ambos
        </Button>
        <Button peligro onClick={() => answer({ act: 'replace', all })}>
          Reemplazar el existente
        </Button>
        <Button onClick={() => answer({ act: 'skip', all })}>Saltar</Button>
      </div>
    </Modal>
  )
}

export function ImportResultDialog({ ok, text, onClose }: ImportResult & { onClose: () => void }) {
  return (
    <Modal cls="backup-status" onClose={onClose}>
      <span className={classes('backup-status-mark', ok && 'backup-status-ok')}>
        <Icon k={ok ? 'ck' : 'al'} z={28} />
      </span>
      <h3>{ok ? 'Subido correctamente' : 'Importación incompleta'}</h3>
      <p className="svm">{text}</p>
      <Button tipo="acento" onClick={onClose}>
        Aceptar
      </Button>
    </Modal>
  )
}
