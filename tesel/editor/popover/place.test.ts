import { expect, test } from 'vitest'
import { bestPlace, fittedHeight, listPlace } from './place.ts'

const stage = { w: 800, h: 500 }
const popover = { w: 300, h: 200 }

test.each([
  ['above the selection', { x: 400, y: 300, w: 40, h: 40 }, [270, 90]],
  ['below a selection near the top edge', { x: 400, y: 20, w: 40, h: 40 }, [270, 70]],
  ['inside the stage for a selection near the left edge', { x: 10, y: 300, w: 40, h: 40 }, [8, 90]],
  ['beside a tall selection', { x: 400, y: 10, w: 40, h: 480 }, [450, 150]],
  ['at the top if the selection fills the stage', { x: 0, y: 0, w: 800, h: 500 }, [250, 8]],
])('the popover appears %s', (_, selection, [x, y]) => {
  expect(bestPlace(popover, stage, selection)).toEqual({ x, y })
})

const low = { w: 800, h: 340 }
const list = { w: 180, h: 200 }

test.each([
  ['under its button', { x: 100, y: 60, w: 60, h: 40 }, [100, 104]],
  ['above its button, near the bottom', { x: 100, y: 290, w: 60, h: 40 }, [100, 86]],
  ['beside its button, if there is no room above or below', { x: 100, y: 150, w: 60, h: 40 }, [164, 132]],
  ['to the left of its button, near the right edge', { x: 700, y: 150, w: 60, h: 40 }, [516, 132]],
])('a list opens %s', (_, button, [x, y]) => {
  expect(listPlace(list, low, button)).toEqual({ x, y })
})

test.each([
  ['it fits where it is', 200, 100, 500, { max: undefined, top: 100 }],
  ['it moves up', 200, 400, 500, { max: undefined, top: 292 }],
  ['it shrinks and scrolls above the soft keyboard', 300, 40, 200, { max: 184, top: 8 }],
])('keeping the popover in sight: %s', (_, content, top, visible, fitted) => {
  expect(fittedHeight(content, top, visible)).toEqual(fitted)
})
