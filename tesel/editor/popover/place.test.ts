import { expect, test } from 'vitest'
import { bestPlace, fittedHeight } from './place.ts'

const stage = { w: 800, h: 500 }
const popover = { w: 300, h: 200 }

test.each([
  ['above the selection', { x: 400, y: 300, w: 40, h: 40 }, [270, 90]],
  ['below it near the top edge', { x: 400, y: 20, w: 40, h: 40 }, [270, 70]],
  ['held inside the stage', { x: 10, y: 300, w: 40, h: 40 }, [8, 90]],
  ['beside a high one', { x: 400, y: 10, w: 40, h: 480 }, [450, 150]],
  ['in the first corner where everything is covered alike', { x: 0, y: 0, w: 800, h: 500 }, [250, 8]],
])('%s', (_, selection, [x, y]) => {
  expect(bestPlace(popover, stage, selection)).toEqual({ x, y })
})

test.each([
  ['it fits where it is', 200, 100, 500, { max: undefined, top: 100 }],
  ['it moves up to stay in sight', 200, 400, 500, { max: undefined, top: 292 }],
  ['it shrinks and scrolls above the soft keyboard', 300, 40, 200, { max: 184, top: 8 }],
])('%s', (_, content, top, visible, fitted) => {
  expect(fittedHeight(content, top, visible)).toEqual(fitted)
})
