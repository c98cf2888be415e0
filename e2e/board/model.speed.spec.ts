import type { Board, SketchStroke } from '../../tesel/model/types.ts'
import type { Page } from '../harness.ts'
import { expectUsuallyUnder } from '../speed.ts'
import { workOf } from '../work.ts'
import { crowd } from './items.ts'
import { test } from './model.ts'

function scribble(strokes: number): SketchStroke[] {
  const wave = (i: number) =>
    Array.from({ length: 80 }, (_, j) => Math.round(100 * (9 + 8 * Math.sin(i + j / 20))) / 100)
  return Array.from({ length: strokes }, (_, i) => ({ id: `s${i}`, t: 'pen', c: 'auto', p: wave(i) }))
}

/**
 * Measures what an editor does with a board: the median of several runs, in milliseconds. `floor` is the time that the
 * browser needs to show the finished markup.
 */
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
    const medianTime = (run: () => void) => {
      const times = Array.from({ length: 11 }, () => {
        const start = performance.now()
        run()
        return performance.now() - start
      })
      return times.sort((a, b) => a - b)[5]!
    }
    frame()
    const ready = markup()
    return {
      floor: medianTime(() => show(ready)),
      frame: medianTime(frame),
      undo: medianTime(() => {
        model.pushUndo()
        model.undo()
        frame()
      }),
    }
  }, board)
}

test('repainting a board takes at most twice as long as showing its markup', async ({ modelPage }) => {
  await expectUsuallyUnder(async () => {
    const few = await measure(modelPage, crowd(35, 35, 30))
    const many = await measure(modelPage, crowd(105, 105, 90))
    return [
      ['a live frame among 100 items', few.frame, Math.max(16, 2 * few.floor)],
      ['among 300', many.frame, Math.max(35, 2 * many.floor)],
      ['300 against 100', many.frame / few.frame, 4, 'times'],
      ['an undo among 300', many.undo, 60],
    ]
  })
})

test('40 labels find their place among 60 lines in 30 ms', async ({ modelPage }) => {
  const placingTime = () =>
    modelPage.evaluate(
      board => {
        model.boardContext.board = board
        const start = performance.now()
        model.placeTokenLabels()
        return performance.now() - start
      },
      crowd(40, 60, 20),
    )
  await expectUsuallyUnder(async () => [['placing 40 labels', await placingTime(), 30]])
})

test('a picture takes less than 3 s; one of 300 items never blocks the page for long', async ({
  modelPage,
}) => {
  const paint = (board: Board) =>
    modelPage.evaluate(async board => {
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
    }, board)
  const crowded = crowd(105, 105, 90)
  const scribbled = { ...crowd(10, 10, 10), sk: { v: 1 as const, s: scribble(1500) } }
  await expectUsuallyUnder(async () => {
    const { total, longest } = await paint(crowded)
    return [
      ['a picture of 300 items', total, 3000],
      ['its longest task', longest, 200],
    ]
  })
  await expectUsuallyUnder(async () => [['a picture of 1,500 strokes', (await paint(scribbled)).total, 3000]])
})

test('1,500 strokes are shown in 100 ms', async ({ modelPage }) => {
  const strokes = await modelPage.evaluateHandle(strokes => strokes, scribble(1500))
  const show = () =>
    workOf(modelPage, () =>
      strokes.evaluate(strokes => {
        const layer = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
        document.body.replaceChildren(layer)
        layer.innerHTML = String(model.renderSketchSvg({ v: 1, s: strokes }, model.THEMES.dark, 1))
        layer.getBBox()
      }),
    )
  await expectUsuallyUnder(async () => [['showing 1,500 strokes', await show(), 100]])
})
