import { memo } from 'react'
import { useCalendarStore } from '../../core/agenda/calendar-store.ts'
import { goalKey } from '../../core/agenda/week-goals.ts'
import { groupBy } from '../../core/base/group-by.ts'
import { capitalize, isoWeek, weekStart } from '../../core/time/dates.ts'
import { CardGrid } from '../../shell/card-grid/card-grid.tsx'
import { colourStyle } from '../../shell/controls/colour-dot.tsx'
import { useShownCalendar } from '../actions/shown-calendar.ts'
import { useMaterialTotals } from '../model/materials.ts'
import { boundaryMarkers, mesocyclesIn, type TeamMesocycle } from '../model/milestones.ts'
import { contains, datesOf, mondaysOf, type Period, periodOf } from '../model/periods.ts'
import { mesocycleProgress, percentOf, tally } from '../model/tallies.ts'
import { dotted, monthName, shortDayMonth } from '../model/texts.ts'
import { LoadChart } from './load-chart.tsx'
import {
  CategoriesCard,
  DaysOffCard,
  MaterialCard,
  Milestones,
  ObjectiveCard,
  PeriodHero,
  TeamsCard,
  ToPrepareAlert,
} from './period-cards.tsx'
import { NoSessionsCard, ProgressBar, SummaryCard } from './summary-card.tsx'

export function MonthSummary({ date }: { date: string }) {
  const { calendar, today } = useShownCalendar()
  const month = periodOf('m', date)
  const figures = tally(calendar, month, today)
  const { totals } = useMaterialTotals(figures.sessions)
  const mesocycles = mesocyclesIn(calendar.shown, month)
  // Read here, not in `MilestonesCard`: an objective may add or remove that card, and the grid arranges its cards only when
  // it is rendered itself.
  const notes = useCalendarStore(state => state.wk)
  return (
    <CardGrid id="m">
      <ToPrepareAlert tally={figures} when={contains(month, today) ? 'este mes' : `en ${monthName(date)}`} />
      {figures.slots ? (
        <>
          <PeriodHero tally={figures} name={capitalize(monthName(date))} />
          <LoadPerWeek month={month} />
        </>
      ) : (
        !figures.sessions.length && <NoSessionsCard>Ninguna sesión este mes.</NoSessionsCard>
      )}
      <TeamsCard tally={figures} />
      <CategoriesCard tally={figures} />
      <MaterialCard title="Material del mes" totals={totals} />
      <MilestonesCard month={month} notes={notes} />
      <DaysOffCard period={month} />
      {calendar.teams.length > 0 && (
        <ObjectiveCard
          title="Objetivo del mes"
          noteKey={calendar.selected && goalKey(`om|${calendar.selected.n}`, month.a)}
          placeholder="Ej. Terminar la pretemporada con la salida de balón trabajada…"
          hint="Elige un equipo para escribir el objetivo de su mes."
        />
      )}
      {mesocycles.length > 0 && (
        <SummaryCard gridEntry={['meso', 'Mesociclos']} title="Mesociclos" wide>
          <ul className="summary-rows summary-mesocycles">
            {mesocycles.map(cycle => (
              <MesocycleProgress key={`${cycle.team.id} ${cycle.mesocycle.id}`} {...cycle} />
            ))}
          </ul>
        </SummaryCard>
      )}
    </CardGrid>
  )
}

function LoadPerWeek({ month }: { month: Period }) {
  const { calendar } = useShownCalendar()
  const weeks = [...groupBy(datesOf(month), weekStart)]
    .map(([monday, dates]) => ({
      name: `S${isoWeek(monday)}`,
      slots: dates.flatMap(date => calendar.day(date).s),
    }))
    .filter(week => week.slots.length)
  const bars = weeks.map((week, at) => ({ ...week, x: 12 + (316 / weeks.length) * (at + 0.5) }))
  return (
    <SummaryCard gridEntry={['carga', 'Carga por semana']} title="Carga por semana" note="sesiones">
      <LoadChart
        label="Sesiones por semana"
        bars={bars}
        barWidth={Math.min(46, 300 / bars.length - 12)}
        height={56}
      />
    </SummaryCard>
  )
}

function MilestonesCard({ month, notes }: { month: Period; notes: ReadonlyMap<string, string> }) {
  const { shown, selected } = useShownCalendar().calendar
  const markers = boundaryMarkers(shown, month)
  const objectives = mondaysOf(month).flatMap(monday =>
    shown.flatMap(team => {
      const text = notes.get(goalKey(team.n, monday))
      return text ? { name: dotted(`Semana ${isoWeek(monday)}`, !selected && team.n), text } : []
    }),
  )
  if (!markers.length && !objectives.length) return null
  return (
    <SummaryCard gridEntry={['hitos', 'Hitos y objetivos']} title="Hitos y objetivos">
      <Milestones markers={markers} />
      <ul className="summary-rows">
        {objectives.map(({ name, text }) => (
          <li key={name}>
            <b>{name}:</b> {text}
          </li>
        ))}
      </ul>
    </SummaryCard>
  )
}

/** Counts every day of the mesocycle: `memo` saves that when only the month, a note or a material changes. */
const MesocycleProgress = memo(function MesocycleProgress(cycle: TeamMesocycle) {
  const { calendar, today } = useShownCalendar()
  const { team, mesocycle } = cycle
  const { timeText, timePercent, slots, prepared } = mesocycleProgress(calendar, cycle, today)
  return (
    <li style={colourStyle(mesocycle.c)}>
      <b>{mesocycle.n}</b>
      <small>
        {dotted(
          !calendar.selected && team.n,
          `${shortDayMonth(mesocycle.a)} – ${shortDayMonth(mesocycle.b)}`,
        )}
      </small>
      <p className="summary-line">
        Tiempo <span>{timeText}</span>
      </p>
      <ProgressBar percent={timePercent} colour="var(--bar)" label="Tiempo" />
      <p className="summary-line">
        Preparadas{' '}
        <span>
          {prepared} de {slots} · {percentOf(prepared, slots)} %
        </span>
      </p>
      <ProgressBar percent={percentOf(prepared, slots)} label="Preparadas" />
    </li>
  )
})
