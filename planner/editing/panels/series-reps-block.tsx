import type { ReactNode } from 'react'
import { clamp } from '../../../common/clamp.ts'
import { BlockColumns } from '../widgets/block-columns.tsx'
import { BlockHeading } from '../widgets/block-heading.tsx'
import type { BlockProps } from '../widgets/block-props.ts'
import { Counter } from '../widgets/counter.tsx'
import { RunningText } from './description.tsx'
import { RepCountModeSelector } from './rep-count-mode-selector.tsx'
import { SheetImagePanel } from './sheet-image-panel.tsx'

const MAX_COUNT = 999

/** The body of a physical exercise: its sheet, a description, series and repetitions. */
export function SeriesRepsBlock({ mats, sig, ...props }: BlockProps & { mats: ReactNode; sig: string }) {
  const { b, set } = props
  const counter = (field: 'ser' | 'rep', name: string) => (
    <Counter
      name={name}
      onStep={step => set(block => ({ ...block, [field]: clamp((block[field] ?? 0) + step, 0, MAX_COUNT) }))}
    >
      {b[field] ?? 0}
    </Counter>
  )

  const description = (
    <section>
      <BlockHeading>Descripción del ejercicio</BlockHeading>
      <RunningText b={b} set={set} />
    </section>
  )
  const counts = (
    <section className="gk">
      <BlockHeading>Series y repeticiones</BlockHeading>
      <div className="count-row">
        <span className="count-row-name">Series</span>
        {counter('ser', 'series')}
      </div>
      <div className="count-row">
        <span>Reps</span>
        <RepCountModeSelector value={b.por ?? ''} onChange={por => set(block => ({ ...block, por }))} />
        {counter('rep', 'reps')}
      </div>
    </section>
  )
  return (
    <BlockColumns
      izq={<SheetImagePanel {...props} />}
      txt={description}
      part={counts}
      mats={mats}
      sig={sig}
    />
  )
}
