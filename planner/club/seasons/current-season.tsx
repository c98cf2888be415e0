import './current-season.css'
import { shortDateLabel } from '../../core/time/dates.ts'
import { seasonBounds } from '../../core/time/seasons.ts'
import { Badge } from '../../shell/controls/badge.tsx'
import { popWarning } from '../../shell/dialogs/toast.ts'
import { changeTeam } from '../base/team-edits.ts'
import { CardGroup, Note, Warning } from './card-parts.tsx'
import { DateRangeFields } from './date-range-fields.tsx'
import { outsideNote } from './mesocycles.ts'
import { savedTeam } from './saved-team.ts'
import { SeasonRangeSlider } from './season-range-slider.tsx'
import { clearMessage, type TeamEditing } from './team-editing.ts'

const DATE_LABELS = { a: ['Inicio', 'Inicio de temporada'], b: ['Fin', 'Fin de temporada'] } as const

/** The dates and days off of a team's current season. */
export function CurrentSeason({ team, edit }: TeamEditing) {
  const setDates = (start: string, end: string) =>
    edit(edited => {
      const [first, last] = seasonBounds(edited.t)
      Object.assign(edited, { ta: start || first, tb: end || last })
      clearMessage(edited, /temporada/i)
    })

  return (
    <>
      <CardGroup title="Temporada actual">
        <h4 className="season-label">
          {team.t} <Badge tono="ok">Actual</Badge>
        </h4>
        <SeasonRangeSlider key={team.t} start={team.ta} end={team.tb} onChange={setDates} />
      </CardGroup>
      <DateRangeFields a={team.ta} b={team.tb} labels={DATE_LABELS} onChange={setDates} />
      <Warning>{outsideNote(team)}</Warning>
      <CardGroup title="Días libres">
        <DaysOff team={team} edit={edit} />
      </CardGroup>
    </>
  )
}

function DaysOff({ team, edit }: TeamEditing) {
  // Saved at once, as in the calendar: the day off stays removed even if the card's changes are discarded.
  async function remove(date: string) {
    const drop = (from: { off?: string[] }): undefined => {
      from.off = from.off?.filter(day => day !== date)
    }
    edit(drop)
    const failure = await changeTeam(savedTeam(team)?.n ?? '', drop)
    if (failure) popWarning(failure)
  }

  if (!team.off?.length) return <Note>Sin días libres. Se marcan desde el calendario, tocando un día.</Note>
  return (
    <div className="team-chips">
      {team.off.map(date => (
        <button
          key={date}
          type="button"
          className="chip"
          title="Quitar este día libre"
          aria-label={`Quitar el día libre ${shortDateLabel(date)}`}
          onClick={() => remove(date)}
        >
          {shortDateLabel(date)} ×
        </button>
      ))}
    </div>
  )
}
