import type { CDPSession, Locator, Page } from '@playwright/test'

/** A finger on the screen, in pixels. */
export interface Finger {
  x: number
  y: number
  id?: number
}

/** The connection through which each page is touched. It stays open: when it closes, the browser lifts the fingers. */
const connections = new WeakMap<Page, Promise<CDPSession>>()

/** Puts fingers down, moves or lifts them as a real screen does; the test tool itself can only tap. */
export async function sendTouch(
  page: Page,
  type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel',
  touchPoints: Finger[],
  /** The touch's own time stamp, in ms. It keeps a gesture quick on a slow machine. */
  time?: number,
): Promise<void> {
  const connection = connections.get(page) ?? page.context().newCDPSession(page)
  connections.set(page, connection)
  await (await connection).send('Input.dispatchTouchEvent', {
    type,
    touchPoints,
    ...(time && { timestamp: time / 1000 }),
  })
}

/** Draws a line with a pen. `meanwhile` runs in the middle of it. */
export async function drawWithPen(
  page: Page,
  from: Finger,
  to: Finger,
  meanwhile?: () => Promise<void>,
): Promise<void> {
  const screen = await page.context().newCDPSession(page)
  const pen = (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', { x, y }: Finger) =>
    screen.send('Input.dispatchMouseEvent', { type, x, y, button: 'left', clickCount: 1, pointerType: 'pen' })
  await pen('mousePressed', from)
  await pen('mouseMoved', { x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 })
  await meanwhile?.()
  await pen('mouseMoved', to)
  await pen('mouseReleased', to)
}

/** Lifts all fingers, or runs `touch`, but the page misses that they are lifted, as it may after a gesture of the system. */
export async function loseTouch(page: Page, touch = () => sendTouch(page, 'touchEnd', [])): Promise<void> {
  const hears = await page.evaluateHandle(() => {
    const deaf = new AbortController()
    const options = { capture: true, signal: deaf.signal }
    for (const end of ['pointerup', 'pointercancel', 'lostpointercapture', 'touchend', 'touchcancel'])
      window.addEventListener(end, event => event.stopImmediatePropagation(), options)
    return deaf
  })
  await touch()
  await hears.evaluate(deaf => deaf.abort())
}

/** Plays a gesture. Each frame has the positions of all fingers, and follows after 20 ms. At the end, they are lifted. */
export async function gesture(page: Page, ...frames: readonly (readonly Finger[])[]): Promise<void> {
  const start = Date.now() - 20 * frames.length
  for (const [at, fingers] of [...frames, []].entries()) {
    const change = fingers.length - (frames[at - 1]?.length ?? 0)
    const type = change > 0 ? 'touchStart' : change < 0 ? 'touchEnd' : 'touchMove'
    await sendTouch(
      page,
      type,
      fingers.map((finger, id) => ({ id, ...finger })),
      start + 20 * at,
    )
  }
}

/** Moves a finger by `dx` and `dy` pixels from the middle of an element. */
export async function swipeFrom(element: Locator, dx: number, dy = 0): Promise<void> {
  const { x, y } = await middleOf(element)
  // The finger rests before it is lifted. Otherwise this is a fling, after which the browser ignores the next tap.
  const frames = [0, 0.25, 0.5, 0.75, 1, 1, 1, 1, 1, 1].map(share => [
    { x: x + dx * share, y: y + dy * share },
  ])
  await gesture(element.page(), ...frames)
}

export async function middleOf(element: Locator): Promise<Finger> {
  await element.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await element.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}
