import { expect, test } from 'vitest'
import { Bars } from './bar-auto-hide.ts'

/** A phone's page of 3,000 pixels under a window of 800. */
function pageOf(overrides: object = {}) {
  const on = new Set<string>()
  const classes = {
    contains: (name: string) => on.has(name),
    toggle: (name: string, force?: boolean) => {
      on[force ? 'add' : 'delete'](name)
      return !!force
    },
  }
  const page = {
    y: 0,
    max: 2200,
    height: 800,
    isPhone: true,
    isCalendar: false,
    isParked: false,
    isCovered: false,
    ...overrides,
  }
  let time = 10_000
  const bars = new Bars(
    () => ({ ...page }),
    classes,
    () => time,
  )
  /** Scrolls to `y` in one go. Returns the classes that are set then. */
  const to = (y: number) => {
    const down = y > page.y
    page.y = y
    bars.scrolled()
    bars[down ? 'down' : 'up']()
    return [...on].sort().join(' ')
  }
  const settle = () => {
    bars.settled()
    return [...on].sort().join(' ')
  }
  return { page, to, settle, wait: (ms: number) => (time += ms) }
}

test('scrolling down hides the bars; scrolling up shows them, and far down also the button to the top', () => {
  const { to } = pageOf()
  expect([to(100), to(300), to(200), to(500), to(1200), to(1100), to(1300), to(0)]).toEqual([
    'fabh', // the buttons are hidden before the top bar
    'fabh kth',
    '',
    'fabh kth',
    'fabh kth',
    'kup',
    'fabh kth',
    '',
  ])
})

test('a short page keeps its bars', () => {
  expect(pageOf({ max: 250 }).to(200)).toBe('')
})

test('scrolling in an open menu or dialog neither hides nor shows bars', () => {
  const { to, page } = pageOf()
  to(300)
  page.isCovered = true
  expect([to(200), to(500)]).toEqual(['fabh kth', 'fabh kth'])
  page.isCovered = false
  to(300)
  page.isCovered = true
  expect(to(500)).toBe('')
})

test("on a phone's calendar, only the floating buttons come back; they stay once the grid is under the header", () => {
  const { to, page } = pageOf({ isCalendar: true })
  expect([to(100), to(50)]).toEqual(['fabh kth', 'kth'])
  page.isParked = true
  expect(to(300)).toBe('kth')
})

test('opening or closing the keyboard brings no bar back', () => {
  const { to, page, wait } = pageOf()
  to(600)
  page.height = 500
  expect(to(500)).toBe('fabh kth')
  wait(701)
  expect(to(400)).toBe('kup')
})

test('at the end of a long page all bars show', () => {
  const { to, settle } = pageOf()
  to(2190)
  expect(settle()).toBe('kup')
})
