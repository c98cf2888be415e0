import type { Markup } from '../../../common/markup.ts'
import { createStore } from '../../model/create-store.ts'

/**
 * All open dialogs and side sheets are in one list, so that "back" and Escape can close the topmost, and full screen all of
 * them. Whoever opens one awaits its answer. The store also holds which menu of the header is open.
 */
export const modalStore = createStore<ModalState>()(() => ({ list: [], menu: null }))

interface ModalState {
  /** Topmost last. */
  list: readonly ModalEntry[]
  menu: HeaderMenu | null
}

/** The field views and the dot grids. */
export type HeaderMenu = 'views' | 'grids'

export interface ModalProps {
  confirm: { text: Markup | string; buttons: readonly ConfirmButton[]; cls: string }
  input: { title: string; value: string; okText: string; empty: '' | null }
  folder: { f: { name: string; color?: string } | null }
  news: { ver: string; items: readonly string[] }
  boards: SheetProps
  export: SheetProps
  settings: SheetProps
}

export interface ConfirmButton<V = unknown> {
  t: string
  v: V
  cls?: string
}

interface SheetProps {
  el: HTMLElement
}

type ModalKind = keyof ModalProps
export type SheetKind = 'boards' | 'export' | 'settings'

export type ModalEntry<K extends ModalKind = ModalKind> = {
  [Kind in K]: { id: number; kind: Kind; props: ModalProps[Kind]; resolve: (value?: unknown) => void }
}[K]

let lastId = 0

/** Opens a dialog or side sheet on top. Returns the value it is closed with, or undefined if all were closed at once. */
export function openModal<K extends ModalKind>(kind: K, props: ModalProps[K]): Promise<unknown> {
  return new Promise(resolve => {
    const entry = { id: ++lastId, kind, props, resolve } as ModalEntry
    modalStore.setState(({ list }) => ({ list: [...list, entry] }))
  })
}

export function closeModal(id: number, value?: unknown): void {
  const entry = modalStore.getState().list.find(entry => entry.id === id)
  if (!entry) return
  modalStore.setState(({ list }) => ({ list: list.filter(other => other !== entry) }))
  entry.resolve(value)
}

export function topModal(): ModalEntry | undefined {
  return modalStore.getState().list.at(-1)
}

export function closeTopModal(): void {
  const top = topModal()
  if (top) closeModal(top.id)
}

export function closeAllModals(): void {
  const { list } = modalStore.getState()
  if (!list.length) return
  modalStore.setState({ list: [] })
  for (const entry of list) entry.resolve()
}

export function hasOpenModal(): boolean {
  return modalStore.getState().list.length > 0
}

export function closeMenu(): void {
  if (modalStore.getState().menu) modalStore.setState({ menu: null })
}

/** Closes whichever menu is open; opens this one if none was. */
export function toggleMenu(menu: HeaderMenu): void {
  modalStore.setState(state => ({ menu: state.menu ? null : menu }))
}

// Removes a side sheet's element from the page, in whatever way the sheet was closed.
modalStore.subscribe(({ list }, before) => {
  for (const entry of before.list) if ('el' in entry.props && !list.includes(entry)) entry.props.el.remove()
})
