import './description.css'
import type { BlockProps } from '../widgets/block-props.ts'
import { complexPhaseLabel, phaseAsBlock } from '../widgets/phases.ts'
import { stepOffset, toggleRunningNumbers, toggleStepsMode } from '../widgets/steps.ts'
import { StepsEditor } from '../widgets/steps-editor.tsx'
import { StepsSwitches } from '../widgets/steps-switches.tsx'
import { TextArea } from '../widgets/text-fields.tsx'

interface DescriptionProps extends Pick<BlockProps, 'b' | 'set'> {
  /** The position of the phase that is explained; without one, it is the exercise's own description. */
  phase?: number
  /** The accessible name, where it isn't the usual one. */
  label?: string
}

/** Edits the description as running text or as numbered steps, depending on its `dmode`. */
export function DescriptionField({ label, ...props }: DescriptionProps) {
  const { description, set } = editedDescription(props)
  const { b, phase = -1 } = props
  if (description.dmode === 'steps')
    return <StepsEditor b={description} set={set} from={stepOffset(b, phase)} />
  return <RunningText b={description} set={set} phase={phase} label={label} />
}

interface RunningTextProps extends Omit<DescriptionProps, 'b'> {
  b: { text: string }
}

export function RunningText({ b, set, phase = -1, label }: RunningTextProps) {
  const isPhase = phase >= 0
  return (
    <TextArea
      className="field-input block-text description-text"
      value={b.text}
      dataF="text"
      label={
        label ?? (isPhase ? `Explicación de la ${complexPhaseLabel(phase)}` : 'Descripción del ejercicio')
      }
      placeholder={isPhase ? 'Qué pasa en esta fase…' : 'Explica cómo se hace el ejercicio…'}
      onChange={text => set(block => ({ ...block, text }))}
    />
  )
}

export function DescriptionSwitches({ label, ...props }: DescriptionProps) {
  const { description, set } = editedDescription(props)
  const phase = { cor: !!props.b.cor, onCor: () => props.set(toggleRunningNumbers) }
  return (
    <StepsSwitches
      isSteps={description.dmode === 'steps'}
      onSteps={() => set(toggleStepsMode)}
      phase={props.phase === undefined ? undefined : phase}
      label={label}
    />
  )
}

function editedDescription({ b, set, phase = -1 }: DescriptionProps) {
  const own = b.ph?.[phase]
  return own ? { description: own, set: phaseAsBlock(set, own.id) } : { description: b, set }
}
