import '../../shell/controls/radio.css'
import './complex-switch.css'
import { classes } from '../../shell/base/classes.ts'
import type { BlockProps } from './block-props.ts'
import { asComplex, asNormal } from './phases.ts'

/** Makes an exercise normal or complex. */
export function ComplexSwitch({ b, ro, set, cls }: Pick<BlockProps, 'b' | 'ro' | 'set'> & { cls?: string }) {
  const choices = [
    { label: 'Normal', on: !b.cx, change: asNormal },
    { label: 'Complejo', on: !!b.cx, change: asComplex },
  ]
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for the fields of a form
    <div role="group" aria-label="Tipo de ejercicio" className={classes('segmented complex-switch', cls)}>
      {choices.map(({ label, on, change }) => (
        <button
          key={label}
          type="button"
          className={classes(on && 'on')}
          aria-pressed={on}
          onClick={() => !on && !ro && set(change)}
        >
          {label}
        </button>
      ))}
    </div>
  )
}
