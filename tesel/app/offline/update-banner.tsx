import { UI_ICONS } from '../../editor/controls/icons.ts'
import { IconButton } from '../controls/icon-button.tsx'
import { update, updateStore } from './register.ts'
import './update-banner.css'

export function UpdateBanner() {
  const worker = updateStore(({ waiting }) => waiting)
  if (!worker) return null
  return (
    <div id="upd" role="status">
      Hay una versión nueva
      <button type="button" className="btn primary" onClick={() => void update(worker)}>
        Actualizar
      </button>
      <IconButton
        title="Más tarde"
        icon={UI_ICONS.x}
        onClick={() => updateStore.setState({ waiting: null })}
      />
    </div>
  )
}
