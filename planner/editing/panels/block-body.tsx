import { getReportOptions } from '../../core/profile/report-options.ts'
import { ParticipantsIcon } from '../../shell/pictures/participants-icon.tsx'
import { BlockColumns } from '../widgets/block-columns.tsx'
import { BlockHeading } from '../widgets/block-heading.tsx'
import type { BlockProps } from '../widgets/block-props.ts'
import { textLines } from '../widgets/steps.ts'
import { SetupField } from '../widgets/text-fields.tsx'
import { ComplexPhasesEditor } from './complex-phases-editor.tsx'
import { DescriptionField, DescriptionSwitches } from './description.tsx'
import { MaterialList, type MaterialsProps, ParticipantCounters, RepetitionsField } from './sections.tsx'
import { SeriesRepsBlock } from './series-reps-block.tsx'
import { TwoBoardPanel } from './two-board-panel.tsx'

/** Everything below the header of an open Block, in the shape of its kind: physical, complex or normal. */
export function BlockBody({ onMats, lastUnit, ...props }: BlockProps & MaterialsProps) {
  const { b, set } = props
  const mats = (
    <section className="mats">
      <BlockHeading>Materiales</BlockHeading>
      <MaterialList {...props} onMats={onMats} lastUnit={lastUnit} />
    </section>
  )
  if (b.type === 'fisico') return <SeriesRepsBlock {...props} mats={mats} sig={`${b.id}|${b.mats.length}`} />

  const vars = (
    <section>
      <BlockHeading>Repeticiones/Variantes</BlockHeading>
      <RepetitionsField b={b} set={set} />
    </section>
  )
  const gk = (
    <section className="gk">
      <BlockHeading>
        <ParticipantsIcon z={20} />
        Participantes
      </BlockHeading>
      <ParticipantCounters b={b} set={set} />
    </section>
  )
  if (b.cx) return <ComplexPhasesEditor {...props} vars={vars} gk={gk} mats={mats} />

  const texts = (
    <>
      <section>
        <BlockHeading>Disposición inicial</BlockHeading>
        <p className="block-hint">
          Explica cómo se colocan los porteros y los materiales antes de empezar.
          {!getReportOptions().ex.setup && ' No sale en el informe.'}
        </p>
        <SetupField b={b} onChange={setup => set(block => ({ ...block, setup }))} />
      </section>
      <section>
        <BlockHeading aside={<DescriptionSwitches b={b} set={set} />}>Descripción del ejercicio</BlockHeading>
        <DescriptionField b={b} set={set} />
      </section>
      {vars}
    </>
  )
  const sig = [b.id, b.mats.length, b.dmode, b.dmode === 'steps' ? textLines(b).length : 0].join('|')
  return <BlockColumns izq={<TwoBoardPanel {...props} />} txt={texts} part={gk} mats={mats} sig={sig} />
}
