import { beforeEach, expect, test, vi } from 'vitest'
import { BackStack } from './back-stack.ts'

/** A browser's history: moves arrive later, when `arrive` is called; `left` tells that the app was left. */
class Browser {
  entries: unknown[] = [null]
  at = 0
  left = false
  private moves: number[] = []
  readonly stack: BackStack

  constructor() {
    this.stack = new BackStack(this)
  }

  get state() {
    return this.entries[this.at]
  }

  pushState(state: unknown) {
    this.entries = [...this.entries.slice(0, ++this.at), state]
  }

  go(steps: number) {
    this.moves.push(steps)
  }

  /** The browser's back button. */
  back() {
    this.go(-1)
    this.arrive()
  }

  arrive() {
    for (const steps of this.moves.splice(0)) {
      this.left ||= this.at + steps < 0
      this.at = Math.max(0, this.at + steps)
      this.stack.moved()
    }
    if (this.moves.length) this.arrive()
  }
}

let browser: Browser
const closed: string[] = []
const open = (name: string) => browser.stack.push(() => closed.push(name))

beforeEach(() => {
  browser = new Browser()
  closed.length = 0
})

test('back closes the newest first and each only once', () => {
  const [removeMenu, removeDialog] = [open('menu'), open('dialog')]
  browser.back()
  removeDialog()
  browser.back()
  removeMenu()
  browser.arrive()
  expect(closed).toEqual(['dialog', 'menu'])
  browser.back()
  expect(browser.left).toBe(true)
})

test('a dialog that opens as another closes still takes the next back', () => {
  for (let round = 0; round < 3; round++) {
    const removePin = open('pin')
    removePin()
    open('form')
    browser.arrive()
    browser.back()
  }
  expect(closed).toEqual(['form', 'form', 'form'])
  expect(browser.left).toBe(false)
})

test('whatever closes by its own button leaves no back press behind, in any order', () => {
  const [removeMenu, removeQuestion, removeDialog] = [open('menu'), open('question'), open('dialog')]
  removeMenu()
  browser.arrive()
  browser.back()
  expect(closed).toEqual(['dialog'])
  removeDialog()
  removeQuestion()
  browser.arrive()
  expect(browser.at).toBe(0)
})

test('Escape runs the newest close and leaves it registered until its owner is done', () => {
  const remove = open('dialog')
  expect(browser.stack.closeNewest()).toBe(true)
  expect(browser.stack.closeNewest()).toBe(true)
  remove()
  expect(browser.stack.closeNewest()).toBe(false)
  expect(closed).toEqual(['dialog', 'dialog'])
})

test('with nothing open, back takes the app home step by step and then leaves it', () => {
  let view = 'dash'
  const step = vi.fn(() => {
    view = view === 'setclub' ? 'settings' : 'dash'
  })
  browser.stack.registerRoot(step, () => view === 'dash')
  view = 'setclub'
  browser.stack.rearmRoot()
  open('dialog')
  browser.back()
  expect([closed, step.mock.calls.length]).toEqual([['dialog'], 0])
  browser.back()
  expect(view).toBe('settings')
  browser.back()
  expect(view).toBe('dash')
  browser.back()
  expect([browser.left, step.mock.calls.length]).toEqual([true, 2])
})

test('going home by the menu takes back the entry of the root step', () => {
  let view = 'cal'
  browser.stack.registerRoot(
    () => {},
    () => view === 'dash',
  )
  view = 'dash'
  browser.stack.rearmRoot()
  browser.arrive()
  expect(browser.at).toBe(0)
})

test('a step back that the page is never told of does not keep later dialogs from closing', () => {
  vi.useFakeTimers()
  const heard = browser.go
  browser.go = () => {}
  open('frame')()
  open('dialog')
  vi.runAllTimers()
  vi.useRealTimers()
  browser.go = heard
  browser.back()
  expect([closed, browser.left]).toEqual([['dialog'], false])
})
