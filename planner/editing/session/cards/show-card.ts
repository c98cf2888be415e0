import { glide } from '../../../shell/base/screen.ts'

export function cardOf(blockId: string): HTMLElement | null {
  return document.querySelector(`.block[data-id="${CSS.escape(blockId)}"]`)
}

/** Scrolls to a card that has just been added, once it is laid out. */
export function showNewCard(blockId: string, block: 'start' | 'center'): void {
  setTimeout(() => {
    const card = cardOf(blockId)
    // A card that is taller than the screen isn't centred: that would hide its name.
    const fits = !!card && card.getBoundingClientRect().height < window.innerHeight - 140
    card?.scrollIntoView({ block: fits ? block : 'start', behavior: glide() })
  }, 60)
}
