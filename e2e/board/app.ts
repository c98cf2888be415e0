import type { BoardDraft } from '../../tesel/model/draft.ts'
import type { Board } from '../../tesel/model/types.ts'
import { readDatabase } from '../device-database.ts'
import { test as base, expect, type Page } from '../harness.ts'
import { Coach } from './editor.ts'

export { expect, type Page }

/** Tests of the whole board app, on its own page; `app` taps and drags on its field. */
export const test = base.extend<{ app: Coach }>({
  app: async ({ page }, use) => {
    await openApp(page)
    await use(new Coach(page))
  },
})

export async function openApp(page: Page): Promise<void> {
  await page.goto('tesel/')
  await untilStarted(page)
}

export async function untilStarted(page: Page): Promise<void> {
  await expect(page.locator('#title')).toBeVisible()
  await expect(page.locator('#splash')).toHaveCount(0)
}

/** Takes a tool by its tile, taps the field at each of the `places` (in metres), and puts the tool back. */
export async function placeItems(
  app: Coach,
  tool: string,
  places: readonly (readonly [number, number])[],
): Promise<void> {
  await app.page.click(`#tools [data-tool="${tool}"]`)
  for (const [x, y] of places) await app.tap(x, y)
  await app.page.keyboard.press('Enter')
}

export const onStage = (page: Page) => page.locator('#gItems [data-id]')

/** The boards that the device holds. */
export async function storedBoards(page: Page): Promise<Board[]> {
  return (await readDatabase(page, 'velmar-tesel', 'boards')) as Board[]
}

/** The open board as the next start will find it. */
export async function storedDraft(page: Page): Promise<Board> {
  const [draft] = (await readDatabase(page, 'velmar-tesel', 'meta', 'draft')) as BoardDraft[]
  return draft!.board
}

/** Puts boards on the device behind the app's back. */
export async function storeBoards(page: Page, boards: readonly Partial<Board>[]): Promise<void> {
  await page.evaluate(
    boards =>
      new Promise<void>(resolve => {
        const opening = indexedDB.open('velmar-tesel')
        opening.onsuccess = () => {
          const writing = opening.result.transaction('boards', 'readwrite')
          for (const board of boards) writing.objectStore('boards').put(board)
          writing.oncomplete = () => {
            opening.result.close()
            resolve()
          }
        }
      }),
    boards,
  )
}
