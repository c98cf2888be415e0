import { goalKey } from '../../core/agenda/week-goals.ts'
import { DAY_LETTERS } from '../../core/time/dates.ts'
import { CardGrid } from '../../shell/card-grid/card-grid.tsx'
import { colourStyle } from '../../shell/controls/colour-dot.tsx'
import { useShownCalendar } from '../actions/shown-calendar.ts'
import { useMaterialTotals } from '../model/materials.ts'
import { boundaryMarkers, mesocyclesIn } from '../model/milestones.ts'
import { contains, datesOf, mesocycleWeek, type Period, periodOf } from '../model/periods.ts'
import { percentOf, tally, weeksOf } from '../model/tallies.ts'
import { dotted, shortDayMonth } from '../model/texts.ts'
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

export function WeekSummary({ date }: { date: string }) {
  const { calendar, today } = useShownCalendar()
  const week = periodOf('w', date)
  const figures = tally(calendar, week, today)
  const { totals } = useMaterialTotals(figures.sessions)
  return (
    <CardGrid id="w">
      <ToPrepareAlert
        tally={figures}
        when={contains(week, today) ? 'esta semana' : `en la semana del ${shortDayMonth(week.a)}`}
      />
      {figures.slots ? (
        <>
          <PeriodHero tally={figures} name="Semana" />
          <LoadPerDay week={week} />
        </>
      ) : (
        !figures.sessions.length && <NoSessionsCard>Ninguna sesión esta semana.</NoSessionsCard>
      )}
      <TeamsCard tally={figures} />
      <CategoriesCard tally={figures} />
      <MaterialCard title="Material de la semana" totals={totals} />
      <MilestonesCard week={week} />
      <DaysOffCard period={week} />
      {calendar.teams.length > 0 && (
        <ObjectiveCard
          title="Objetivo de la semana"
          noteKey={calendar.selected && goalKey(calendar.selected.n, week.a)}
          placeholder="Ej. Juego de pies y salidas por alto…"
          hint="Elige un equipo para escribir el objetivo de su semana."
        />
      )}
    </CardGrid>
  )
}

function LoadPerDay({ week }: { week: Period }) {
  const { calendar, today } = useShownCalendar()
  const bars = datesOf(week).map((date, at) => ({
    name: DAY_LETTERS[at]!,
    slots: calendar.day(date).s,
    isToday: date === today,
    x: 32 + 45 * at,
  }))
  return (
    <SummaryCard gridEntry={['carga', 'Carga por día']} title="Carga por día" note="sesiones">
      <LoadChart label="Sesiones por día" bars={bars} barWidth={34} height={52} />
    </SummaryCard>
  )
}

function MilestonesCard({ week }: { week: Period }) {
  const { shown, selected } = useShownCalendar().calendar
  const markers = boundaryMarkers(shown, week)
  const mesocycles = mesocyclesIn(shown, week)
  if (!markers.length && !mesocycles.length) return null
  return (
    <SummaryCard gridEntry={['hitos', 'Hitos y mesociclos']} title="Hitos y mesociclos">
      <Milestones markers={markers} />
      <ul className="summary-rows summary-mesocycles">
        {mesocycles.map(({ team, mesocycle }) => {
          const weeks = weeksOf(mesocycle)
          const current = Math.min(weeks, mesocycleWeek(mesocycle, week.a))
          return (
            <li key={`${team.id} ${mesocycle.id}`} style={colourStyle(mesocycle.c)}>
              <b>{mesocycle.n}</b>
              <small>{dotted(!selected && team.n, `semana ${current} de ${weeks}`)}</small>
              <ProgressBar percent={percentOf(current, weeks)} colour="var(--bar)" label={mesocycle.n} />
            </li>
          )
        })}
      </ul>
    </SummaryCard>
  )
}
