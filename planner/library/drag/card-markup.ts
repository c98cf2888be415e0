import type { ListKind } from '../../core/folders/folder-tree.ts'
import { pageZoom } from '../../shell/base/screen.ts'

/** Lists mark their cards and drop targets with classes and data attributes, which the functions of this file read. */

export const CARD = '.kc[data-cid]'
export const ITEM_CARD = `${CARD}:not(.kfc)`

export const idOf = (card: HTMLElement): string => card.dataset.cid ?? ''
export const kindOf = (card: HTMLElement): ListKind => (card.dataset.cw === 'ex' ? 'ex' : 'tr')
export const isFolder = (card: HTMLElement): boolean => card.matches('.kfc')
export const isAutomatic = (card: HTMLElement): boolean => card.matches('[data-aid]')

export function all(selector: string, within: ParentNode = document): HTMLElement[] {
  return [...within.querySelectorAll<HTMLElement>(selector)]
}

/** The cards of the same type beside this one, itself included. */
export function siblingCards(card: HTMLElement): HTMLElement[] {
  return all(`:scope > ${isFolder(card) ? `${CARD}.kfc` : ITEM_CARD}`, card.parentElement!)
}

export function findCard(kind: ListKind, id: string): HTMLElement | null {
  return document.querySelector(`${ITEM_CARD}[data-cw="${kind}"][data-cid="${CSS.escape(id)}"]`)
}

/** Changes the layout, and scrolls the page so that the card stays under the finger. */
export function keepingInPlace(card: HTMLElement, change: () => void): void {
  const before = card.getBoundingClientRect().top
  change()
  const moved = card.getBoundingClientRect().top - before
  if (card.isConnected && Math.abs(moved) > 0.5) window.scrollBy({ top: moved, behavior: 'instant' })
}

/** Moves an element by pixels of the screen. */
export function translate(element: HTMLElement, x: number, y: number): void {
  const zoom = pageZoom()
  element.style.translate = `${x / zoom}px ${y / zoom}px`
}

/** Makes a function that gives a class to one element at a time. */
export function marker(className: string): (element?: HTMLElement) => void {
  let marked: HTMLElement | undefined
  return element => {
    if (element === marked) return
    marked?.classList.remove(className)
    element?.classList.add(className)
    marked = element
  }
}
