/** Whether the browser stands on Safari's engine, as all browsers on iPhones do. */
export function hasSafariEngine(): boolean {
  return !!globalThis.navigator?.vendor?.startsWith('Apple')
}
