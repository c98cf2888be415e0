import './colour-swatches.css'
import { inkColor } from '../../core/base/colour.ts'
import { mesocycleColors, teamColors } from '../../core/teams/team-model.ts'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'

/** `value` is an index into the teams' colours. */
export function TeamSwatches({ value, onChange }: { value: number; onChange: (index: number) => void }) {
  return <Swatches label="Color del equipo" colours={teamColors} chosen={value} onChoose={onChange} />
}

export function MesocycleSwatches({
  value,
  onChange,
}: {
  value: string
  onChange: (colour: string) => void
}) {
  return (
    <Swatches
      label="Color del mesociclo"
      colours={mesocycleColors}
      chosen={(mesocycleColors as readonly string[]).indexOf(value.toUpperCase())}
      onChoose={index => onChange(mesocycleColors[index]!)}
    />
  )
}

interface SwatchesProps {
  label: string
  colours: readonly string[]
  chosen: number
  onChoose: (index: number) => void
}

function Swatches({ label, colours, chosen, onChoose }: SwatchesProps) {
  return (
    <RadioGroup clase="colour-swatches" etiqueta={label}>
      {colours.map((colour, index) => (
        <RadioButton
          key={colour}
          on={index === chosen}
          aria-label={`Color ${index + 1}`}
          style={{ background: colour, color: inkColor(colour) }}
          onClick={() => onChoose(index)}
        >
          {index === chosen && <Icon k="ck" z={20} />}
        </RadioButton>
      ))}
    </RadioGroup>
  )
}
