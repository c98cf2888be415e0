import { expect, test } from 'vitest'
import { type Point, UNZOOMED, ZoomGesture } from './zoom.ts'

const FRAME = { width: 400, height: 300 }
const at = (x: number, y = 0) => ({ x, y })

function tap(gesture: ZoomGesture, point: Point, time: number, held = 50) {
  gesture.down([point], time)
  return gesture.up([], time + held, FRAME)
}

/** Puts two fingers 100 px apart around `from`, and moves them to `width` px apart around `to`. They stay down. */
function pinch(width: number, from = 0, to = from) {
  const gesture = new ZoomGesture()
  gesture.down([at(from - 50)], 0)
  gesture.down([at(from - 50), at(from + 50)], 10)
  gesture.move([at(to - width / 2), at(to + width / 2)], FRAME)
  return gesture
}

test.each([
  ['a double tap', at(150), 300, 50, { s: 2.5, x: -225, y: 0 }],
  ['too late', at(150), 321, 50, UNZOOMED],
  ['too far', at(109), 300, 50, UNZOOMED],
  ['held too long', at(150), 60, 251, UNZOOMED],
])('a second tap: %s', (_, point, time, held, zoom) => {
  const gesture = new ZoomGesture()
  tap(gesture, at(150), 0)
  expect(tap(gesture, point, time, held)).toEqual(zoom)
})

test('a third tap is a first one again, and the fourth zooms out', () => {
  const gesture = new ZoomGesture()
  expect([0, 100, 200, 300].map(time => tap(gesture, at(20), time).s)).toEqual([1, 2.5, 2.5, 1])
})

test.each([
  ['keeps its middle under the fingers', 200, 60, 80, { s: 2, x: -40, y: 0 }],
  ['stops at four times', 900, 0, 0, { s: 4, x: 0, y: 0 }],
  ['leaves no gap beside the image', 150, -100, 100, { s: 1.5, x: 100, y: 0 }],
  ['that is too small to be meant snaps back', 103, 0, 0, UNZOOMED],
  ['never makes the image smaller than its frame', 40, 0, 30, UNZOOMED],
])('a pinch %s', (_, width, from, to, zoom) => {
  expect(pinch(width, from, to).up([], 100, FRAME)).toEqual(zoom)
})

test('the finger that stays after a pinch pans, and is no tap', () => {
  const gesture = pinch(200)
  gesture.up([at(100)], 20, FRAME)
  expect(gesture.move([at(105, -500)], FRAME)).toEqual({ s: 2, x: 5, y: -150 })
  gesture.up([], 30, FRAME)
  expect(tap(gesture, at(100), 40).s).toBe(2)
})
