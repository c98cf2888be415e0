import { type ComponentType, type CSSProperties, memo, useContext, useRef, useState } from 'react'
import './item-card.css'
import { useFolderStore } from '../../core/folders/folder-store.ts'
import { classes } from '../../shell/base/classes.ts'
import { isCoarse } from '../../shell/base/screen.ts'
import { openByClick } from '../folders/card-press.ts'
import { screenfulOfCards } from '../folders/screenful.ts'
import { isSelected } from '../folders/selection.ts'
import { CardLimit } from './card-limit.ts'
import { type CardItem, useCardList } from './card-list.ts'
import { useSeen } from './use-seen.ts'

/** One of the ways to show an item. */
export interface CardLook<T> {
  readonly className: string
  readonly Body: ComponentType<{ item: T }>
}

interface ItemCardsProps<T> {
  items: readonly T[]
  look: CardLook<T>
  /** How many cards the list has above these. */
  above?: number
}

/** The cards of these items, with no element around them. Those of the first screenful are rendered in full at once. */
export function ItemCards<T extends CardItem>({ items, look, above = 0 }: ItemCardsProps<T>) {
  const room = Math.max(0, useContext(CardLimit) - above)
  const [screenful] = useState(screenfulOfCards)
  const { w } = useCardList()
  const selection = useFolderStore(({ msel }) => (msel?.f ? undefined : msel))
  return items
    .slice(0, room)
    .map((item, index) => (
      <ItemCard
        key={item.id}
        item={item}
        look={look as CardLook<CardItem>}
        selected={isSelected(selection, w, item.id)}
        atOnce={above + index < screenful}
      />
    ))
}

interface ItemCardProps {
  item: CardItem
  look: CardLook<CardItem>
  selected: boolean
  atOnce: boolean
}

/** A card's contents are rendered once it comes near the screen. Its element is always there: a drag needs all cards. */
const ItemCard = memo(({ item, look: { className, Body }, selected, atOnce }: ItemCardProps) => {
  const { w, open } = useCardList()
  const card = useRef<HTMLElement>(null)
  const seen = useSeen(card, atOnce)
  return (
    <article
      ref={card}
      className={classes('item-card kc', className, selected && 'sel')}
      style={item.ccol ? ({ '--cc': item.ccol } as CSSProperties) : undefined}
      data-cw={w}
      data-cid={item.id}
      aria-label={item.name}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: Enter opens it; it holds buttons, so it can't be one
      tabIndex={0}
      onClick={event => isCoarse() && openByClick(event, () => open(item))}
      onDoubleClick={event => openByClick(event, () => open(item))}
      onKeyDown={event => event.key === 'Enter' && event.target === event.currentTarget && open(item)}
    >
      {seen && <Body item={item} />}
    </article>
  )
})
