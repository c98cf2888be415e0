import { useState } from 'react'
import { blockTypeLabels } from '../../core/blocks/catalogues.ts'
import { BlockSection } from './block-section.tsx'
import { exerciseReport, type Named } from './item-report.ts'
import { Preview } from './preview.tsx'

export function ExercisePreview({ it, onClose }: { it: Named; onClose: () => void }) {
  const [report] = useState(() => exerciseReport(it))
  return (
    <Preview report={report} onClose={onClose}>
      {([body]) => body && <BlockSection title={blockTypeLabels[body.type]} block={body} />}
    </Preview>
  )
}
