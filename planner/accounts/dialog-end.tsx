import './dialog-end.css'
import type { ComponentProps } from 'react'
import type { Task } from '../shell/base/use-task.ts'
import { Button } from '../shell/controls/button.tsx'
import { ErrorLine } from '../shell/controls/field.tsx'

interface DialogEndProps extends ComponentProps<typeof Button> {
  task: Pick<Task, 'busy' | 'error'>
  /** What the button says while it works. */
  busyText?: string
  /** Absent if the dialog can't be cancelled. */
  onCancel?: () => void
  cancel?: string
}

/** A dialog's last row, which stays in view: the error line, the main button and the one to cancel. */
export function DialogEnd({
  task,
  busyText,
  onCancel,
  cancel = 'Cancelar',
  children,
  ...button
}: DialogEndProps) {
  return (
    <div className="nmbtns">
      <ErrorLine>{task.error}</ErrorLine>
      <Button tipo="acento" disabled={task.busy} {...button}>
        {task.busy && busyText ? busyText : children}
      </Button>
      {onCancel && (
        <Button disabled={task.busy} onClick={onCancel}>
          {cancel}
        </Button>
      )}
    </div>
  )
}
