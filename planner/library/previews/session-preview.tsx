import { useMemo, useState } from 'react'
import type { Block } from '../../core/blocks/block.ts'
import { type BlockType, blockTypeLabels, blockTypes } from '../../core/blocks/catalogues.ts'
import { useSessionStore } from '../../core/sessions/session-store.ts'
import { formatDateDMY } from '../../core/time/dates.ts'
import { partBarClass } from '../../shell/display/part-bar.ts'
import { GroupHeader, PartSwatch } from '../folders/group-header.tsx'
import { BlockSection } from './block-section.tsx'
import { type Named, sessionReport } from './item-report.ts'
import { Preview } from './preview.tsx'

export function SessionPreview({ it, onClose }: { it: Named; onClose: () => void }) {
  const savedAt = useSessionStore(({ saved }) => saved.find(({ id }) => id === it.id)?.savedAt)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another device may save it meanwhile
  const report = useMemo(() => sessionReport(it), [it.id, savedAt])
  const [folded, setFolded] = useState<Partial<Record<BlockType, boolean>>>({})
  const { date = '', team } = report.heading

  const subtitle = (blocks: readonly Block[]) => {
    const minutes = blocks.reduce((sum, block) => sum + block.dur, 0)
    return [formatDateDMY(date), team, `${minutes} min`].filter(Boolean).join(' · ')
  }
  const part = (type: BlockType, blocks: readonly Block[]) =>
    blocks.length > 0 && (
      <section key={type} className={`preview-part ${partBarClass[type]}`}>
        <GroupHeader
          count={blocks.length}
          isOpen={!folded[type]}
          onToggle={() => setFolded({ ...folded, [type]: !folded[type] })}
        >
          <PartSwatch />
          {blockTypeLabels[type]}
        </GroupHeader>
        {!folded[type] &&
          blocks.map(block => (
            <BlockSection key={block.id} title={block.name || 'Ejercicio'} block={block} />
          ))}
      </section>
    )

  return (
    <Preview report={report} subtitle={subtitle} onClose={onClose}>
      {blocks =>
        blockTypes.map(type =>
          part(
            type,
            blocks.filter(block => block.type === type),
          ),
        )
      }
    </Preview>
  )
}
