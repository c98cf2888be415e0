import type { CDPSession, Page } from '@playwright/test'

/** A finger on the screen, in pixels. */
export interface Finger {
  x: number
  y: number
  id?: number
}

/** One session for each page: when it ends, it takes the fingers away. */
const screens = new WeakMap<Page, Promise<CDPSession>>()

/** Puts fingers down, moves or lifts them as a real screen does; the test tool itself can only tap. */
export async function sendTouch(
  page: Page,
  type: 'touchStart' | 'touchMove' | 'touchEnd',
  touchPoints: Finger[],
): Promise<void> {
  const screen = screens.get(page) ?? page.context().newCDPSession(page)
  screens.set(page, screen)
  await (await screen).send('Input.dispatchTouchEvent', { type, touchPoints })
}
