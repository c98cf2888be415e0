import './dialog-end.css'
import type { ComponentProps } from 'react'
import type { Task } from '../shell/base/use-task.ts'
import { Button } from '../shell/controls/button.tsx'
import { ErrorLine } from '../shell/controls/field.tsx'

interface DialogEndProps extends ComponentProps<typeof Button> {
  task: Pick<Task, 'busy' | 'error'>
  /** What the button says while it works. */
  doing?: string
  /** Absent where there is no way out. */
  onCancel?: () => void
  cancel?: string
}

/** A dialog's last row: its main button, the way out and the error line. It stays in view. */
export function DialogEnd({
  task,
  doing,
  onCancel,
  cancel = 'Cancelar',
  children,
  ...button
}: DialogEndProps) {
  return (
    <div className="nmbtns">
      <ErrorLine>{task.error}</ErrorLine>
      <Button tipo="acento" disabled={task.busy} {...button}>
        {task.busy && doing ? doing : children}
      </Button>
      {onCancel && (
        <Button disabled={task.busy} onClick={onCancel}>
          {cancel}
        </Button>
      )}
    </div>
  )
}
