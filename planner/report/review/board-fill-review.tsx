import { ListChecks } from 'lucide'
import { useState } from 'react'
import '../../shell/controls/select.css'
import './board-fill-review.css'
import './marks.css'
import type { Block } from '../../core/blocks/block.ts'
import { topCategories } from '../../core/blocks/catalogues.ts'
import { type ListDialogKind, ListDialogs } from '../../editing/own-lists/list-dialogs.tsx'
import { useUserLists } from '../../editing/own-lists/use-user-lists.ts'
import type { BlockProps, SetBlock } from '../../editing/widgets/block-props.ts'
import { IconButton } from '../../editing/widgets/icon-button.tsx'
import { classes } from '../../shell/base/classes.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { partBarClass } from '../../shell/display/part-bar.ts'
import { Icon, SvgIcon } from '../../shell/pictures/icons.tsx'
import { applyReview, discardReview, tally } from './apply-review.ts'
import { ComplexReview } from './complex-review.tsx'
import { ReviewMaterials, ReviewParticipants } from './count-sections.tsx'
import { EntryEditor } from './entry-editor.tsx'
import { NormalReview } from './normal-review.tsx'
import { reviewCache } from './review-cache.ts'
import { listsView, withListsView } from './review-counts.ts'
import { type ReviewProps, useReview } from './use-review.ts'

interface BoardFillReviewProps extends Pick<BlockProps, 'b' | 'set' | 'onNote'> {
  /** The id of the phase to open on. */
  fase?: string
  /** Called after applying, with a message for the coach and the exercise as it was before. */
  onAplicado: (message: string, before: Block) => void
  onClose: () => void
}

/** Compares what an exercise's boards propose with what it has, and writes what the coach accepts. */
export function BoardFillReview({ b, set, onNote, fase = '', onAplicado, onClose }: BoardFillReviewProps) {
  const props = useReview(b)
  const { review, change } = props
  const { block, state } = review
  const { pending, accepted } = tally(review)
  const [dialog, setDialog] = useState<ListDialogKind | null>(null)
  const lists = useUserLists(onNote)
  const setView: SetBlock = update => change(state => withListsView(state, update(listsView(state, block))))

  function finish(update: (block: Block) => Block) {
    set(update)
    onClose()
  }
  // The review stays in the cache: if its changes are undone, it goes on where it was.
  function apply(acceptPending: boolean, message: string) {
    finish(applyReview(review, acceptPending))
    onAplicado(message, b)
  }
  function discard() {
    reviewCache.delete(block.id)
    finish(discardReview(review))
    onNote('Propuesta descartada')
  }

  const counts = {
    gk: <ReviewParticipants {...props} />,
    mats: <ReviewMaterials {...props} onAdd={() => setDialog('mats')} />,
  }
  return (
    <>
      <Modal cls="review" onClose={onClose}>
        <ReviewHeader isPending={pending > 0} onClose={onClose} />
        <NameAndCategories {...props} onCategories={() => setDialog('cats')} />
        {block.cx ? (
          <ComplexReview {...props} {...counts} fase={fase} />
        ) : (
          <NormalReview {...props} {...counts} />
        )}
        <div className="nmbtns review-footer">
          <Button
            tipo="acento"
            onClick={() =>
              apply(
                true,
                pending ? 'Datos actualizados desde la pizarra' : 'Datos rellenados desde la pizarra',
              )
            }
          >
            <Icon k="rf" z={19} />
            {pending ? 'Actualizar todo' : 'Aplicar'}
          </Button>
          {pending > 0 && (
            <Button className="review-apply-marked" onClick={() => apply(false, 'Datos aplicados')}>
              <SvgIcon d={ListChecks} size={20} />
              Aplicar marcados ({accepted})
            </Button>
          )}
          <Button
            className="review-discard"
            aria-label="Descartar propuesta"
            title="Descartar propuesta"
            onClick={discard}
          >
            <Icon k="tr" z={20} />
            <span>Descartar</span>
          </Button>
        </div>
      </Modal>
      <ListDialogs
        dg={dialog}
        b={listsView(state, block)}
        setB={setView}
        mapAll={setView}
        L={lists}
        onClose={() => setDialog(null)}
      />
    </>
  )
}

const LEGEND = [
  ['y', 'Propuesta'],
  ['r', 'Se quitaría'],
  ['g', 'Aceptado'],
  ['m', 'Quitado'],
  ['b', 'Cambiado por ti'],
] as const

function ReviewHeader({ isPending, onClose }: { isPending: boolean; onClose: () => void }) {
  return (
    <header className="review-header">
      <div>
        <h3>Rellenar desde la pizarra</h3>
        <p>
          {isPending
            ? 'Toca lo marcado para aceptarlo o rechazarlo'
            : 'Revisa, cambia lo que quieras y aplica'}
        </p>
      </div>
      <ul className="review-legend">
        {LEGEND.map(([paint, meaning]) => (
          <li key={paint}>
            <span className={`mark ${paint}`} aria-hidden="true">
              {paint !== 'm' && 'ab'}
            </span>
            {meaning}
          </li>
        ))}
      </ul>
      <IconButton label="Cerrar sin aplicar" onClick={onClose}>
        <Icon k="x" z={21} />
      </IconButton>
    </header>
  )
}

function NameAndCategories({ review, change, onCategories }: ReviewProps & { onCategories: () => void }) {
  const { block, state, entries } = review
  const name = entries.find(({ key }) => key === 'name')
  const addsCategory = block.cats.length > 0 && state.cats.some(entry => !block.cats.includes(entry))
  return (
    <div className={`review-name ${partBarClass[block.type]}`}>
      {name ? (
        <EntryEditor entry={name} change={change} una ayuda={name.title} />
      ) : (
        <input
          readOnly
          className="field-input marked-line"
          aria-label="Nombre del ejercicio"
          placeholder="Nombre del ejercicio"
          value={block.name}
        />
      )}
      <button
        type="button"
        className={classes('kselb', !state.cats.length && 'empty', addsCategory && 'review-added')}
        aria-label="Elegir categorías"
        aria-haspopup="dialog"
        onClick={onCategories}
      >
        <span>{topCategories(state.cats).join(', ') || 'Categorías'}</span>
        <Icon k="cd" z={20} />
      </button>
    </div>
  )
}
