import { CalendarRange, Clock, Flag, Shield } from 'lucide'
import { type CSSProperties, useEffect, useState } from 'react'
import './team-editor-card.css'
import { sameJson } from '../../core/base/same-json.ts'
import { glide } from '../../shell/base/screen.ts'
import { ColourDot } from '../../shell/controls/colour-dot.tsx'
import { ErrorLine } from '../../shell/controls/field.tsx'
import { Tabs } from '../../shell/controls/tabs.tsx'
import { useUnsavedGuard } from '../../shell/dialogs/edit-guard.tsx'
import { FloatingOkCancel } from '../../shell/dialogs/floating-ok-cancel.tsx'
import { teamColour } from '../../shell/display/folder-look.ts'
import { type IconNode, SvgIcon } from '../../shell/pictures/icons.tsx'
import { type DraftTeam, seenTeam, withoutCard } from '../base/club-draft.ts'
import { Note } from '../seasons/card-parts.tsx'
import { CurrentSeason } from '../seasons/current-season.tsx'
import { useFolderChoices } from '../seasons/folder-choices.ts'
import { MesocyclesTab } from '../seasons/mesocycles-tab.tsx'
import { SeasonsSection } from '../seasons/seasons-section.tsx'
import type { TeamEditing } from '../seasons/team-editing.ts'
import { TimetableTab } from '../seasons/timetable-tab.tsx'
import { RemoveTeamButton } from './remove-team.tsx'
import {
  acceptTeamCard,
  changeSeason,
  discardTeamCard,
  editDraftTeam,
  type TeamTab,
  tabForError,
} from './team-cards.ts'
import { TeamDataTab } from './team-data-tab.tsx'

const TABS: Record<TeamTab, { icon: IconNode; title: string; text: string }> = {
  datos: { icon: Shield, title: 'Datos', text: 'Nombre, modalidad, porteros y color.' },
  temp: {
    icon: CalendarRange,
    title: 'Temporada',
    text: 'Las fechas de la temporada actual, las anteriores y los días libres.',
  },
  meso: { icon: Flag, title: 'Mesociclos', text: 'Bloques de la temporada con nombre y fechas.' },
  hor: {
    icon: Clock,
    title: 'Horarios',
    text: 'Los días y horas de entrenamiento. Cada grupo dice cuándo vale.',
  },
}

/** The height in pixels that the card's title, its tabs and the first field need above the floating buttons. */
const LEAST_ROOM_PX = 480

interface TeamEditorCardProps {
  team: DraftTeam
  index: number
  /** The names of the club's practice fields. */
  fields: readonly string[]
  /** Set if the calendar has opened this card, which then shows its seasons first. */
  request: { readonly newSeason: boolean } | undefined
}

export function TeamEditorCard({ team, index, fields, request }: TeamEditorCardProps) {
  const [opened] = useState(team)
  const [tab, setTab] = useState<TeamTab>(request ? 'temp' : tabForError(team.err ?? ''))
  const [firstGroup, setFirstGroup] = useState<string>()
  const [startsSeason, setStartsSeason] = useState(!!request?.newSeason)
  const chooseForFolder = useFolderChoices(team.id)
  const editing: TeamEditing = { team, edit: change => editDraftTeam(index, change) }
  // The form of a mesocycle has buttons of its own, and asks about unsaved changes itself.
  const hasForm = tab === 'meso' && !!team.ms[team.sh ?? -1]
  const name = team.n.trim() || (team.g ? 'Grupo nuevo' : 'Equipo nuevo')

  function changed(): boolean {
    return !sameJson(contentOf(team), contentOf(seenTeam(team) ?? opened))
  }

  function showTab(shown: TeamTab, group?: string) {
    setTab(shown)
    setFirstGroup(group)
  }

  function accept(): boolean {
    const message = acceptTeamCard(index)
    if (message) showTab(tabForError(message))
    return !message
  }

  const { zona, aviso, salir } = useUnsavedGuard<HTMLElement>({
    activo: !hasForm,
    cambiado: changed,
    guardar: accept,
    descartar: discardTeamCard,
    que: `«${name}»`,
  })

  // The pressed row of the list is gone, so the card takes the focus, unless the name field of a new team already has it.
  useEffect(() => {
    if (document.activeElement === document.body) zona.current!.focus({ preventScroll: true })
  }, [zona])

  // Scrolls to the card's top if that is out of sight, as it may be after the card has opened or another tab was chosen. On
  // a small screen, the top may also lie so low that the floating buttons cover the little that shows.
  useEffect(() => {
    const group =
      tab === 'hor' && firstGroup && zona.current!.querySelector('.timetable-group:has(.slot-list)')
    const shown = group || zona.current!
    const isAskedFor = group || (request && tab === 'temp')
    const { top } = shown.getBoundingClientRect()
    if (isAskedFor || top < 0 || window.innerHeight - top < LEAST_ROOM_PX)
      shown.scrollIntoView({ block: 'start', behavior: glide() })
  }, [zona, request, tab, firstGroup])

  return (
    <article
      ref={zona}
      className="team-card"
      tabIndex={-1}
      aria-label={name}
      style={{ '--team': teamColour(team) } as CSSProperties}
    >
      <header>
        <ColourDot colour={teamColour(team)} />
        <h4>
          {name} {team.m && <small>{team.m}</small>}
        </h4>
        <RemoveTeamButton team={team} index={index} />
      </header>
      <Tabs etiqueta="Apartados del equipo" pestanas={tabLabels(team)} actual={tab} onCambia={showTab} />
      <div className="team-card-panel team-stack" role="tabpanel" aria-label={TABS[tab].title}>
        <div>
          <h4>{tab === 'datos' ? 'Datos del equipo' : TABS[tab].title}</h4>
          <Note>{TABS[tab].text}</Note>
        </div>
        {tab === 'datos' && <TeamDataTab {...editing} leave={salir} />}
        {tab === 'temp' && (
          <>
            <CurrentSeason {...editing} />
            <SeasonsSection
              {...editing}
              starting={startsSeason}
              onStarting={setStartsSeason}
              onSeason={season => changeSeason(index, season)}
            />
          </>
        )}
        {tab === 'meso' && (
          <MesocyclesTab
            {...editing}
            onTimetable={id => showTab('hor', id)}
            onFolderChoice={chooseForFolder}
          />
        )}
        {tab === 'hor' && <TimetableTab {...editing} fields={fields} first={firstGroup} />}
      </div>
      <ErrorLine>{team.err}</ErrorLine>
      {!hasForm && (
        <FloatingOkCancel
          ok={opened.n ? 'Guardar equipo' : 'Crear equipo'}
          cambiado={changed}
          onOk={accept}
          onCancel={discardTeamCard}
        />
      )}
      {aviso}
    </article>
  )
}

function tabLabels({ ms, s }: DraftTeam) {
  const counts = { datos: 0, temp: 0, meso: ms.length, hor: s.length }
  return (Object.keys(TABS) as TeamTab[]).map(tab => {
    const label = (
      <>
        <SvgIcon d={TABS[tab].icon} size={21} />
        <span>{TABS[tab].title}</span> {counts[tab] > 0 && <small>{counts[tab]}</small>}
      </>
    )
    return [tab, label] as const
  })
}

/** Without the days off, which don't count as changes of the card: removing one is saved at once. */
function contentOf(team: DraftTeam): object {
  return { ...withoutCard(team), off: undefined }
}
