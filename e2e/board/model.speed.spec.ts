import type { Board, SketchStroke } from '../../tesel/model/types.ts'
import { expect, type Page } from '../harness.ts'
import { test } from './model.ts'
import { crowd } from './pieces.ts'

function scribble(strokes: number): SketchStroke[] {
  const wave = (i: number) =>
    Array.from({ length: 80 }, (_, j) => Math.round(100 * (9 + 8 * Math.sin(i + j / 20))) / 100)
  return Array.from({ length: strokes }, (_, i) => ({ id: `s${i}`, t: 'pen', c: 'auto', p: wave(i) }))
}

/** What an editor does with a board, in milliseconds: the best of many runs, since others use the machine too. */
async function measure(page: Page, board: Board) {
  return page.evaluate(board => {
    model.boardContext.board = board
    const layer = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
    document.body.append(layer)
    const markup = () => String(model.renderItemsSvg(model.boardContext.board!.items, model.THEMES.dark, 1))
    const show = (text: string) => {
      layer.innerHTML = text
      layer.getBBox()
    }
    const frame = () => {
      model.resolveAnchors()
      show(markup())
    }
    const best = (run: () => void) => {
      const times = Array.from({ length: 25 }, () => {
        const start = performance.now()
        run()
        return performance.now() - start
      })
      return Math.min(...times)
    }
    frame()
    const ready = markup()
    return {
      floor: best(() => show(ready)),
      frame: best(frame),
      labels: best(() => {
        for (const item of board.items) if (item.t === 'tok') delete item.la
        model.placeTokenLabels()
      }),
      undo: best(() => {
        model.pushUndo()
        model.undo()
        frame()
      }),
    }
  }, board)
}

test('a live frame costs at most twice what the browser takes to show it', async ({ modelPage }) => {
  const few = await measure(modelPage, crowd(35, 35, 30))
  const many = await measure(modelPage, crowd(105, 105, 90))
  expect(few.frame).toBeLessThan(Math.max(16, 2 * few.floor))
  expect(many.frame).toBeLessThan(Math.max(35, 2 * many.floor))
  expect(many.frame / few.frame).toBeLessThan(4)
  expect(many.undo).toBeLessThan(60)
})

test('40 labels find their place among 60 lines in 30 ms', async ({ modelPage }) => {
  expect((await measure(modelPage, crowd(40, 60, 20))).labels).toBeLessThan(30)
})

test('a picture takes less than 3 s; one of 300 items never stops the hand for long', async ({
  modelPage,
}) => {
  const crowded = crowd(105, 105, 90)
  for (const board of [crowded, { ...crowd(10, 10, 10), sk: { v: 1 as const, s: scribble(1500) } }]) {
    const { total, longest } = await modelPage.evaluate(async board => {
      const paint = async () => {
        const tasks = [0]
        const observer = new PerformanceObserver(list => {
          tasks.push(...list.getEntries().map(({ duration }) => duration))
        })
        observer.observe({ entryTypes: ['longtask'] })
        const start = performance.now()
        await model.renderBoardImage(board, { header: true, legend: true }, { name: '', club: '', crest: '' })
        const total = performance.now() - start
        await new Promise(done => setTimeout(done, 100))
        observer.disconnect()
        return { total, longest: Math.max(...tasks) }
      }
      const runs = [await paint(), await paint(), await paint(), await paint()]
      return {
        total: Math.min(...runs.map(({ total }) => total)),
        longest: Math.min(...runs.map(({ longest }) => longest)),
      }
    }, board)
    expect(total).toBeLessThan(3000)
    if (board === crowded) expect(longest).toBeLessThan(200)
  }
})

test('1,500 strokes are shown in 100 ms', async ({ modelPage }) => {
  const time = await modelPage.evaluate(strokes => {
    const layer = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
    document.body.append(layer)
    const paint = () => {
      const start = performance.now()
      layer.innerHTML = String(model.renderSketchSvg({ v: 1, s: strokes }, model.THEMES.dark, 1))
      layer.getBBox()
      return performance.now() - start
    }
    return Math.min(...Array.from({ length: 9 }, paint))
  }, scribble(1500))
  expect(time).toBeLessThan(100)
})
