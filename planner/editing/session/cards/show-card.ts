import { glide } from '../../../shell/base/screen.ts'

export function cardOf(blockId: string): HTMLElement | null {
  return document.querySelector(`.block[data-id="${CSS.escape(blockId)}"]`)
}

/** Scrolls to a card that has just been added, once it is laid out. */
export function showNewCard(blockId: string, block: 'start' | 'center'): void {
  setTimeout(() => {
    const card = cardOf(blockId)
    // The middle of a card that is taller than the screen would hide its name.
    const fits = !!card && card.getBoundingClientRect().height < window.innerHeight - 140
    card?.scrollIntoView({ block: fits ? block : 'start', behavior: glide() })
  }, 60)
}

/** Where the keyboard goes on when a card goes: the card after it, else the one before it, else the button for new ones. */
export function nextCard(blockId: string): Element | null {
  const cards = [...document.querySelectorAll('.block[data-id]')]
  const place = cards.indexOf(cardOf(blockId)!)
  return cards[place + 1] ?? cards[place - 1] ?? document.querySelector('.add-block')
}
