import { useState } from 'react'
import './move-bar.css'
import { MesocycleSwatches } from '../../club/base/colour-swatches.tsx'
import { formatDateDMY } from '../../core/time/dates.ts'
import type { Mesocycle } from '../../core/time/seasons.ts'
import { useBackStep } from '../../shell/base/use-back-step.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ColourDot } from '../../shell/controls/colour-dot.tsx'
import { DatePicker } from '../../shell/dates/date-picker.tsx'
import { popOutcome } from '../../shell/dialogs/toast.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import type { BoundaryMarker } from '../model/milestones.ts'
import { MesocycleName, mesocycleColour } from './mesocycle-dialogs.tsx'
import { endMove, openDialog, type PendingChange, usePageState } from './page-state.ts'
import { applyPendingChange, nameToStore, reopenMoveBar, saveMesocycle } from './season-actions.ts'
import { useShownCalendar } from './shown-calendar.ts'

/** Asks to which day the start or end of a season or mesocycle is moved, or on which day a new mesocycle ends. */
export function MoveBar() {
  const move = usePageState(state => state.move)
  const { teams } = useShownCalendar().calendar
  useBackStep(!!move, endMove)
  if (!move) return null
  return (
    <div className="move-bar" role="status">
      {move.k === 'new' ? (
        <p>
          Nuevo mesociclo <b>{move.n}</b> desde el {formatDateDMY(move.a)}: <b>toca el día</b> en que termina.
        </p>
      ) : (
        <p>
          Mover <b>{move.t}</b> ({formatDateDMY(move.iso)}): <b>toca el día</b> al que quieres moverlo.
        </p>
      )}
      <Tools
        move={move}
        mesocycle={
          move.k === 'ms'
            ? teams.find(({ n }) => n === move.team)?.ms.find(({ id }) => id === move.id)
            : undefined
        }
      />
    </div>
  )
}

function Tools({ move, mesocycle }: { move: PendingChange; mesocycle: Mesocycle | undefined }) {
  if (move.k === 'ms' && mesocycle)
    return <MesocycleTools key={move.id! + move.w} marker={move} mesocycle={mesocycle} />
  return (
    <div className="move-bar-tools">
      {move.k === 't' && (
        <span className="move-bar-chip">
          <ColourDot colour={move.c} />
          {move.team}
        </span>
      )}
      <ChooseDay move={move} />
      <Cancel />
    </div>
  )
}

/** A mesocycle is also renamed, recoloured and deleted here. */
function MesocycleTools({ marker, mesocycle }: { marker: BoundaryMarker; mesocycle: Mesocycle }) {
  const [typed, setTyped] = useState<string>()
  const [colour, setColour] = useState(mesocycleColour(mesocycle))
  const [showsPalette, setShowsPalette] = useState(false)
  const name = typed?.trim() ?? mesocycle.n
  const canConfirm = !!name && (name !== mesocycle.n || colour !== mesocycleColour(mesocycle))

  async function confirm() {
    if (!canConfirm) return
    endMove()
    const n = nameToStore(marker.team, { ...mesocycle, n: name })
    const failure = await saveMesocycle(marker.team, { ...mesocycle, n, c: colour })
    if (failure) reopenMoveBar(marker)
    popOutcome(failure, `Mesociclo «${n}» guardado`)
  }

  function remove() {
    endMove()
    openDialog({ k: 'mesocycle', team: marker.team, mesocycle, del: true })
  }

  return (
    <div className="move-bar-tools">
      <span className="move-bar-chip move-bar-mesocycle">
        <button
          type="button"
          {...labelProps('Cambiar color')}
          aria-expanded={showsPalette}
          onClick={() => setShowsPalette(!showsPalette)}
        >
          <ColourDot colour={colour} />
        </button>
        {typed === undefined ? (
          <button type="button" title="Cambiar nombre" onClick={() => setTyped(mesocycle.n)}>
            {mesocycle.n} ✎
          </button>
        ) : (
          <MesocycleName
            autoFocus
            value={typed}
            onChange={setTyped}
            onKeyDown={event => event.key === 'Enter' && confirm()}
          />
        )}
      </span>
      <ChooseDay move={marker} />
      <Button peligro {...labelProps('Quitar mesociclo')} onClick={remove}>
        <Icon k="tr" z={20} />
      </Button>
      <Button tipo="acento" {...labelProps('Confirmar cambio')} disabled={!canConfirm} onClick={confirm}>
        <Icon k="ck" z={20} />
        <span>Confirmar</span>
      </Button>
      <Cancel />
      {showsPalette && (
        <MesocycleSwatches
          value={colour}
          onChange={chosen => {
            setColour(chosen)
            setShowsPalette(false)
          }}
        />
      )}
    </div>
  )
}

function ChooseDay({ move }: { move: PendingChange }) {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <Button tipo="contorno" {...labelProps('Elegir día en el calendario')} onClick={() => setIsOpen(true)}>
        <Icon k="ca" z={20} />
        <span>Elegir día</span>
      </Button>
      {isOpen && (
        <DatePicker
          label="Elegir el día"
          a={move.k === 'new' ? move.a : move.iso}
          sinBorrar
          onSet={date => applyPendingChange(move, date)}
          onClose={() => setIsOpen(false)}
        />
      )}
    </>
  )
}

function Cancel() {
  return (
    <Button {...labelProps('Cancelar')} onClick={endMove}>
      <Icon k="x" z={20} />
      <span>Cancelar</span>
    </Button>
  )
}

/** The name of a button that shows only its icon on narrow screens. */
function labelProps(name: string) {
  return { 'aria-label': name, title: name }
}
