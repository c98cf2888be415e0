interface Press {
  readonly pointerType: string
}

/**
 * The end of a touch may never reach the page. Whether that happened to `press`, as the press `next` shows. One pointer of each
 * type is primary, so a palm on the screen doesn't end what a pen carries.
 */
export function endWasLost(press: Press, next: PointerEvent): boolean {
  return next.isPrimary && next.pointerType === press.pointerType
}
