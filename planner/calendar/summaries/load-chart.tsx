import { teamColour } from '../../shell/display/folder-look.ts'
import type { DaySlot } from '../model/days.ts'
import { sum, teamTallies } from '../model/tallies.ts'

interface Bar {
  readonly name: string
  readonly slots: readonly DaySlot[]
  readonly isToday?: boolean
  /** Where the bar's middle is. */
  readonly x: number
}

interface LoadChartProps {
  label: string
  bars: readonly Bar[]
  barWidth: number
  /** The height of the highest bar. */
  height: number
}

/** The `y` of the line on which the bars stand. */
const BASE = 72

/** How many slots each day or week has, a segment for each team. */
export function LoadChart({ label, bars, barWidth, height }: LoadChartProps) {
  const slotHeight = height / Math.max(1, ...bars.map(bar => bar.slots.length))
  return (
    <svg className="summary-chart" viewBox="0 0 340 96" role="img" aria-label={label}>
      <path d={`M10 ${BASE}h320`} stroke="var(--line)" />
      {bars.map(({ name, slots, isToday, x }) => {
        const segments = teamTallies(slots).map(({ team, slots }) => ({
          team,
          size: Math.max(3, slots * slotHeight),
        }))
        const topOf = (count: number) => BASE - sum(segments.slice(0, count), segment => segment.size)
        return (
          <g key={name}>
            {segments.map(({ team, size }, at) => (
              <rect
                key={team.id}
                x={x - barWidth / 2}
                y={topOf(at + 1)}
                width={barWidth}
                height={size - 1}
                rx={2}
                fill={teamColour(team)}
              />
            ))}
            <text x={x} y={topOf(segments.length) - 4}>
              {slots.length || ''}
            </text>
            <text x={x} y={90} className={isToday ? 'summary-chart-label on' : 'summary-chart-label'}>
              {name}
            </text>
          </g>
        )
      })}
    </svg>
  )
}
