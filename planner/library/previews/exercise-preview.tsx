import { useMemo } from 'react'
import { blockTypeLabels } from '../../core/blocks/catalogues.ts'
import { useExerciseStore } from '../../core/exercises/exercise-store.ts'
import { BlockSection } from './block-section.tsx'
import { exerciseReport, type Named } from './item-report.ts'
import { Preview } from './preview.tsx'

export function ExercisePreview({ it, onClose }: { it: Named; onClose: () => void }) {
  const savedAt = useExerciseStore(({ exs }) => exs.find(({ id }) => id === it.id)?.savedAt)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another device may save it meanwhile
  const report = useMemo(() => exerciseReport(it), [it.id, savedAt])
  return (
    <Preview report={report} onClose={onClose}>
      {([body]) => body && <BlockSection title={blockTypeLabels[body.type]} block={body} />}
    </Preview>
  )
}
