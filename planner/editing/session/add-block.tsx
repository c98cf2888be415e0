import { Library } from 'lucide'
import { useStore } from 'zustand'
import './add-block.css'
import { newBlockId } from '../../core/base/ids.ts'
import { type Block, newBlock } from '../../core/blocks/block.ts'
import { type BlockType, blockTypeLabels, blockTypes } from '../../core/blocks/catalogues.ts'
import { patchExerciseStore } from '../../core/exercises/exercise-store.ts'
import { defaultMinutes } from '../../core/profile/prefs.ts'
import { Button } from '../../shell/controls/button.tsx'
import { partBarClass } from '../../shell/display/part-bar.ts'
import { Icon, SvgIcon } from '../../shell/pictures/icons.tsx'
import { showNewCard } from './cards/show-card.ts'
import { withBlocks } from './model/block-list.ts'
import type { SessionController } from './model/session-controller.ts'

/** Adds an empty block to a part of the session, or exercises from the library. */
export function AddBlock({ editor }: { editor: SessionController }) {
  const { screen, copy, host, updateBlocks, notePicked } = editor
  const isOpen = useStore(screen, state => state.addMenuOpen)
  const setIsOpen = (addMenuOpen: boolean) => screen.setState({ addMenuOpen })

  function addNewBlock(part: BlockType) {
    const block = newBlock(part, defaultMinutes(host.prefs))
    updateBlocks(blocks => withBlocks(blocks, [block]))
    setIsOpen(false)
    showNewCard(block.id, 'center')
  }

  function pickFromLibrary() {
    const have = copy.get().blocks.flatMap(block => block.xid ?? [])
    setIsOpen(false)
    patchExerciseStore({ xq: '', xas: '', xpick: { have, onPick: addPicked } })
  }

  function addPicked(picked: readonly Block[]) {
    const added = picked.map(block => ({ ...block, id: block.id || newBlockId() }))
    notePicked(added)
    updateBlocks(blocks => withBlocks(blocks, added))
    if (added[0]) showNewCard(added[0].id, 'center')
  }

  return (
    <div className="add-block">
      <Button type="button" tipo="contorno" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <Icon k={isOpen ? 'x' : 'pl'} z={20} />
        Añadir bloque
      </Button>
      {isOpen && (
        <div className="part-tiles">
          {blockTypes.map(part => (
            <button
              key={part}
              type="button"
              className={`part-tile ${partBarClass[part]}`}
              onClick={() => addNewBlock(part)}
            >
              {blockTypeLabels[part]}
            </button>
          ))}
          <Button type="button" onClick={pickFromLibrary}>
            <SvgIcon d={Library} size={20} />
            Desde mis ejercicios
          </Button>
        </div>
      )}
    </div>
  )
}
