/**
 * Whether a touch is the hand that holds a pen: it may lie on the screen while the pen draws. One of the two is being pressed,
 * and the other is given by its last event. Hands and pens are never still: after a second without an event, that other one has
 * gone, though the page wasn't told.
 */
export function isPalm(touch: PointerEvent | undefined, pen: PointerEvent | undefined): boolean {
  return (
    touch?.pointerType === 'touch' &&
    pen?.pointerType === 'pen' &&
    Math.abs(touch.timeStamp - pen.timeStamp) < 1000
  )
}
