import { useStore } from 'zustand'
import { useShallow } from 'zustand/react/shallow'
import { isDataImage } from '../../../../common/image.ts'
import './session-header.css'
import { teamSlotsOnDate } from '../../../calendar/model/team-slots.ts'
import { seasonArchive } from '../../../club/base/season-archive.ts'
import { textOf } from '../../../core/base/stored.ts'
import { useFolderStore } from '../../../core/folders/folder-store.ts'
import { placesOfSession, useSessionStore } from '../../../core/sessions/session-store.ts'
import { useShownClub } from '../../../core/teams/club-services.ts'
import { useTeamStore, visibleTeams } from '../../../core/teams/team-store.ts'
import { seasonBounds } from '../../../core/time/seasons.ts'
import { teamFolderDateRange } from '../../../library/filing/chains.ts'
import { classes } from '../../../shell/base/classes.ts'
import { DateField, TeamDayPicker } from '../../../shell/dates/date-fields.tsx'
import type { HeaderSwitches } from '../../../shell/display/session-header-fields.ts'
import { clubFieldNames } from '../../../shell/display/session-texts.ts'
import { BrandTile } from '../../../shell/pictures/brand-logo.tsx'
import type { SessionController } from '../model/session-controller.ts'
import { filingTeam } from '../model/session-filing.ts'
import { noOwnSlot } from '../model/session-state.ts'
import { FieldCombobox, TeamCombobox, TimeInput } from './header-inputs.tsx'
import { changeTeamOrDate, chosenSlot, teamNames, teamTiesOf } from './header-rules.ts'
import { type HeaderFieldProps, MesocycleField, SeasonField } from './period-fields.tsx'

/** For whom, when and where the session is; `cab` says which of that the profile wants to see. */
export function SessionHeaderFields({ editor, cab }: { editor: SessionController; cab: HeaderSwitches }) {
  const { cur, ...header } = useStore(
    editor.copy.versions,
    useShallow(({ state: { blocks, title, ...rest } }) => rest),
  )
  const targetFolder = useStore(editor.screen, screen => screen.targetFolder)
  useFollowClub()

  const field: HeaderFieldProps = {
    ...teamTiesOf(cur, targetFolder),
    header,
    change: fields => editor.updateSessionState(state => ({ ...state, ...fields })),
  }
  const slot = chosenSlot(header)
  // Choosing a date also sets a team if there is none: the calendar of one team among several hides days without a team.
  const preferredTeam = header.pid ? '' : filingTeam({ team: textOf(editor.host.prefs?.team) })
  const dateTeam = header.team || filingTeam({ team: field.chain?.team ?? '' }) || preferredTeam

  return (
    <fieldset
      className={classes('editor-fields session-header', Object.values(cab).some(Boolean) && 'with-fields')}
      disabled={editor.host.readOnly}
    >
      <div className="session-header-row session-header-who">
        {cab.crest && <Crest />}
        {cab.team && <TeamField {...field} />}
      </div>
      <div className="session-header-row session-header-when">
        {cab.date && <DayField {...field} dateTeam={dateTeam} cur={cur} onPickPlace={editor.pickPlaceDate} />}
        {cab.time && (
          <TimeInput
            value={header.ts}
            auto={slot?.a ?? ''}
            slots={teamSlotsOnDate(header.team, header.date)}
            sj={header.sj}
            onPick={sj => field.change({ ...noOwnSlot, sj })}
            onChange={ts => field.change({ ts, te: '' })}
          />
        )}
      </div>
      <div className="session-header-row session-header-period">
        {cab.season && <SeasonField {...field} />}
        {cab.meso && <MesocycleField {...field} />}
        {cab.camp && (
          <FieldCombobox
            value={header.fc}
            auto={slot?.c ?? ''}
            names={clubFieldNames()}
            onChange={fc => field.change({ fc })}
          />
        )}
      </div>
    </fieldset>
  )
}

/** Renders the header again when a store changes that its rules read. */
function useFollowClub(): void {
  useTeamStore(visibleTeams)
  useStore(seasonArchive)
  useShownClub(club => club.info)
  useFolderStore(folders => folders.fd)
  useFolderStore(folders => folders.fm)
  useSessionStore(sessions => sessions.places)
}

function Crest() {
  const logo = useShownClub(({ identity }) => identity?.logo)
  const name = useShownClub(({ identity }) => identity?.name)
  if (!isDataImage(logo)) return <BrandTile size={40} />
  return <img className="header-crest" src={logo} alt={`Escudo de ${name || 'tu club'}`} />
}

function TeamField({ header, isPlaced, chain, change }: HeaderFieldProps) {
  if (isPlaced || chain) return <p className="header-team">{isPlaced ? header.team : chain?.team}</p>
  return (
    <TeamCombobox
      value={header.team}
      names={teamNames()}
      onChange={team => change(changeTeamOrDate(team, header.date))}
    />
  )
}

interface DayFieldProps extends HeaderFieldProps {
  /** The team that a chosen date is for. */
  dateTeam: string
  cur: string
  onPickPlace: (placeId: string) => void
}

function DayField({ header, dateTeam, chain, change, cur, onPickPlace }: DayFieldProps) {
  const { team, date, ses, mes } = header
  const days = cur && team ? placesOfSession(cur).filter(place => place.team === team) : []
  const range = teamFolderDateRange(
    chain && { team: chain.team, ses: ses || chain.ses, mes: mes || chain.mes },
  )

  if (days.length > 1)
    return (
      <TeamDayPicker
        value={date}
        days={days}
        min={range?.[0]}
        max={range?.[1]}
        onPick={onPickPlace}
        // With an empty `pid`, the save adds this day to the others.
        onOther={date => change({ ...changeTeamOrDate(team, date), ...noOwnSlot, pid: '' })}
      />
    )
  const [min, max] = range ?? (ses ? seasonBounds(ses) : [])
  return (
    <div className="header-date">
      <DateField
        value={date}
        ph="Fecha"
        min={min}
        max={max}
        // Without a date, season and mesocycle are the folder's again: if they were empty, the save would move the session.
        onChange={date => change({ ...changeTeamOrDate(date ? dateTeam : team, date), ...(!date && chain) })}
      />
    </div>
  )
}
