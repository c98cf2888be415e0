import { type ComponentProps, useState } from 'react'
import './mesocycle-dialogs.css'
import { MesocycleSwatches } from '../../club/base/colour-swatches.tsx'
import { mesocycleColors } from '../../core/teams/team-model.ts'
import { formatDateDMY } from '../../core/time/dates.ts'
import { type Mesocycle, seasonPhases } from '../../core/time/seasons.ts'
import { Button } from '../../shell/controls/button.tsx'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { popOutcome } from '../../shell/dialogs/toast.ts'
import { beginMove, closeDialog, closing, type TeamDay } from './page-state.ts'
import { nameToStore, removeMesocycle, saveMesocycle } from './season-actions.ts'
import { useShownCalendar } from './shown-calendar.ts'

export function NewMesocycleDialog({ day: { team, iso } }: { day: TeamDay }) {
  const others = useShownCalendar().calendar.teams.find(({ n }) => n === team)?.ms ?? []
  const proposed = seasonPhases.filter(phase => !others.some(({ n }) => n === phase))
  const [name, setName] = useState(proposed[0] ?? '')
  const [colour, setColour] = useState<string>(mesocycleColors[others.length % mesocycleColors.length]!)
  return (
    <Modal onClose={closeDialog} cls="mesocycle-dialog" avisa>
      <h3>Nuevo mesociclo</h3>
      <p className="svm">
        {team} · empieza el {formatDateDMY(iso)}. Ahora el nombre y el color; después tocas el día en que
        termina.
      </p>
      <MesocycleName value={name} onChange={setName} placeholder="Ej. 1ª vuelta" />
      {proposed.length > 0 && (
        <RadioGroup clase="mesocycle-dialog-names" etiqueta="Nombres propuestos">
          {proposed.map(phase => (
            <RadioButton key={phase} clase="chip" on={phase === name} onClick={() => setName(phase)}>
              {phase}
            </RadioButton>
          ))}
        </RadioGroup>
      )}
      <Palette value={colour} onChange={setColour} />
      <div className="nmbtns">
        <Button
          tipo="acento"
          disabled={!name.trim()}
          onClick={() => beginMove({ k: 'new', team, a: iso, n: name.trim(), c: colour })}
        >
          Siguiente: elegir el día final
        </Button>
        <Button onClick={closeDialog}>Cancelar</Button>
      </div>
    </Modal>
  )
}

interface EditMesocycleProps {
  team: string
  mesocycle: Mesocycle
  /** Opens on the question whether to delete the mesocycle. */
  del?: boolean
}

export function EditMesocycleDialog({ team, mesocycle, del = false }: EditMesocycleProps) {
  const [name, setName] = useState(mesocycle.n)
  const [colour, setColour] = useState(mesocycleColour(mesocycle))
  const [isDeleting, setIsDeleting] = useState(del)

  async function save() {
    const n = nameToStore(team, { ...mesocycle, n: name })
    const done = n === name.trim() ? 'Mesociclo guardado' : `Mesociclo «${n}» guardado`
    popOutcome(await saveMesocycle(team, { ...mesocycle, n, c: colour }), done)
  }

  if (isDeleting)
    return (
      <Modal key="delete" onClose={closeDialog}>
        <h3>Quitar mesociclo</h3>
        <p className="svm">Se eliminará «{mesocycle.n}» con sus horarios. Los entrenamientos no se borran.</p>
        <div className="nmbtns">
          <Button tipo="acento" peligro onClick={closing(() => removeMesocycle(team, mesocycle))}>
            Sí, eliminar
          </Button>
          <Button onClick={() => setIsDeleting(false)}>No, volver</Button>
        </div>
      </Modal>
    )
  const hasChanges = () => name !== mesocycle.n || colour !== mesocycleColour(mesocycle)
  return (
    <Modal onClose={closeDialog} cls="mesocycle-dialog" avisa={hasChanges}>
      <h3>Editar mesociclo</h3>
      <MesocycleName value={name} onChange={setName} />
      <Palette value={colour} onChange={setColour} />
      <div className="nmbtns">
        <Button tipo="acento" disabled={!name.trim()} onClick={closing(save)}>
          Guardar
        </Button>
      </div>
      <div className="nmbtns">
        <Button tipo="contorno" onClick={() => setIsDeleting(true)}>
          Quitar mesociclo
        </Button>
        <Button onClick={closeDialog}>Cancelar</Button>
      </div>
    </Modal>
  )
}

export function mesocycleColour({ c }: Mesocycle): string {
  return c || mesocycleColors[0]
}

interface ValueProps {
  value: string
  onChange: (value: string) => void
}

type MesocycleNameProps = ValueProps &
  Pick<ComponentProps<'input'>, 'placeholder' | 'autoFocus' | 'onKeyDown'>

export function MesocycleName({ onChange, ...input }: MesocycleNameProps) {
  return (
    <input
      {...input}
      className="field-input"
      aria-label="Nombre del mesociclo"
      maxLength={30}
      onChange={event => onChange(event.target.value)}
    />
  )
}

function Palette(props: ValueProps) {
  return (
    <>
      <p className="mesocycle-dialog-label">Color en el calendario</p>
      <MesocycleSwatches {...props} />
    </>
  )
}
