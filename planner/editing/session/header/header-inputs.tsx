import { Clock } from 'lucide'
import { useState } from 'react'
import type { TeamSlotOption } from '../../../calendar/model/team-slots.ts'
import { timeBeingTyped, typedTime } from '../../../club/base/times.ts'
import { Icon, SvgIcon } from '../../../shell/pictures/icons.tsx'
import { keepFocus, namesHolding, useSuggestions } from './suggestions.tsx'

interface InputProps {
  value: string
  onChange: (value: string) => void
}

/** The field for the team: one of the club's, or any other name. */
export function TeamCombobox({ value, names, onChange }: InputProps & { names: readonly string[] }) {
  const [hasTyped, setHasTyped] = useState(false)
  const { box, input, list, show, takeKey } = useSuggestions(
    'Equipos del club',
    namesHolding(names, hasTyped ? value : '').map(name => ({
      text: name,
      isChosen: name === value,
      choose: () => onChange(name),
    })),
  )

  return (
    <div ref={box} className="tmw header-team">
      <input
        {...input}
        aria-label="Nombre del equipo"
        placeholder="Nombre del equipo"
        value={value}
        onChange={event => {
          setHasTyped(true)
          show(true)
          onChange(event.target.value)
        }}
        onKeyDown={event => !takeKey(event) && event.key === 'Enter' && show(false)}
        onBlur={() => {
          setHasTyped(false)
          show(false)
        }}
      />
      {list}
    </div>
  )
}

interface FieldComboboxProps extends InputProps {
  /** The slot's practice field, which applies while the session has none of its own. */
  auto: string
  names: readonly string[]
}

export function FieldCombobox({ value, auto, names, onChange }: FieldComboboxProps) {
  const [typed, setTyped] = useState<string>()
  const shown = typed ?? (value || auto)
  const { box, input, list, show, takeKey } = useSuggestions(
    'Campos del club',
    namesHolding(names, typed).map(name => ({
      text: name,
      isChosen: name === shown,
      choose: () => commit(name),
    })),
  )

  function commit(name: string) {
    setTyped(undefined)
    onChange(name === auto ? '' : name)
  }

  return (
    <div ref={box} className="tmw header-input header-field">
      <Icon k="pn" z={19} />
      <input
        {...input}
        aria-label="Campo del entrenamiento"
        placeholder="Campo"
        maxLength={60}
        value={shown}
        onChange={event => {
          setTyped(event.target.value)
          show(true)
        }}
        onKeyDown={event => {
          if (takeKey(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return
          event.stopPropagation()
          event.currentTarget.blur()
        }}
        onBlur={() => {
          show(false)
          if (typed !== undefined) commit(typed.trim())
        }}
      />
      {list}
    </div>
  )
}

interface TimeInputProps extends InputProps {
  /** The slot's start, which applies while the session has none of its own. */
  auto: string
  /** The day's slots. */
  slots: readonly TeamSlotOption[]
  /** The index of the chosen slot; empty for the first one. */
  sj: string
  onPick: (sj: string) => void
}

export function TimeInput({ value, auto, slots, sj, onPick, onChange }: TimeInputProps) {
  const [typed, setTyped] = useState<string>()
  const { box, input, list, isOpen, show, takeKey } = useSuggestions(
    'Sesiones del día',
    slots.map(({ j, t }, index) => ({
      text: t,
      isChosen: sj ? String(j) === sj : index === 0,
      choose() {
        setTyped(undefined)
        onPick(String(j))
      },
    })),
  )

  function commit() {
    const time = typed === undefined ? undefined : typedTime(typed)
    if (time !== undefined) onChange(time === auto ? '' : time)
    setTyped(undefined)
    show(false)
  }

  return (
    <div ref={box} className="tmw header-input header-time">
      <SvgIcon d={Clock} size={20} />
      <input
        {...input}
        aria-label="Hora"
        placeholder="Hora"
        inputMode="numeric"
        maxLength={5}
        value={typed ?? (value || auto)}
        onChange={event => setTyped(timeBeingTyped(event.target.value))}
        onKeyDown={event => !takeKey(event) && event.key === 'Enter' && event.currentTarget.blur()}
        onBlur={commit}
      />
      {slots.length > 0 && (
        <button
          type="button"
          aria-label="Elegir sesión"
          aria-expanded={isOpen}
          onMouseDown={keepFocus}
          onClick={() => show(!isOpen)}
        >
          <Icon k="cd" z={20} />
        </button>
      )}
      {list}
    </div>
  )
}
