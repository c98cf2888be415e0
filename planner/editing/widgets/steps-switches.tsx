import './steps-switches.css'
import { LabelledSwitch } from './block-heading.tsx'

interface StepsSwitchesProps {
  isSteps: boolean
  onSteps: () => void
  /** For the description of a phase: whether numbers run on from the phase before. */
  phase?: { cor: boolean; onCor: () => void }
  /** The accessible name, where it isn't the usual one. */
  label?: string
}

/** The switch "Pasos" and, for the steps of a phase, the switch "Correlativos". */
export function StepsSwitches({ isSteps, onSteps, phase, label }: StepsSwitchesProps) {
  return (
    <span className="description-switches">
      {phase && isSteps && (
        <LabelledSwitch
          text="Correlativos"
          label="Pasos correlativos entre fases"
          title="La numeración de los pasos sigue de una fase a otra"
          on={phase.cor}
          onClick={phase.onCor}
        />
      )}
      <LabelledSwitch
        text="Pasos"
        label={label ?? (phase ? 'Explicación por pasos numerados' : 'Descripción por pasos numerados')}
        title="Texto seguido / pasos numerados"
        on={isSteps}
        onClick={onSteps}
      />
    </span>
  )
}
