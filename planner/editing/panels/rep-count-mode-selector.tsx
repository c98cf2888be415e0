import { type CSSProperties, useState } from 'react'
import './rep-count-mode-selector.css'
import { clamp } from '../../../common/clamp.ts'
import { type PerSideUnit, perSideUnits } from '../../core/blocks/catalogues.ts'
import { pageZoom } from '../../shell/base/screen.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Popover } from '../../shell/dialogs/popover.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'

const LABEL = 'Cómo se cuentan las repeticiones'
const MENU = { width: 170, height: perSideUnits.length * 46 + 10, gap: 4, margin: 8 }

interface RepCountModeSelectorProps {
  value: PerSideUnit
  onChange: (value: PerSideUnit) => void
}

/** Whether repetitions are counted in total or for each side, leg or arm. */
export function RepCountModeSelector({ value, onChange }: RepCountModeSelectorProps) {
  const [position, setPosition] = useState<CSSProperties>()
  const close = () => setPosition(undefined)
  const { label: chosen } = perSideUnits.find(({ por }) => por === value) ?? perSideUnits[0]
  return (
    <>
      <button
        type="button"
        className="rep-mode"
        aria-label={LABEL}
        aria-description={chosen}
        aria-haspopup="menu"
        aria-expanded={!!position}
        onClick={event => setPosition(position ? undefined : positionBy(event.currentTarget))}
      >
        {chosen}
        <Icon k="cd" z={17} />
      </button>
      {position && (
        <Popover
          aparte
          fondo="srtbg"
          clase="amenu rep-mode-menu"
          role="menu"
          aria-label={LABEL}
          style={position}
          onClose={close}
        >
          {perSideUnits.map(({ por, label }) => (
            <Button
              key={por}
              type="button"
              tipo="menu"
              role="menuitemradio"
              aria-checked={por === value}
              onClick={() => {
                onChange(por)
                close()
              }}
            >
              {label}
              {por === value && <Icon k="ck" z={20} />}
            </Button>
          ))}
        </Popover>
      )}
    </>
  )
}

/** Places the menu below the button, their right edges aligned, or above it if there is no room below. */
function positionBy(button: HTMLElement): CSSProperties {
  const { width, height, gap, margin } = MENU
  const zoom = pageZoom()
  const box = button.getBoundingClientRect()
  const left = clamp(box.right / zoom - width, margin, window.innerWidth / zoom - margin - width)
  const below = box.bottom / zoom + gap
  const fitsBelow = below + height <= window.innerHeight / zoom - margin
  const top = fitsBelow ? below : Math.max(margin, box.top / zoom - gap - height)
  return { '--fx': `${left}px`, '--fy': `${top}px`, '--fw': `${width}px` } as CSSProperties
}
