import { beforeEach, expect, test, vi } from 'vitest'
import { BackStack } from './back-stack.ts'

/** A simulated browser history. Moves happen only when `arrive` is called; `left` tells whether the app was left. */
class Browser {
  entries: unknown[] = [null]
  at = 0
  left = false
  private untouched = true
  /** Set if the page adds an entry before it is touched: "back" then skips all its entries, as in real browsers. */
  private skips = false
  private moves: number[] = []
  readonly stack: BackStack

  constructor() {
    this.stack = new BackStack(this)
  }

  get state() {
    return this.entries[this.at]
  }

  pushState(state: unknown) {
    this.skips ||= this.untouched
    this.entries = [...this.entries.slice(0, ++this.at), state]
  }

  go(steps: number) {
    this.moves.push(steps)
  }

  /** The browser's back button. */
  async back() {
    await this.arrive()
    this.untouched = true
    this.go(this.skips ? -this.entries.length : -1)
    await this.arrive()
  }

  touch() {
    this.untouched = false
    this.stack.touched()
  }

  async arrive() {
    await Promise.resolve()
    for (const steps of this.moves.splice(0)) {
      this.left ||= this.at + steps < 0
      this.at = Math.max(0, this.at + steps)
      this.stack.moved()
    }
    if (this.moves.length) await this.arrive()
  }
}

let browser: Browser
const closed: string[] = []
const open = (name: string) => browser.stack.push(() => closed.push(name))

beforeEach(() => {
  browser = new Browser()
  browser.touch()
  closed.length = 0
})

test('back closes what has opened by itself before the first touch', async () => {
  browser = new Browser()
  open('recovery')
  browser.touch()
  await browser.back()
  expect([closed, browser.left]).toEqual([['recovery'], false])
})

test('back closes the newest open thing first, and each thing only once', async () => {
  const [removeMenu, removeDialog] = [open('menu'), open('dialog')]
  await browser.back()
  removeDialog()
  await browser.back()
  removeMenu()
  await browser.arrive()
  expect(closed).toEqual(['dialog', 'menu'])
  await browser.back()
  expect(browser.left).toBe(true)
})

test('the next back closes a dialog that opened as another one closed, or just after', async () => {
  open('pin')()
  open('form')
  expect(browser.entries).toHaveLength(2)
  await browser.back()
  open('pin')()
  await Promise.resolve()
  open('editor')
  await browser.back()
  expect(closed).toEqual(['form', 'editor'])
  expect(browser.left).toBe(false)
})

test('closing things by their own buttons removes their history entries, in any order', async () => {
  const [removeMenu, removeQuestion, removeDialog] = [open('menu'), open('question'), open('dialog')]
  removeMenu()
  await browser.arrive()
  await browser.back()
  expect(closed).toEqual(['dialog'])
  removeDialog()
  removeQuestion()
  await browser.arrive()
  expect(browser.at).toBe(0)
})

test('Escape closes the newest open thing, which stays registered until its owner removes it', () => {
  const remove = open('dialog')
  expect(browser.stack.closeNewest()).toBe(true)
  expect(browser.stack.closeNewest()).toBe(true)
  remove()
  expect(browser.stack.closeNewest()).toBe(false)
  expect(closed).toEqual(['dialog', 'dialog'])
})

test('with nothing open, back takes the app home step by step and then leaves it', async () => {
  let view = 'dash'
  const step = vi.fn(() => {
    view = view === 'setclub' ? 'settings' : 'dash'
  })
  browser.stack.registerRoot(step, () => view === 'dash')
  view = 'setclub'
  browser.stack.rearmRoot()
  open('dialog')
  await browser.back()
  expect([closed, step.mock.calls.length]).toEqual([['dialog'], 0])
  await browser.back()
  expect(view).toBe('settings')
  await browser.back()
  expect(view).toBe('dash')
  await browser.back()
  expect([browser.left, step.mock.calls.length]).toEqual([true, 2])
})

test('pressing only back opens and closes the question about unsaved work, and never leaves the app', async () => {
  let closeQuestion = () => {}
  const ask = () => {
    closeQuestion = browser.stack.push(() => {
      closed.push('question')
      closeQuestion()
    })
  }
  browser.stack.registerRoot(ask, () => false)
  for (let press = 0; press < 6; press++) await browser.back()
  expect([closed.length, browser.left]).toEqual([3, false])

  // Once the user presses something in the page, the history gets its two entries: for the question and for the menu.
  await browser.arrive()
  browser.touch()
  open('menu')
  expect(browser.at).toBe(2)
})

test('going home by the menu removes the history entry that let back go home', async () => {
  let view = 'cal'
  browser.stack.registerRoot(
    () => {},
    () => view === 'dash',
  )
  view = 'dash'
  browser.stack.rearmRoot()
  await browser.arrive()
  expect(browser.at).toBe(0)
})

test('a step back that the browser never reports does not keep later dialogs from closing', async () => {
  vi.useFakeTimers()
  const realGo = browser.go
  browser.go = () => {}
  open('frame')()
  await browser.arrive()
  open('dialog')
  vi.runAllTimers()
  vi.useRealTimers()
  browser.go = realGo
  await browser.back()
  expect([closed, browser.left]).toEqual([['dialog'], false])
})
