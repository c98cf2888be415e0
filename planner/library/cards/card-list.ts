import { createContext, type HTMLAttributes, useContext } from 'react'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import type { CalendarPlace } from '../../core/sessions/session-store.ts'

/** The session or exercise of a card, with the fields that every card needs. */
export interface CardItem {
  readonly id: string
  readonly name: string
  readonly fav: boolean
  readonly ccol: string
  /** A session's days on the calendar, and the one that its card shows. */
  readonly days?: readonly CalendarPlace[]
  readonly date?: string
}

/** What a card can open over the list, one at a time. */
export type CardLayerKind = 'menu' | 'colour' | 'dates' | 'preview' | 'report'

/** A session is being chosen for a day, or an exercise for a session. */
export interface CardPick {
  /** Whether the day or session already has this item. */
  has(item: CardItem): boolean
  choose(item: CardItem): void
  readonly busy: boolean
}

/** What a list passes to its cards. It should seldom change, as that renders every card again. */
export interface CardList {
  readonly w: ListKind
  readonly canEdit: boolean
  readonly pick: CardPick | undefined
  open(item: CardItem): void
  /** `from` is any element of the card. */
  show(layer: CardLayerKind, item: CardItem, from: Element): void
  flipFavourite(item: CardItem): void
  setColour(item: CardItem, colour: string): void
  /** Without a text the name stays. */
  endRename(item: CardItem, text?: string): void
  /** The handlers of a card's icon, which opens its colours, and of its name, which renames it. */
  gesture(on: 'ic' | 'nm', item: CardItem): HTMLAttributes<HTMLElement>
}

export const CardListContext = createContext<CardList | undefined>(undefined)

export function useCardList(): CardList {
  return useContext(CardListContext)!
}

/** The words that the list is searched for, in lower case and without accents. */
export const SearchWords = createContext<readonly string[]>([])

/** The id of the item whose name is being edited. */
export const Renaming = createContext('')
