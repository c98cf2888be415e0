import {
  CalendarArrowDown,
  CalendarX,
  Copy,
  Dumbbell,
  Flag,
  type IconNode,
  Pencil,
  Plus,
  Trash,
} from 'lucide'
import type { CSSProperties, ReactNode } from 'react'
import './day-menu.css'
import { useApp } from '../../core/profile/context.ts'
import { MAX_MESOCYCLES, type Team } from '../../core/teams/team-model.ts'
import { addDays, capitalize } from '../../core/time/dates.ts'
import { mesocyclesAt } from '../../core/time/seasons.ts'
import { classes } from '../../shell/base/classes.ts'
import { Button } from '../../shell/controls/button.tsx'
import { colourStyle } from '../../shell/controls/colour-dot.tsx'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { SvgIcon } from '../../shell/pictures/icons.tsx'
import { type BoundaryMarker, isDayOff, mesocycleMarker, seasonMarker } from '../model/milestones.ts'
import { contains } from '../model/periods.ts'
import { weekdayAndDate } from '../model/texts.ts'
import { mesocycleColour } from './mesocycle-dialogs.tsx'
import { closeDialog, closing, openDialog, type TeamDay } from './page-state.ts'
import { markDayOff, requestBoundaryMove, unmarkDayOff } from './season-actions.ts'
import { SeasonTimeline } from './season-timeline.tsx'
import { copyDayPlacements, dayPlaces } from './session-actions.ts'
import { useShownCalendar } from './shown-calendar.ts'

/** What a long press on a day opens. */
export function DayMenu({ day }: { day: TeamDay }) {
  const { teams } = useShownCalendar().calendar
  const team = teams.find(({ n }) => n === day.team)
  const change = (part: Partial<TeamDay>) => openDialog({ k: 'dayMenu', day: { ...day, ...part } })
  return (
    <Modal onClose={closeDialog} cls="day-menu">
      <h3>{capitalize(weekdayAndDate(day.iso))}</h3>
      {teams.length > 1 && (
        <RadioGroup clase="day-menu-teams" etiqueta="Equipo">
          {teams.map(({ id, n }) => (
            <RadioButton key={id} clase="chip" on={n === day.team} onClick={() => change({ team: n })}>
              {n}
            </RadioButton>
          ))}
        </RadioGroup>
      )}
      {team ? (
        <DayMenuRows team={team} date={day.iso} onDate={iso => change({ iso })}>
          <Tile icon={Dumbbell} onClick={() => openDialog({ k: 'add', spot: { ...day, x: true } })}>
            Suelto
          </Tile>
        </DayMenuRows>
      ) : (
        <p className="svm">Elige un equipo para cambiar sus fechas.</p>
      )}
      <Button onClick={closeDialog}>Cancelar</Button>
    </Modal>
  )
}

interface DayMenuRowsProps {
  team: Team
  date: string
  /** Called when the pin on the season's timeline is moved. */
  onDate: (date: string) => void
  /** Further tiles for the row "Este día". */
  children?: ReactNode
}

/** What can be done with one team on one date. */
export function DayMenuRows({ team, date, onDate, children }: DayMenuRowsProps) {
  const day = { team: team.n, iso: date }
  const hasRoom = contains({ a: team.ta, b: team.tb }, date) && team.ms.length < MAX_MESOCYCLES
  return (
    <>
      {team.ta && team.tb && <SeasonTimeline team={team} date={date} onDate={onDate} />}
      <Row name="Temporada" note={team.t} kind="season">
        <MoveTile marker={seasonMarker(team, 'a')} to={date} />
        <MoveTile marker={seasonMarker(team, 'b')} to={date} />
        {hasRoom && (
          <Tile icon={Plus} onClick={() => openDialog({ k: 'newMesocycle', day })}>
            Nuevo
          </Tile>
        )}
      </Row>
      {mesocyclesAt(team, date).map(mesocycle => (
        <Row
          key={mesocycle.id}
          name={mesocycle.n}
          note="mesociclo"
          kind="mesocycle"
          style={colourStyle(mesocycleColour(mesocycle))}
        >
          <MoveTile marker={mesocycleMarker(team, mesocycle, 'a')} to={date} />
          <MoveTile marker={mesocycleMarker(team, mesocycle, 'b')} to={date} />
          <Tile icon={Pencil} onClick={() => openDialog({ k: 'mesocycle', team: team.n, mesocycle })}>
            Editar
          </Tile>
        </Row>
      ))}
      <Row name="Este día" kind="day">
        {children}
        <DayTiles day={day} isOff={isDayOff([team], date)} />
      </Row>
    </>
  )
}

function DayTiles({ day, isOff }: { day: TeamDay; isOff: boolean }) {
  const app = useApp()
  const hasSessions = dayPlaces(day).length > 0

  function toggleDayOff() {
    if (isOff) void unmarkDayOff(day)
    else if (hasSessions) openDialog({ k: 'dayOff', day })
    else void markDayOff(app, day)
  }

  return (
    <>
      <Tile icon={CalendarX} onClick={closing(toggleDayOff)}>
        {isOff ? 'Quitar libre' : 'Día libre'}
      </Tile>
      {hasSessions && (
        <>
          <Tile icon={Copy} onClick={() => openDialog({ k: 'copy', day })}>
            Copiar a…
          </Tile>
          <Tile
            icon={CalendarArrowDown}
            onClick={closing(() => copyDayPlacements(app, day, addDays(day.iso, 1)))}
          >
            Al día siguiente
          </Tile>
          <Tile icon={Trash} onClick={() => openDialog({ k: 'clear', day })}>
            Quitar
          </Tile>
        </>
      )}
    </>
  )
}

interface RowProps {
  name: string
  note?: string
  kind: 'season' | 'mesocycle' | 'day'
  style?: CSSProperties
  children: ReactNode
}

function Row({ name, note, kind, style, children }: RowProps) {
  return (
    <fieldset className={classes('day-row', `day-row-${kind}`)} style={style} aria-label={name}>
      <p>
        <b>{name}</b> {note && <small>{note}</small>}
      </p>
      <div>{children}</div>
    </fieldset>
  )
}

const CHEQUERED_FLAG: IconNode = [
  ['path', { d: 'M4 22V3h16v12H4' }],
  ['path', { d: 'M4 3h5.3v6H4zM14.7 3H20v6h-5.3zM9.3 9h5.4v6H9.3z', fill: 'currentColor', stroke: 'none' }],
]

/** Moves a start or an end to the date. If it is there already, an empty element keeps the tile's place. */
function MoveTile({ marker, to }: { marker: BoundaryMarker; to: string }) {
  if (marker.iso === to) return <span />
  return (
    <Tile
      icon={marker.w === 'a' ? Flag : CHEQUERED_FLAG}
      onClick={closing(() => requestBoundaryMove(marker, to))}
    >
      {marker.w === 'a' ? 'Empieza' : 'Termina'}
    </Tile>
  )
}

function Tile({ icon, onClick, children }: { icon: IconNode; onClick: () => void; children: ReactNode }) {
  return (
    <button type="button" className="day-row-tile" onClick={onClick}>
      <SvgIcon d={icon} size={20} />
      {children}
    </button>
  )
}
