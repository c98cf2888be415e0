interface Press {
  readonly pointerType: string
}

/**
 * Whether `press` is over, though its end never reached the page. The press `next` tells: it is primary only if no other pointer
 * of its type is down. A palm says nothing about a pen.
 */
export function endWasLost(press: Press, next: PointerEvent): boolean {
  return next.isPrimary && next.pointerType === press.pointerType
}
