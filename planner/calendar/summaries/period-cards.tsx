import { counted } from '../../core/base/text.ts'
import { hourMinuteText } from '../../core/time/dates.ts'
import { classes } from '../../shell/base/classes.ts'
import { ColourDot } from '../../shell/controls/colour-dot.tsx'
import { teamColour } from '../../shell/display/folder-look.ts'
import { useShownCalendar } from '../actions/shown-calendar.ts'
import { type BoundaryMarker, isDayOff } from '../model/milestones.ts'
import { datesOf, type Period } from '../model/periods.ts'
import { categoryColour, categoryCounts, highestFirst, percentOf, sum, type Tally } from '../model/tallies.ts'
import { dayOfMonth, dotted, shortDayMonth, shortWeekday } from '../model/texts.ts'
import { zoomIn } from '../model/view-stack.ts'
import { HeroCard } from './hero-card.tsx'
import { DayNoteBox } from './note-box.tsx'
import { CountChips, ProgressBar, SummaryCard } from './summary-card.tsx'
import { UnpreparedAlert } from './unprepared-alert.tsx'

/** What the summaries of a week and of a month share. A card with nothing to say is left out. */

export function ToPrepareAlert({ tally: { toPrepare }, when }: { tally: Tally; when: string }) {
  const { today } = useShownCalendar()
  if (!toPrepare[0]) return null
  const { iso, x, q } = toPrepare[0]
  const day = iso === today ? 'hoy' : `${shortWeekday(iso)} ${dayOfMonth(iso)}`
  return (
    <UnpreparedAlert
      count={toPrepare.length}
      when={when}
      next={dotted(day, x.a, q.n)}
      onChoose={() => zoomIn(iso, 'd')}
    />
  )
}

export function PeriodHero({ tally, name }: { tally: Tally; name: string }) {
  const { slots, prepared, minutes, exercises, teams } = tally
  const share = `${percentOf(prepared, slots)} % preparadas`
  const average = Math.round(minutes / slots)
  return (
    <HeroCard
      tally={tally}
      label={`${name}: ${slots} sesiones, ${share}`}
      byTeam={teams.length > 1}
      figures={[
        [minutes ? hourMinuteText(minutes) : '–', 'entrenamiento'],
        [average ? hourMinuteText(average) : '–', 'media por sesión'],
      ]}
      preparedWords={share}
      footer={exercises ? counted(exercises, 'ejercicio', 'ejercicios') : ''}
    />
  )
}

export function TeamsCard({ tally: { teams } }: { tally: Tally }) {
  if (teams.length < 2) return null
  return (
    <SummaryCard gridEntry={['equipos', 'Equipos']} title="Equipos" note="sesiones · horas · preparadas">
      <ul className="summary-rows">
        {teams.map(({ team, slots, minutes, prepared }) => (
          <li key={team.id}>
            <p className="summary-line">
              <ColourDot colour={teamColour(team)} />
              <b>{team.n}</b>
            </p>
            <small>
              {dotted(
                counted(slots, 'sesión', 'sesiones'),
                minutes && hourMinuteText(minutes),
                `${prepared} de ${slots} preparadas`,
              )}
            </small>
            <ProgressBar percent={percentOf(prepared, slots)} colour={teamColour(team)} label={team.n} />
          </li>
        ))}
      </ul>
    </SummaryCard>
  )
}

export function CategoriesCard({ tally }: { tally: Tally }) {
  const counts = categoryCounts(tally.sessions)
  if (!counts.size) return null
  const all = sum([...counts], ([, count]) => count)
  return (
    <SummaryCard gridEntry={['cats', 'Categorías']} title="Categorías trabajadas" note="entrenamientos">
      <ul className="summary-rows">
        {highestFirst(counts, 8).map(([name, count]) => (
          <li key={name}>
            <p className="summary-line">
              <ColourDot colour={categoryColour(name)} />
              <b>{name}</b>{' '}
              <span>
                {count} · {percentOf(count, all)} %
              </span>
            </p>
            <ProgressBar percent={percentOf(count, all)} colour={categoryColour(name)} label={name} />
          </li>
        ))}
      </ul>
    </SummaryCard>
  )
}

export function MaterialCard({ title, totals }: { title: string; totals: ReadonlyMap<string, number> }) {
  if (!totals.size) return null
  return (
    <SummaryCard gridEntry={['material', 'Material']} title={title} note="máximo a la vez">
      <CountChips counts={highestFirst(totals, 12)} />
    </SummaryCard>
  )
}

export function Milestones({ markers }: { markers: readonly BoundaryMarker[] }) {
  const { calendar, today } = useShownCalendar()
  return (
    <ul className="summary-rows">
      {markers.map(({ team, id, w, iso, t }) => (
        <li key={`${team} ${id} ${w}`} className={classes('summary-milestone', iso < today && 'past')}>
          <span className="summary-figure">{shortDayMonth(iso)}</span> {dotted(t, !calendar.selected && team)}
        </li>
      ))}
    </ul>
  )
}

export function DaysOffCard({ period }: { period: Period }) {
  const { shown } = useShownCalendar().calendar
  const dates = datesOf(period).filter(date => isDayOff(shown, date))
  if (!dates.length) return null
  return (
    <SummaryCard gridEntry={['libres', 'Días libres']} title="Días libres" note={dates.length}>
      <ul className="summary-chips">
        {dates.map(date => (
          <li key={date}>{shortDayMonth(date)}</li>
        ))}
      </ul>
    </SummaryCard>
  )
}

interface ObjectiveCardProps {
  title: string
  /** Where the objective is stored. Unset while no team is chosen: then `hint` is shown instead of the box. */
  noteKey: string | undefined
  placeholder: string
  hint: string
}

export function ObjectiveCard({ title, noteKey, placeholder, hint }: ObjectiveCardProps) {
  return (
    <SummaryCard gridEntry={['obj', title]} title={title}>
      {noteKey ? (
        <DayNoteBox id={noteKey} label={title} placeholder={placeholder} />
      ) : (
        <p className="summary-hint">{hint}</p>
      )}
    </SummaryCard>
  )
}
