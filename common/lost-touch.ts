interface Press {
  readonly pointerType: string
}

/**
 * Whether `press` is over, though its end never reached the page. A later press, `next`, shows this: it is primary only if
 * no other pointer of its type is down. A palm's touch doesn't show whether a pen is down.
 */
export function endWasLost(press: Press, next: PointerEvent): boolean {
  return next.isPrimary && next.pointerType === press.pointerType
}
