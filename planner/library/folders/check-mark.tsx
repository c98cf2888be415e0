import './check-mark.css'
import { Icon } from '../../shell/pictures/icons.tsx'

/** The tick of a selected card. */
export function CheckMark() {
  return (
    <span className="check-mark" role="img" aria-label="Seleccionado">
      <Icon k="ck" z={19} />
    </span>
  )
}
