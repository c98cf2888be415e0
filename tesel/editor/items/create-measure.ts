import { boardContext } from '../../model/context.ts'
import { isRoundZone } from '../../model/measures.ts'
import { makeId } from '../../model/records.ts'
import type { MeasureItem, Point } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'
import { pushUndo } from '../../model/undo.ts'
import { newMeasure, zoneAt } from './create.ts'
import { bringWithinReach } from './within-reach.ts'

/** Measures the area or diameter of a zone, or of a newly drawn figure. A message says why something can't be measured. */

type Kind = MeasureItem['kind']

/** Measures the zone under a tap. */
export function measureZone(kind: Kind, p: Point): void {
  const zone = zoneAt(p)
  const items = boardContext.board?.items ?? []
  const refusal = !zone
    ? kind === 'area'
      ? 'Arrastra de esquina a esquina o toca dentro de una zona'
      : 'Arrastra desde el centro o toca dentro de una zona redonda'
    : kind === 'diam' && !isRoundZone(zone)
      ? 'El diámetro solo vale para zonas circulares o elípticas'
      : items.some(item => item.t === 'meas' && item.z === zone.id && item.kind === kind) &&
        `Esa zona ya tiene ${kind === 'area' ? 'el área' : 'el diámetro'}`
  if (refusal) showToast(refusal)
  else add({ id: makeId(), t: 'meas', kind, z: zone!.id })
}

/** Measures the figure that was drawn. */
export function measureFigure(kind: Kind, a: Point, b: Point): void {
  const measure = newMeasure(kind, a, b)
  if (kind === 'area' && Math.min(measure.w!, measure.h!) < 0.3)
    showToast('Arrastra en diagonal para marcar un rectángulo')
  else add(measure)
}

function add(measure: MeasureItem): void {
  pushUndo()
  boardContext.board?.items.push(measure)
  bringWithinReach([measure])
}
