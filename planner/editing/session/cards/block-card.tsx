import { memo, useCallback } from 'react'
import { useStore } from 'zustand'
import './block-card.css'
import type { Block } from '../../../core/blocks/block.ts'
import { classes } from '../../../shell/base/classes.ts'
import { partBarClass } from '../../../shell/display/part-bar.ts'
import { Icon } from '../../../shell/pictures/icons.tsx'
import { OpenBlock } from '../../editor/open-block.tsx'
import type { SetBlock } from '../../widgets/block-props.ts'
import { IconButton, Pressable } from '../../widgets/icon-button.tsx'
import type { SessionController } from '../model/session-controller.ts'
import { foldedSummary } from './folded-summary.ts'

interface BlockCardProps {
  editor: SessionController
  b: Block
  /** Its position within its part, from 1. */
  position: number
  isFolded: boolean
  /** Its delete button waits for the second press. */
  isArmed: boolean
  onCopy: (id: string) => void
  onDelete: (id: string) => void
}

/** One exercise of the session. Only the card whose block has changed renders again. */
export const BlockCard = memo(function BlockCard(props: BlockCardProps) {
  const { editor, b, position, isFolded, isArmed, onCopy, onDelete } = props
  const { screen, host } = editor
  const set = useCallback<SetBlock>(update => editor.updateBlock(b.id, update), [editor, b.id])
  const session = useStore(editor.copy.versions, ({ state }) => state.cur || state.next)
  const unnamed = `Ejercicio ${position}`

  const fold = (
    <Pressable
      label="Plegar ejercicio"
      className="icon-button block-fold"
      onPress={() => screen.setFolded([b.id], true)}
    >
      <Icon k="cd" z={20} />
    </Pressable>
  )
  const tools = (
    <>
      <IconButton label="Copiar ejercicio" onClick={() => onCopy(b.id)}>
        <Icon k="cp" z={21} />
      </IconButton>
      <DeleteButton isArmed={isArmed} onClick={() => onDelete(b.id)} />
    </>
  )

  return (
    <div
      className={classes('block', partBarClass[b.type], isFolded && 'fold')}
      data-id={b.id}
      data-bt={b.type}
    >
      {isFolded ? (
        <FoldedBlock b={b} name={b.name || unnamed} onUnfold={() => screen.setFolded([b.id], false)} />
      ) : (
        <OpenBlock
          b={b}
          ro={host.readOnly}
          set={set}
          endStep={editor.copy.history.commit}
          // With the session's id, since its copies have blocks with the same ids.
          keptAs={`tr ${session} ${b.id}`}
          onNote={screen.setNote}
          unnamed={unnamed}
          onDialog={k => screen.openDialog({ k, bid: b.id })}
          card={{ fold, tools }}
        />
      )}
    </div>
  )
})

/** The same element in both states, so that it keeps the focus. */
function DeleteButton({ isArmed, onClick }: { isArmed: boolean; onClick: () => void }) {
  const label = isArmed ? undefined : 'Borrar ejercicio'
  return (
    <button
      type="button"
      className={classes('icon-button block-delete', isArmed && 'arm')}
      aria-label={label}
      title={label}
      onClick={onClick}
    >
      {isArmed ? '¿Borrar?' : <Icon k="tr" z={21} />}
    </button>
  )
}

function FoldedBlock({ b, name, onUnfold }: { b: Block; name: string; onUnfold: () => void }) {
  const summary = foldedSummary(b)
  return (
    <Pressable
      label="Desplegar ejercicio"
      aria-description={name}
      className="folded-block"
      onPress={onUnfold}
    >
      <Icon k="cr" z={20} />
      {b.type === 'fisico' && b.img && <img src={b.img} alt="" />}
      <span className="folded-block-text">
        <b>{name}</b>
        {summary && <small>{summary}</small>}
      </span>
      {b.dur > 0 && (
        <span className="folded-block-minutes">
          <b>{b.dur}</b> min
        </span>
      )}
    </Pressable>
  )
}
