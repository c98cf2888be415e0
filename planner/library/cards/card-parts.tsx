import { type IconNode, Workflow } from 'lucide'
import { type ReactNode, useContext, useRef } from 'react'
import { selectText } from '../../../common/select-text.ts'
import { topCategories } from '../../core/blocks/catalogues.ts'
import { useFolderStore } from '../../core/folders/folder-store.ts'
import { useBackStep } from '../../shell/base/use-back-step.ts'
import { markSearchWords } from '../../shell/controls/search-marks.tsx'
import { SvgIcon } from '../../shell/pictures/icons.tsx'
import { CheckMark } from '../folders/check-mark.tsx'
import { isSelected } from '../folders/selection.ts'
import { type CardItem, Renaming, SearchWords, useCardList } from './card-list.ts'
import { relativeTime } from './relative-time.ts'

/** A text with the search's words marked in it. */
export function Marked({ children: text }: { children: string }) {
  const words = useContext(SearchWords)
  return words.length ? markSearchWords(text, words) : text
}

/** The card's icon, in the card's colour. While the card is selected, a tick covers it. */
export function CardIcon({ item, icon, title }: { item: CardItem; icon: IconNode; title?: string }) {
  const { w, gesture } = useCardList()
  const selected = useFolderStore(({ msel }) => isSelected(msel, w, item.id))
  return (
    <span className="card-icon" title={title} {...gesture('ic', item)}>
      <SvgIcon d={icon} size={20} />
      {selected && <CheckMark />}
    </span>
  )
}

/** `children` follow the name. */
export function CardName({ item, children }: { item: CardItem; children?: ReactNode }) {
  const { gesture, endRename } = useCardList()
  const isRenaming = useContext(Renaming) === item.id
  return (
    <div className="card-title">
      {isRenaming ? (
        <InlineRename
          init={item.name}
          onSave={text => endRename(item, text)}
          onCancel={() => endRename(item)}
        />
      ) : (
        <>
          <b className="card-name" {...gesture('nm', item)}>
            <Marked>{item.name}</Marked>
          </b>
          {children}
        </>
      )}
    </div>
  )
}

interface InlineRenameProps {
  init: string
  onSave: (text: string) => void
  onCancel: () => void
}

/** Leaving the field saves the new name; Escape and "back" discard it. */
function InlineRename({ init, onSave, onCancel }: InlineRenameProps) {
  const isCancelled = useRef(false)
  useBackStep(true, () => {
    isCancelled.current = true
    onCancel()
  })
  return (
    <input
      className="field-input"
      aria-label="Nombre"
      maxLength={40}
      autoComplete="off"
      enterKeyHint="done"
      // biome-ignore lint/a11y/noAutofocus: it appears to be typed in
      autoFocus
      defaultValue={init}
      onFocus={selectText}
      onKeyDown={event => event.key === 'Enter' && event.currentTarget.blur()}
      onBlur={event => isCancelled.current || onSave(event.target.value)}
    />
  )
}

export function Categories({ cats }: { cats: readonly string[] }) {
  if (!cats.length) return null
  return (
    <p className="card-line card-categories">
      <span>Categorías: </span>
      <Marked>{topCategories(cats).join(', ')}</Marked>
    </p>
  )
}

export function SavedAt({ time }: { time: number }) {
  return <span title={time ? new Date(time).toLocaleString('es-ES') : undefined}>{relativeTime(time)}</span>
}

/** Marks exercises of several phases. */
export function ComplexMark({ title, label, count }: { title: string; label: string; count?: number }) {
  return (
    <span className="complex-mark" role="img" title={title} aria-label={label}>
      <SvgIcon d={Workflow} size={15} />
      {count}
    </span>
  )
}
