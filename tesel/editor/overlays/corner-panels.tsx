import { LayersPanel } from './layers-panel.tsx'
import { LegendOverlay } from './legend-overlay.tsx'
import { PhasesPanel } from './phases-panel.tsx'
import './overlays.css'

/** The panels in the lower left corner of the stage, one above the other. */
export function CornerPanels() {
  return (
    <div className="corner">
      <LayersPanel />
      <LegendOverlay />
      <PhasesPanel />
    </div>
  )
}
