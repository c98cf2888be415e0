import { useRef, useState } from 'react'
import { MAX_MESOCYCLES } from '../../core/teams/team-model.ts'
import { todayIso } from '../../core/time/dates.ts'
import type { Mesocycle, Season } from '../../core/time/seasons.ts'
import type { FolderRemoval } from '../../library/filing/removal-choices.ts'
import { Badge } from '../../shell/controls/badge.tsx'
import { Button } from '../../shell/controls/button.tsx'
import { ColourDot } from '../../shell/controls/colour-dot.tsx'
import { EmptyBox } from '../../shell/controls/placeholders.tsx'
import { deleteMesocycle, mesocycleName } from '../base/season-rules.ts'
import { IconButton } from '../controls/buttons.tsx'
import { CardGroup, Warning } from './card-parts.tsx'
import { DeleteMesocycleDialog } from './delete-dialogs.tsx'
import { type LeaveForm, MesocycleForm } from './mesocycle-form.tsx'
import { MesocycleTimeline } from './mesocycle-timeline.tsx'
import { addMesocycle, byStart, hasDates, overlapNotes, ownSlotsText } from './mesocycles.ts'
import { longSpan } from './season-texts.ts'
import { clearMessage, type TeamEditing } from './team-editing.ts'

interface MesocyclesTabProps extends TeamEditing {
  onTimetable: (cycleId: string) => void
  /** What is to become of a deleted mesocycle's folder. */
  onFolderChoice: (cycleId: string, choice: FolderRemoval) => void
}

export function MesocyclesTab({ team, edit, onTimetable, onFolderChoice }: MesocyclesTabProps) {
  const [deleting, setDeleting] = useState<Mesocycle>()
  const leaveForm = useRef<LeaveForm>(null)
  const open = team.ms[team.sh ?? -1]
  const dated = team.ms.filter(hasDates)

  function openForm(id: string) {
    const show = () =>
      edit(edited => Object.assign(edited, { sh: edited.ms.findIndex(cycle => cycle.id === id) }))
    if (leaveForm.current) leaveForm.current(show)
    else show()
  }

  const setDates = (a: string, b: string) =>
    edit(edited => {
      Object.assign(edited.ms[edited.sh!]!, { a, b })
      clearMessage(edited, /mesociclo/i)
    })

  function remove(cycle: Mesocycle, choice: FolderRemoval) {
    setDeleting(undefined)
    onFolderChoice(cycle.id, choice)
    edit(edited => {
      edited.sh = undefined
      deleteMesocycle(edited, cycle)
    })
  }

  return (
    <>
      {dated.length > 0 && (
        <CardGroup title="Mesociclos de la temporada">
          <MesocycleTimeline
            start={team.ta}
            end={team.tb}
            cycles={dated}
            open={open?.id}
            onOpen={openForm}
            onMove={setDates}
          />
        </CardGroup>
      )}
      {open ? (
        <MesocycleForm
          key={open.id}
          ref={leaveForm}
          team={team}
          edit={edit}
          cycle={open}
          onDates={setDates}
          onDelete={() => setDeleting(open)}
          onTimetable={() => onTimetable(open.id)}
        />
      ) : (
        <MesocycleList team={team} onEdit={openForm} onDelete={setDeleting} />
      )}
      {overlapNotes(team).map((note, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a drag rewrites a note, but must not replace its element
        <Warning key={place}>{note}</Warning>
      ))}
      {!open && team.ms.length < MAX_MESOCYCLES && (
        <Button tipo="contorno" onClick={() => edit(addMesocycle)}>
          + Añadir mesociclo
        </Button>
      )}
      {deleting && (
        <DeleteMesocycleDialog
          team={team}
          cycle={deleting}
          onConfirm={choice => remove(deleting, choice)}
          onClose={() => setDeleting(undefined)}
        />
      )}
    </>
  )
}

interface MesocycleListProps {
  team: Season
  onEdit: (id: string) => void
  onDelete: (cycle: Mesocycle) => void
}

function MesocycleList({ team, onEdit, onDelete }: MesocycleListProps) {
  if (!team.ms.length)
    return (
      <EmptyBox k="bf">
        Todavía no hay mesociclos. Un mesociclo es un bloque de la temporada con nombre y fechas, por ejemplo
        «1ª vuelta».
      </EmptyBox>
    )
  const today = todayIso()
  return (
    <ul className="team-rows" aria-label="Lista de mesociclos">
      {byStart(team.ms).map(cycle => {
        const name = mesocycleName(cycle)
        const isDated = hasDates(cycle)
        return (
          <li key={cycle.id}>
            <ColourDot colour={cycle.c} />
            <span className="team-row-text">
              <b>{name}</b>
              {isDated && cycle.a <= today && today <= cycle.b && <Badge tono="accent">Ahora</Badge>}
              <small>
                {isDated ? longSpan(cycle.a, cycle.b) : 'Sin fechas'} ·{' '}
                {cycle.gen ? 'sesiones de toda la temporada' : ownSlotsText(team, cycle)}
              </small>
            </span>
            <Button aria-label={`Editar ${name}`} onClick={() => onEdit(cycle.id)}>
              Editar
            </Button>
            <IconButton k="tr" label={`Eliminar ${name}`} title="Eliminar" onClick={() => onDelete(cycle)} />
          </li>
        )
      })}
    </ul>
  )
}
