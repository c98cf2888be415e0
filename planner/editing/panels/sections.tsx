import './sections.css'
import { clamp } from '../../../common/clamp.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { MaterialIcon } from '../../shell/pictures/material-icon.tsx'
import { addUnits, unitsOf, withUnits } from '../own-lists/block-materials.ts'
import type { BlockProps } from '../widgets/block-props.ts'
import { Counter } from '../widgets/counter.tsx'
import { IconButton } from '../widgets/icon-button.tsx'
import { moveItem } from '../widgets/move-item.ts'
import { MAX_PARTICIPANTS, PARTICIPANTS } from '../widgets/participants.ts'
import { ReorderList } from '../widgets/reorder-list.tsx'
import { TextArea } from '../widgets/text-fields.tsx'

/** The contents of a Block's sections, without their headings: the editors and the full-screen view title them. */

type FieldProps = Pick<BlockProps, 'b' | 'set'>

export function RepetitionsField({ b, set }: FieldProps) {
  return (
    <TextArea
      value={b.vars}
      dataF="vars"
      label="Repeticiones y variantes"
      placeholder="Series, repeticiones, variantes…"
      onChange={vars => set(block => ({ ...block, vars }))}
    />
  )
}

export function ParticipantCounters({ b, set }: FieldProps) {
  return PARTICIPANTS.map(([field, name]) => (
    <div key={field} className="count-row">
      <span className="count-row-name">{name}</span>
      <Counter
        name={name}
        onStep={step =>
          set(block => ({ ...block, [field]: clamp(block[field] + step, 0, MAX_PARTICIPANTS) }))
        }
      >
        {b[field]}
      </Counter>
    </div>
  ))
}

export interface MaterialsProps extends Pick<BlockProps, 'b' | 'ro' | 'set'> {
  /** Opens the material picker. */
  onMats: () => void
  /** What "Menos" does with a material's last unit. */
  lastUnit: 'stays' | 'goes'
}

export function MaterialList({ b, ro, set, onMats, lastUnit }: MaterialsProps) {
  const count = (name: string, step: number) =>
    set(block =>
      lastUnit === 'stays' && unitsOf(block, name) + step < 1 ? block : addUnits(block, name, step),
    )
  return (
    <>
      <ReorderList
        ro={ro}
        onMove={(from, to) => set(block => ({ ...block, mats: moveItem(block.mats, from, to) }))}
      >
        {b.mats.map(({ name, n = 1 }) => (
          <li key={name} className="count-row">
            <MaterialIcon n={name} z={22} />
            <span className="count-row-name">{name}</span>
            <Counter onStep={step => count(name, step)}>{n}</Counter>
            <IconButton label={`Quitar ${name}`} onClick={() => set(block => withUnits(block, name, 0))}>
              <Icon k="x" z={19} />
            </IconButton>
          </li>
        ))}
      </ReorderList>
      <Button type="button" className="materials-add" onClick={onMats}>
        <Icon k="pl" z={19} />
        Añadir material
      </Button>
    </>
  )
}
