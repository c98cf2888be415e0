import { counted } from '../../core/base/text.ts'
import { itemNouns } from '../../core/folders/folder-store.ts'
import { getSessionStore } from '../../core/sessions/session-store.ts'
import { iconElement } from '../../shell/pictures/icons.tsx'
import { idOf, isFolder, kindOf } from './card-markup.ts'

/** What follows the pointer: a short form of the pressed card, on a stack if more than one card is dragged. */
export function buildDragGhost(card: HTMLElement, count: number): HTMLElement {
  const ghost = element('div', 'drag-ghost', isFolder(card) ? folderFace(card, count) : itemFace(card))
  if (count < 2) return ghost
  const badge = element('span', 'drag-ghost-count', String(count))
  badge.role = 'img'
  badge.ariaLabel = `${count} ${isFolder(card) ? 'carpetas' : itemNouns(kindOf(card))[1]}`
  ghost.prepend(element('i', 'drag-ghost-layer'), element('i', 'drag-ghost-layer'))
  ghost.append(badge)
  return ghost
}

function itemFace(card: HTMLElement): HTMLElement {
  const meta =
    kindOf(card) === 'ex'
      ? textOf(card.querySelector('.exercise-heading > .card-line'))
      : figuresOf(idOf(card))
  return face(pictureOf(card), textOf(card.querySelector('.card-name')), meta)
}

/** Taken from the store, as a session's row spreads these figures over several cells. */
function figuresOf(sessionId: string): string {
  const { count = 0, total = 0 } = getSessionStore().saved.find(({ id }) => id === sessionId) ?? {}
  return `${counted(count, 'ejercicio', 'ejercicios')} · ${total} min`
}

function pictureOf(card: HTMLElement): Node | string {
  const thumbnail = card.querySelector('.card-thumb img')
  if (thumbnail) return thumbnail.cloneNode()
  const icon = card.querySelector('.card-icon > svg')
  if (!icon) return ''
  const tile = element('span', 'drag-ghost-icon', icon.cloneNode(true))
  tile.style.color = getComputedStyle(icon).color
  return tile
}

function folderFace(card: HTMLElement, count: number): HTMLElement {
  const tile = element('span', 'drag-ghost-icon', iconElement('fo', 23))
  return face(tile, textOf(card.querySelector('.folder-card-name')), `y ${count - 1} más · ${count} carpetas`)
}

function face(picture: Node | string, name: string, meta: string): HTMLElement {
  const text = element('span', 'drag-ghost-text', element('b', '', name), element('small', '', meta))
  return element('div', 'drag-ghost-face', picture, text)
}

function textOf(node: Element | null): string {
  return node?.textContent.trim() ?? ''
}

/** Names come from people and files: strings become text, never markup. */
function element(tag: string, className: string, ...children: (Node | string)[]): HTMLElement {
  const made = Object.assign(document.createElement(tag), { className })
  made.append(...children)
  return made
}
