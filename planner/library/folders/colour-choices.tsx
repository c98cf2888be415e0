import type { CSSProperties } from 'react'
import './colour-choices.css'
import { inkColor } from '../../core/base/colour.ts'
import { folderColors } from '../../core/folders/folder-tree.ts'
import { moveByArrows } from '../../shell/base/arrow-keys.ts'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'

interface ColourChoicesProps {
  label: string
  /** Empty: the default look. */
  value: string
  onPick: (colour: string) => void
}

/** The colours of folders and cards. As a choice may close the popover, the arrow keys only move the focus. */
export function ColourChoices({ label, value, onPick }: ColourChoicesProps) {
  return (
    <RadioGroup clase="colour-choices" etiqueta={label} onKeyDown={event => moveByArrows(event, 'button')}>
      <RadioButton on={!value} aria-label="Color por defecto" onClick={() => onPick('')}>
        auto
      </RadioButton>
      {folderColors.map(colour => (
        <RadioButton
          key={colour}
          on={colour === value}
          aria-label="Color"
          style={{ '--swatch': colour, color: inkColor(colour) } as CSSProperties}
          onClick={() => onPick(colour)}
        >
          {colour === value && <Icon k="ck" z={20} />}
        </RadioButton>
      ))}
    </RadioGroup>
  )
}
