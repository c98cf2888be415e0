import type { ReactNode } from 'react'
import './choices.css'
import { classes } from '../base/classes.ts'
import { RadioButton, RadioGroup } from '../controls/radio.tsx'

interface ChoiceProps<V> {
  value: V
  options: readonly { readonly v: V; readonly l: string; readonly icon?: ReactNode }[]
  /** The accessible name. */
  label: string
  onChange: (value: V) => void
}

/** One tile for each value, in two columns or three. */
export function TileChoice<V extends string>({ three, ...choice }: ChoiceProps<V> & { three?: boolean }) {
  return <Choice {...choice} group={classes('choice-tiles', three && 'three')} button="chip" />
}

/** A few short values on one track. */
export function SegmentedChoice<V extends string>(choice: ChoiceProps<V>) {
  return <Choice {...choice} group="segmented" />
}

interface LookProps {
  group: string | undefined
  button?: string
}

function Choice<V extends string>({
  value,
  options,
  label,
  onChange,
  group,
  button,
}: ChoiceProps<V> & LookProps) {
  return (
    <RadioGroup clase={group} etiqueta={label}>
      {options.map(({ v, l, icon }) => (
        <RadioButton key={v} clase={button} on={v === value} onClick={() => onChange(v)}>
          {icon}
          {l}
        </RadioButton>
      ))}
    </RadioGroup>
  )
}
