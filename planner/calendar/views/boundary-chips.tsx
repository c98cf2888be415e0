import './boundary-chips.css'
import { classes } from '../../shell/base/classes.ts'
import { colourStyle } from '../../shell/controls/colour-dot.tsx'
import { beginMove, getPageState } from '../actions/page-state.ts'
import { chooseDay } from '../actions/season-actions.ts'
import { useShownCalendar } from '../actions/shown-calendar.ts'
import { boundaryMarkers, shortMarkName } from '../model/milestones.ts'
import { periodOf } from '../model/periods.ts'

/**
 * Shows which season or mesocycles of the selected team begin or end on a day. A tap on a chip begins to move that start or
 * end to another day. While a change already waits for a day, the tap chooses this day for it.
 */
export function BoundaryChips({ date, short }: { date: string; short?: boolean }) {
  const { calendar, readOnly } = useShownCalendar()
  return boundaryMarkers(calendar.selected ? [calendar.selected] : [], periodOf('d', date)).map(marker => {
    const key = `${marker.id} ${marker.w}`
    const look = {
      className: classes(
        'boundary-chip',
        'tint-chip',
        marker.k === 'ms' && marker.c && 'pastel',
        short && 'short',
      ),
      style: colourStyle(marker.c),
    }
    const text = short ? (
      <>
        <b>{marker.a}</b> {shortMarkName(marker.n)}
      </>
    ) : (
      marker.t
    )
    return readOnly ? (
      <span key={key} {...look} title={marker.t}>
        {text}
      </span>
    ) : (
      <button
        key={key}
        type="button"
        {...look}
        title={`${marker.t} · toca para cambiar la fecha`}
        onClick={() => (getPageState().move ? chooseDay(date) : beginMove(marker))}
      >
        {text}
      </button>
    )
  })
}
