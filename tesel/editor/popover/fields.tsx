import type { InputHTMLAttributes } from 'react'
import { findItem } from '../../model/context.ts'
import type { BoardItem } from '../../model/types.ts'
import { applyToSelection } from '../selection.ts'
import { useSession } from '../use-session.ts'

type ItemOf<T extends BoardItem['t']> = Extract<BoardItem, { t: T }>

/** Changes the selected item, which the panel knows to be of one type; a person's other positions too. */
export function change<T extends BoardItem['t']>(t: T, apply: (item: ItemOf<T>) => unknown): void {
  applyToSelection(item => item.t === t && apply(item as ItemOf<T>))
}

/** The same for the selected position alone. */
export function changeOnly<T extends BoardItem['t']>(t: T, apply: (item: ItemOf<T>) => unknown): void {
  applyToSelection(item => item.t === t && apply(item as ItemOf<T>), true)
}

/** A text of the item: each keystroke is stored, and what undo brings back shows again. */
export function ItemField<T extends BoardItem['t']>({
  item,
  read,
  write,
  ...field
}: {
  item: ItemOf<T>
  read: (item: ItemOf<T>) => string | number | undefined
  write: (item: ItemOf<T>, text: string) => void
} & Omit<InputHTMLAttributes<HTMLInputElement>, 'value' | 'onChange'>) {
  const value = useSession(() => read((findItem(item.id) ?? item) as ItemOf<T>))
  return (
    <input
      className="field"
      autoComplete="off"
      enterKeyHint="done"
      {...field}
      value={value ?? ''}
      onChange={event => change(item.t as T, target => write(target, event.target.value))}
    />
  )
}
