import { AT_TOP, rested, scrolled } from './scroll-buttons.ts'

/** Shows and hides the two buttons over a list while it is scrolled. */
export function floatOver(list: HTMLElement, newSheet: HTMLElement, toTop: HTMLElement) {
  let state = AT_TOP
  let timer: ReturnType<typeof setTimeout> | undefined
  const where = () => ({
    y: list.scrollTop,
    range: list.scrollHeight - list.clientHeight,
    height: list.clientHeight,
  })
  const show = (next: typeof state) => {
    state = next
    newSheet.classList.toggle('away', !state.newShown)
    toTop.hidden = !state.topShown
  }
  list.addEventListener('scroll', () => {
    show(scrolled(state, where()))
    clearTimeout(timer)
    timer = setTimeout(() => show(rested(state, where())), 150)
  })
  return {
    reset() {
      clearTimeout(timer)
      show(AT_TOP)
    },
    toTop() {
      toTop.hidden = true
      list.scrollTo({ top: 0, behavior: 'smooth' })
    },
  }
}
