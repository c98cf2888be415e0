import type { Board } from '../../tesel/model/types.ts'
import type { Page } from '../harness.ts'
import { expectUnder, expectUsuallyUnder, median } from '../speed.ts'
import { test } from './editor.ts'
import { crowd } from './items.ts'

/** Medians of many runs in milliseconds: for a frame of a drag, and for writing the same markup again (`floor`). */
async function measure(page: Page, board: Board) {
  return page.evaluate(board => {
    editor.openBoard(board)
    editor.session.sel = 't3'
    editor.renderBoard()
    const layer = document.querySelector<SVGGElement>('#gItems')!
    const token = editor.boardContext.board!.items[3] as { x: number }
    const markup = layer.innerHTML
    const medianTime = (run: () => void) => {
      const times = Array.from({ length: 11 }, () => {
        const start = performance.now()
        run()
        layer.getBBox()
        return performance.now() - start
      })
      return times.sort((a, b) => a - b)[5]!
    }
    const frame = medianTime(() => {
      token.x += 0.1
      editor.renderHooks.renderLive()
    })
    const floor = medianTime(() => {
      layer.innerHTML = markup
    })
    return { frame, floor }
  }, board)
}

test('a frame of a drag is shown in time, however much is on the board', async ({ coach }) => {
  await expectUsuallyUnder(async () => {
    const few = await measure(coach.page, crowd(35, 35, 30))
    const many = await measure(coach.page, crowd(105, 105, 90))
    return [
      ['a frame of a drag among 100 items', few.frame, Math.max(16, 2 * few.floor)],
      ['among 300', many.frame, Math.max(35, 2 * many.floor)],
      ['300 against 100', many.frame / few.frame, 4, 'times'],
    ]
  })
})

test('in a sketch of 1,500 strokes, adding or removing one is shown at once', async ({ coach }) => {
  const runs = await coach.page.evaluate(() => {
    const stroke = (i: number) => ({
      id: `s${i}`,
      t: 'pen' as const,
      c: 'auto',
      p: Array.from({ length: 80 }, (_, j) => 9 + 8 * Math.sin(i + j / 20)),
    })
    const board = editor.boardContext.board!
    const show = (s: ReturnType<typeof stroke>[]) => {
      const start = performance.now()
      board.sk = { v: 1, s }
      editor.renderHooks.renderSk()
      document.querySelector<SVGGElement>('#gSkDone')!.getBBox()
      return performance.now() - start
    }
    const strokes = Array.from({ length: 1500 }, (_, i) => stroke(i))
    show(strokes)
    return Array.from({ length: 5 }, (_, i) => {
      const more = [...strokes, stroke(2000 + i)]
      return [show(more), show(more.filter((_, place) => place !== 700 + i))]
    })
  })
  const usually = (which: number) => median(runs.map(run => run[which]!))
  expectUnder('one more stroke', usually(0), 50)
  expectUnder('one stroke less', usually(1), 16)
})
