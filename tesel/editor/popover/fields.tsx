import { type InputHTMLAttributes, useState } from 'react'
import { findItem } from '../../model/context.ts'
import type { BoardItem, TokenItem } from '../../model/types.ts'
import { useSession } from '../controls/use-session.ts'
import { applyToSelection } from '../items/selection.ts'

type ItemOf<T extends BoardItem['t']> = Extract<BoardItem, { t: T }>

/** Changes the selected items of the type `t`. Of a person, it changes all positions. */
export function change<T extends BoardItem['t']>(t: T, apply: (item: ItemOf<T>) => unknown): void {
  applyToSelection(item => item.t === t && apply(item as ItemOf<T>))
}

/** Changes one position of a person, and leaves the others as they are. */
export function changePosition(apply: (token: TokenItem) => unknown): void {
  applyToSelection(item => item.t === 'tok' && apply(item), true)
}

/** The item as it is on the board now: undo replaces it with another record. */
export function latest<Item extends BoardItem>(item: Item): Item {
  return (findItem(item.id) ?? item) as Item
}

/** A text field for a value of the item. Each keystroke is stored, and the field shows what undo brings back. */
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
  const value = useSession(() => read(latest(item)))
  // The text while a phone's keyboard is composing a word: if it came back changed, the keyboard would repeat the word.
  const [unfinished, setUnfinished] = useState<string>()
  return (
    <input
      className="field"
      autoComplete="off"
      enterKeyHint="done"
      {...field}
      value={unfinished ?? value ?? ''}
      onCompositionEnd={() => setUnfinished(undefined)}
      onChange={({ target: { value }, nativeEvent }) => {
        setUnfinished((nativeEvent as InputEvent).isComposing ? value : undefined)
        change(item.t as T, target => write(target, value))
      }}
    />
  )
}
