import type { ReactNode } from 'react'
import { Modal, type ModalProps } from './modal.tsx'

interface ConfirmDialogProps extends Omit<ModalProps, 'children'> {
  titulo: ReactNode
  texto?: ReactNode
  /** The first row of buttons, and a second below it. */
  botones: ReactNode
  segunda?: ReactNode
  /** Classes of the rows. */
  filas?: string
  filas2?: string
}

export function ConfirmDialog({
  titulo,
  texto,
  botones,
  segunda,
  filas = 'nmbtns',
  filas2 = 'nmbtns',
  ...modal
}: ConfirmDialogProps) {
  return (
    <Modal {...modal}>
      <h3>{titulo}</h3>
      {texto && <p className="svm">{texto}</p>}
      <div className={filas}>{botones}</div>
      {segunda && <div className={filas2}>{segunda}</div>}
    </Modal>
  )
}
