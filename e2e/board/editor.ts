import type { Board, BoardItem, Point } from '../../tesel/model/types.ts'
import { bundlePage, servePage } from '../bundle.ts'
import { test as base, expect, type Page } from '../harness.ts'
import { sendTouch } from '../touch.ts'
import type {} from './editor-page.tsx'

export { expect }

/** Tests of the board's editor without the app around it. `coach` taps and drags on the field; places are in metres. */
export const test = base.extend<{ coach: Coach }>({
  coach: async ({ page, context }, use) => {
    await servePage(context, 'board-editor.html*', await bundlePage(`${import.meta.dirname}/editor-page.tsx`))
    await page.goto('board-editor.html?embed=1')
    await use(new Coach(page))
  },
})

export class Coach {
  private fingers = 0

  constructor(readonly page: Page) {}

  /** Opens a board with these items. */
  async open(items: Partial<BoardItem>[], more: Partial<Board> = {}): Promise<void> {
    await this.page.evaluate(board => editor.openBoard({ ...editor.newBoard('Prueba'), ...board }), {
      items,
      ...more,
    } as Partial<Board>)
  }

  /** Takes a tool of the palette by its key, without looking for its tile. The active tool is put back instead. */
  async pick(tool: string): Promise<void> {
    await this.page.evaluate(key => editor.pickTool(key), tool)
  }

  /** Where a point of the field is on the page. */
  async at(x: number, y: number): Promise<Point> {
    return this.page.evaluate(
      ([x, y]) => {
        const matrix = document.querySelector<SVGSVGElement>('#svg')!.getScreenCTM()!
        const at = new DOMPoint(x, y).matrixTransform(matrix)
        return { x: at.x, y: at.y }
      },
      [x, y] as const,
    )
  }

  async tap(x: number, y: number, button: 'left' | 'right' = 'left'): Promise<void> {
    const at = await this.at(x, y)
    await this.page.mouse.click(at.x, at.y, { button })
  }

  async drag(...way: readonly (readonly [number, number])[]): Promise<void> {
    const [from, ...to] = await Promise.all(way.map(([x, y]) => this.at(x, y)))
    await this.page.mouse.move(from!.x, from!.y)
    await this.page.mouse.down()
    for (const at of to) await this.page.mouse.move(at.x, at.y, { steps: 8 })
    await this.page.mouse.up()
  }

  /** Drags a handle of the selection by so many metres. */
  async dragHandle(key: string, dx: number, dy: number): Promise<void> {
    const from = await this.handle(key)
    const scale = (await this.at(1, 0)).x - (await this.at(0, 0)).x
    await this.page.mouse.move(from.x, from.y)
    await this.page.mouse.down()
    await this.page.mouse.move(from.x + dx * scale, from.y + dy * scale, { steps: 8 })
    await this.page.mouse.up()
  }

  async handle(key: string): Promise<Point> {
    const box = (await this.page.locator(`#gSel [data-h="${key}"]`).boundingBox())!
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 }
  }

  /** The board's items as they would be stored. */
  async items(): Promise<BoardItem[]> {
    return this.page.evaluate(() => JSON.parse(JSON.stringify(editor.boardContext.board!.items)))
  }

  async item<T extends BoardItem>(id: string): Promise<T> {
    return (await this.items()).find(item => item.id === id) as T
  }

  async selected(): Promise<string[]> {
    return this.page.evaluate(() => [editor.session.sel, ...editor.session.multi].flatMap(id => id ?? []))
  }

  async undoSteps(): Promise<number> {
    return this.page.evaluate(() => editor.session.undoS.length)
  }

  /** Counts the changes inside elements of the page. The returned function tells how many there were since. */
  async countChanges(selector: string): Promise<() => Promise<number>> {
    const count = await this.page.evaluateHandle(selector => {
      const count = { changes: 0 }
      const observer = new MutationObserver(list => {
        count.changes += list.length
      })
      for (const element of document.querySelectorAll(selector))
        observer.observe(element, { childList: true, subtree: true, attributes: true, characterData: true })
      return count
    }, selector)
    return () => count.evaluate(({ changes }) => changes)
  }

  toast() {
    return this.page.locator('#toast')
  }

  /** Puts fingers on the screen, moves and lifts them. Each frame has the places of all fingers at that moment. */
  async touch(...frames: readonly (readonly Point[])[]): Promise<void> {
    for (const points of frames) {
      const change = points.length - this.fingers
      this.fingers = points.length
      const type = change > 0 ? 'touchStart' : change < 0 ? 'touchEnd' : 'touchMove'
      await sendTouch(
        this.page,
        type,
        points.map(({ x, y }, id) => ({ x, y, id })),
      )
    }
  }
}
