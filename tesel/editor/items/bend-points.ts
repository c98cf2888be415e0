import { endPoints } from '../../model/lines.ts'
import { quadPoint, round2 } from '../../model/points.ts'
import { pointSegmentDistance } from '../../model/polyline.ts'
import { lookUp } from '../../model/records.ts'
import { renderBoard } from '../../model/render-board.ts'
import type { LineItem, Point } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'
import { pushUndo } from '../../model/undo.ts'

const REFUSALS: Readonly<Record<string, string>> = {
  bounce: 'El balón con bote no admite puntos de giro',
  deflect: 'Mueve el punto del quiebro para ajustar el desvío',
}

/** Bends a line where it was tapped twice. */
export function addBendPoint(line: LineItem, p: Point): void {
  const refusal = lookUp(REFUSALS, line.kind)
  if (refusal) {
    showToast(refusal)
    return
  }
  pushUndo()
  const [start, end] = endPoints(line)
  const bends = [...(line.pts ?? [])]
  // The middle of a curve becomes a bend, so that the line still runs through it.
  if (!bends.length && line.cx !== undefined && line.cy !== undefined)
    bends.push(rounded(quadPoint(start, { x: line.cx, y: line.cy }, end, 0.5)))
  delete line.cx
  delete line.cy

  // The new bend goes into the part of the line that is nearest to the tap.
  const way = [start, ...bends, end]
  const distances = way.slice(1).map((to, i) => pointSegmentDistance(p, way[i]!, to))
  bends.splice(distances.indexOf(Math.min(...distances)), 0, rounded(p))
  line.pts = bends
  renderBoard()
  showToast('Punto de giro añadido: arrástralo para dar forma a la flecha')
}

export function removeBendPoint(line: LineItem, index: number): void {
  pushUndo()
  line.pts = line.pts?.filter((_, i) => i !== index)
  if (!line.pts?.length) delete line.pts
  renderBoard()
}

function rounded({ x, y }: Point): Point {
  return { x: round2(x), y: round2(y) }
}
