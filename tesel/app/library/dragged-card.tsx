import { usePanel } from './panel.ts'
import './dragged-card.css'

/** The card that a finger carries, and a place to drop it at the root if the panel shows none. */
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
