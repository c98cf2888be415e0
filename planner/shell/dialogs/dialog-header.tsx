import './dialog-header.css'
import { Icon } from '../pictures/icons.tsx'

/** The title of a long dialog, with a way out that is in sight from the start. */
export function DialogHeader({ title, onClose }: { title: string; onClose: () => void }) {
  return (
    <header className="dialog-header">
      <h3>{title}</h3>
      <button type="button" aria-label="Cerrar" onClick={() => onClose()}>
        <Icon k="x" z={22} />
      </button>
    </header>
  )
}
