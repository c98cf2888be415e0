import './day-summary.css'
import { goalKey } from '../../core/agenda/week-goals.ts'
import { counted } from '../../core/base/text.ts'
import { hourMinuteText } from '../../core/time/dates.ts'
import { useShownCalendar } from '../actions/shown-calendar.ts'
import type { DaySlot } from '../model/days.ts'
import { useMaterialTotals } from '../model/materials.ts'
import { periodOf } from '../model/periods.ts'
import { type Tally, tally } from '../model/tallies.ts'
import { dotted, shortDayMonth } from '../model/texts.ts'
import { HeroCard } from './hero-card.tsx'
import { DayNoteBox, useNote } from './note-box.tsx'
import { CountChips, NoSessionsCard, SummaryCard } from './summary-card.tsx'
import { UnpreparedAlert } from './unprepared-alert.tsx'

export function DaySummary({ date, onShowSlot }: { date: string; onShowSlot: (slot: DaySlot) => void }) {
  const { calendar, today } = useShownCalendar()
  const figures = tally(calendar, periodOf('d', date), today)
  const { slots, sessions, prepared, minutes, exercises, toPrepare } = figures
  const [next] = toPrepare
  return (
    <section className="day-summary" aria-label="Resumen del día">
      {next && (
        <UnpreparedAlert
          count={toPrepare.length}
          when={date === today ? 'hoy' : `el ${shortDayMonth(date)}`}
          next={dotted(next.x.a, next.q.n)}
          onChoose={() => onShowSlot(next)}
        />
      )}
      {slots ? (
        <HeroCard
          tally={figures}
          label={`Día: ${counted(slots, 'sesión', 'sesiones')}, ${prepared} preparadas`}
          byTeam
          figures={[
            [minutes ? hourMinuteText(minutes) : '–', 'entrenamiento'],
            [exercises || '–', exercises === 1 ? 'ejercicio' : 'ejercicios'],
          ]}
          preparedWords="preparadas"
        />
      ) : (
        !sessions.length && <NoSessionsCard>Ninguna sesión este día.</NoSessionsCard>
      )}
      <DayMaterial tally={figures} />
      {calendar.selected && <DayNoteCard id={goalKey(`dn|${calendar.selected.n}`, date)} />}
    </section>
  )
}

function DayMaterial({ tally }: { tally: Tally }) {
  const { totals, pending } = useMaterialTotals(tally.sessions)
  return (
    <SummaryCard title="Material del día" note="máximo a la vez">
      {totals.size ? (
        <CountChips counts={[...totals].sort(([one], [other]) => one.localeCompare(other, 'es'))} />
      ) : (
        <p className="summary-hint">
          {pending ? 'Calculando…' : 'Ningún entrenamiento de este día tiene material indicado.'}
        </p>
      )}
    </SummaryCard>
  )
}

function DayNoteCard({ id }: { id: string }) {
  return (
    <SummaryCard title="Nota del día" closed={!useNote(id).trim()}>
      <DayNoteBox id={id} label="Nota del día" placeholder="Ej. Llevar petos, usar el campo 2…" />
    </SummaryCard>
  )
}
