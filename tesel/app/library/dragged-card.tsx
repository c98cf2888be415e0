import { usePanel } from './panel.ts'
import './dragged-card.css'

/** What a finger is carrying; and a place for the root where none is in sight. */
export function DraggedCard() {
  const dragged = usePanel().state(state => state.dragged)
  if (!dragged) return null
  const { x, y, label, thumb, needsRoot } = dragged
  return (
    <>
      {needsRoot && (
        <p className="drop-root" data-drop="">
          Suelta aquí para llevarla a Inicio (fuera de las carpetas)
        </p>
      )}
      <div className="dragged-card" style={{ left: x - 60, top: y - 40 }}>
        {thumb && <img src={thumb} alt="" />}
        <b>{label}</b>
      </div>
    </>
  )
}
