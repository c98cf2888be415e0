import { type ReactNode, useState } from 'react'
import './complex-phases-editor.css'
import { useBoardFrame } from '../frames/use-board-frame.tsx'
import { BlockHeading } from '../widgets/block-heading.tsx'
import type { BlockProps } from '../widgets/block-props.ts'
import { PhaseDots, PhaseStage } from '../widgets/phase-stage.tsx'
import { complexPhaseLabel } from '../widgets/phases.ts'
import { SetupField } from '../widgets/text-fields.tsx'
import { BoardImagePanel } from './board-image-panel.tsx'
import { DescriptionField, DescriptionSwitches } from './description.tsx'
import { PhaseThumbnails } from './phase-thumbnails.tsx'
import { useSizeWatch } from './size-watch.ts'

interface ComplexPhasesEditorProps extends BlockProps {
  /** The sections that all phases share. */
  vars: ReactNode
  gk: ReactNode
  mats: ReactNode
}

/** A complex exercise: its initial setup and up to three phases, each with a picture and a text. */
export function ComplexPhasesEditor({ vars, gk, mats, ...props }: ComplexPhasesEditorProps) {
  const { b, ro, set } = props
  const { draw, frame } = useBoardFrame(props)
  const [selectedId, select] = useState('')
  useSizeWatch(props)

  const ids = ['', ...(b.ph ?? []).map(phase => phase.id)]
  const labels = ids.map((_, n) => complexPhaseLabel(n - 1))
  // If the selected phase is gone, the setup is selected.
  const selected = Math.max(0, ids.indexOf(selectedId))
  const paging = { i: selected, onGo: (n: number) => select(ids[n]!) }
  const dots = <PhaseDots {...paging} labels={labels} />
  const phase = selected - 1

  const slides = labels.map((label, n) => ({
    key: ids[n]!,
    label,
    node: <BoardImagePanel {...props} n={n} onDraw={draw} empty={<EmptyPitch label={label} ro={ro} />} />,
  }))

  return (
    <div className="phases">
      <PhaseThumbnails {...props} selected={selected} onSelect={select} onDraw={draw} />
      <div className="phases-main">
        <PhaseStage {...paging} slides={slides} />
        <section className="phases-text">
          {selected === 0 ? (
            <>
              <BlockHeading aside={dots}>Disposición inicial</BlockHeading>
              <SetupField b={b} onChange={setup => set(block => ({ ...block, setup }))} />
            </>
          ) : (
            <>
              <BlockHeading aside={dots}>{labels[selected]} · Explicación</BlockHeading>
              <DescriptionSwitches b={b} set={set} phase={phase} />
              <DescriptionField key={selectedId} b={b} set={set} phase={phase} />
            </>
          )}
        </section>
      </div>
      <div className="phases-foot">
        {vars}
        {gk}
        {mats}
      </div>
      {frame}
    </div>
  )
}

function EmptyPitch({ label, ro }: { label: string; ro: boolean }) {
  return (
    <span className="empty-pitch">
      <svg viewBox="0 0 160 100" aria-hidden="true">
        <path d="M0 12h160M70 12V6h20v6M58 12v13h44V12M30 12v66h100V12M62 78a24 24 0 0 0 36 0" />
      </svg>
      <b>{label}</b>
      {ro ? 'Sin imagen' : 'Toca para dibujar'}
    </span>
  )
}
