import { useRef, useState } from 'react'
import './season-stepper.css'
import { seasonLabel } from '../../core/time/seasons.ts'
import { classes } from '../base/classes.ts'
import { useOutsideClose } from '../base/outside-press.ts'
import { Button } from '../controls/button.tsx'
import { ListBox } from '../controls/list-box.tsx'
import { Modal } from '../dialogs/modal.tsx'
import { Icon } from '../pictures/icons.tsx'

interface SeasonStepperProps {
  /** A season: 2025-26. */
  value: string
  /** The season that is shown until another one is chosen, such as that of the chosen day. */
  auto: string
  onChange: (season: string) => void
}

export function SeasonStepper({ value, auto, onChange }: SeasonStepperProps) {
  const [open, setOpen] = useState<'list' | 'other'>()
  const container = useRef<HTMLDivElement>(null)
  const startYear = Number.parseInt(value.slice(0, 4), 10) || new Date().getFullYear()
  const close = () => setOpen(undefined)
  const choose = (season: string) => {
    close()
    onChange(season)
  }
  useOutsideClose(container, open === 'list', close)

  return (
    <div ref={container} className="tmw season-stepper">
      <button type="button" title="Temporada anterior" onClick={() => choose(seasonLabel(startYear - 1))}>
        <Icon k="cl" z={20} />
      </button>
      <button
        type="button"
        className="season-stepper-value"
        aria-live="polite"
        aria-label={`Temporada ${value}`}
        aria-haspopup="listbox"
        aria-expanded={open === 'list'}
        onClick={() => setOpen(open ? undefined : 'list')}
      >
        {value}
      </button>
      <button type="button" title="Temporada siguiente" onClick={() => choose(seasonLabel(startYear + 1))}>
        <Icon k="cr" z={20} />
      </button>
      {open === 'list' && (
        <ListBox label="Temporada" onLeave={close}>
          {[-1, 0, 1, 2].map(years => {
            const season = seasonLabel(startYear + years)
            return (
              <button
                key={season}
                type="button"
                role="option"
                aria-selected={season === value}
                className={classes(season === value && 'on')}
                onClick={() => choose(season)}
              >
                {season}
                {season === auto && ' · temporada de este día'}
              </button>
            )
          })}
          <button type="button" role="option" aria-selected={false} onClick={() => setOpen('other')}>
            Otra…
          </button>
        </ListBox>
      )}
      {open === 'other' && <OtherSeason onChoose={choose} onClose={close} />}
    </div>
  )
}

function OtherSeason({ onChoose, onClose }: { onChoose: (season: string) => void; onClose: () => void }) {
  const [year, setYear] = useState('')
  const accept = () => {
    if (Number(year) >= 1990 && Number(year) <= 2099) onChoose(seasonLabel(Number(year)))
  }
  return (
    <Modal onClose={onClose} avisa>
      <h3>Otra temporada</h3>
      <p className="svm">Escribe el año en que empieza (por ejemplo 2031 para la temporada 2031-32).</p>
      <input
        className="field-input season-stepper-input"
        aria-label="Año de inicio"
        inputMode="numeric"
        placeholder="2031"
        autoComplete="off"
        // biome-ignore lint/a11y/noAutofocus: the dialog asks for this one thing
        autoFocus
        value={year}
        onChange={event => setYear(event.target.value.replace(/\D/g, '').slice(0, 4))}
        onKeyDown={event => event.key === 'Enter' && accept()}
      />
      <Button tipo="acento" onClick={accept}>
        Aceptar
      </Button>
      <Button onClick={onClose}>Cancelar</Button>
    </Modal>
  )
}
