import './unprepared-alert.css'
import { counted } from '../../core/base/text.ts'
import { Icon } from '../../shell/pictures/icons.tsx'

interface UnpreparedAlertProps {
  count: number
  when: string
  next: string
  onChoose: () => void
}

export function UnpreparedAlert({ count, when, next, onChoose }: UnpreparedAlertProps) {
  return (
    <button type="button" className="unprepared-alert" onClick={onChoose}>
      <i aria-hidden="true">!</i>
      <span>
        <b>
          {counted(count, 'sesión sin preparar', 'sesiones sin preparar')} {when}
        </b>{' '}
        La próxima: {next}
      </span>
      <Icon k="cr" z={20} />
    </button>
  )
}
