/**
 * Whether a touch is the hand that holds a pen: it may lie on the screen while the pen draws. `pen` is the last event of the
 * pen that is down. A pen is never still: after a second without an event it has gone, though the page wasn't told.
 */
export function isPalm({ pointerType, timeStamp }: PointerEvent, pen: PointerEvent | undefined): boolean {
  return pointerType === 'touch' && !!pen && timeStamp - pen.timeStamp < 1000
}
