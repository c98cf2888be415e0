import type { ReactNode } from 'react'
import './backup.css'
import { classes } from '../../shell/base/classes.ts'
import { Spinner } from '../../shell/controls/spinner.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'

interface ProgressDialogProps {
  title: string
  text: string
  cls?: string
  children?: ReactNode
}

/** Stays until the work is done. */
export function ProgressDialog({ title, text, cls, children }: ProgressDialogProps) {
  return (
    <Modal fixed cls={classes('backup-status', cls)} onClose={() => {}}>
      <Spinner />
      <h3>{title}</h3>
      <p className="svm">{text}</p>
      {children}
    </Modal>
  )
}
