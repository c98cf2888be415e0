import { useCallback, useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useStore } from 'zustand'
import './session-blocks.css'
import { newBlockId } from '../../../core/base/ids.ts'
import { type BlockType, blockTypeLabels, blockTypes } from '../../../core/blocks/catalogues.ts'
import { useLatest } from '../../../shell/base/use-latest.ts'
import { partBarClass } from '../../../shell/display/part-bar.ts'
import { Icon } from '../../../shell/pictures/icons.tsx'
import { Pressable } from '../../widgets/icon-button.tsx'
import { withBlockMoved, withCopy } from '../model/block-list.ts'
import type { SessionController } from '../model/session-controller.ts'
import { BlockCard } from './block-card.tsx'
import { watchBlockDrags } from './block-drag.ts'
import { showNewCard } from './show-card.ts'

const ARMED_MS = 3500

/** The session's exercises, part by part. */
export function SessionBlocks({ editor }: { editor: SessionController }) {
  const { screen, updateBlocks } = editor
  const blocks = useStore(editor.copy.versions, ({ state }) => state.blocks)
  const folded = useStore(screen, state => state.folded)
  const [list, isDragging] = useBlockDrag(editor)
  const [armedId, pressDelete] = useArmedDelete(editor)
  const copyBlock = useCallback(
    (id: string) => {
      const copyId = newBlockId()
      updateBlocks(blocks => withCopy(blocks, id, copyId))
      showNewCard(copyId, 'start')
    },
    [updateBlocks],
  )

  return (
    <fieldset ref={list} className="editor-fields session-blocks" disabled={editor.host.readOnly}>
      {blockTypes.map(part => {
        const own = blocks.filter(block => block.type === part)
        if (!own.length && !isDragging) return null
        const ids = own.map(block => block.id)
        const allFolded = ids.every(id => folded.has(id))
        return (
          <section key={part} className={`session-part ${partBarClass[part]}`}>
            <PartHeading
              part={part}
              isFolded={allFolded}
              onToggle={() => screen.setFolded(ids, !allFolded)}
            />
            {own.map((block, index) => (
              <BlockCard
                key={block.id}
                editor={editor}
                b={block}
                position={index + 1}
                isFolded={isDragging || folded.has(block.id)}
                isArmed={block.id === armedId}
                onCopy={copyBlock}
                onDelete={pressDelete}
              />
            ))}
            {!own.length && (
              <p className="block-drop-zone" data-bt={part}>
                Suelta aquí para meterlo en esta parte
              </p>
            )}
          </section>
        )
      })}
    </fieldset>
  )
}

function PartHeading({
  part,
  isFolded,
  onToggle,
}: {
  part: BlockType
  isFolded: boolean
  onToggle: () => void
}) {
  return (
    <div className="session-part-heading">
      <h2 title="Doble clic: plegar o desplegar todos los ejercicios de esta parte" onDoubleClick={onToggle}>
        {blockTypeLabels[part]}
      </h2>
      <Pressable
        className="icon-button"
        label={
          isFolded
            ? 'Desplegar todos los ejercicios de esta parte'
            : 'Plegar todos los ejercicios de esta parte'
        }
        onPress={onToggle}
      >
        <Icon k={isFolded ? 'cr' : 'cd'} z={20} />
      </Pressable>
    </div>
  )
}

function useBlockDrag({ host, updateBlocks }: SessionController) {
  const list = useRef<HTMLFieldSetElement>(null)
  const [isDragging, setIsDragging] = useState(false)
  useEffect(() => {
    if (host.readOnly) return
    // `flushSync`, since the drag measures the page right after each of these events.
    return watchBlockDrags(list.current!, {
      onLift: () => flushSync(() => setIsDragging(true)),
      onDrop: (id, target) =>
        flushSync(() => {
          setIsDragging(false)
          if (target) updateBlocks(blocks => withBlockMoved(blocks, id, target))
        }),
    })
  }, [host, updateBlocks])
  return [list, isDragging] as const
}

/** The first press on an exercise's delete button only arms it for a while; the second deletes the exercise. */
function useArmedDelete({ updateBlocks }: SessionController) {
  const [armedId, setArmedId] = useState('')
  const armed = useLatest(armedId)
  useEffect(() => {
    if (!armedId) return
    const timer = setTimeout(() => setArmedId(''), ARMED_MS)
    return () => clearTimeout(timer)
  }, [armedId])

  const press = useCallback(
    (id: string) => {
      if (armed.current !== id) return setArmedId(id)
      setArmedId('')
      updateBlocks(blocks => blocks.filter(block => block.id !== id))
    },
    [armed, updateBlocks],
  )
  return [armedId, press] as const
}
