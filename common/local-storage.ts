/** Small settings on the device. If its storage is full, or refused in private mode, they aren't kept, but nothing fails. */

export function readLocal(key: string): string | null {
  try {
    return localStorage.getItem(key)
  } catch {
    return null
  }
}

/** Returns whether the text was kept: there may be no room for it. */
export function writeLocal(key: string, text: string): boolean {
  try {
    localStorage.setItem(key, text)
    return true
  } catch {
    return false
  }
}

/** Whether there is room for a text of some 10,000 characters. */
export function hasLocalRoom(): boolean {
  const key = 'velmar-room'
  const hasRoom = writeLocal(key, ' '.repeat(10_000))
  removeLocal(key)
  return hasRoom
}

/** A stored on/off setting; `undefined` until the user has set it. */
export function readSwitch(key: string): boolean | undefined {
  const text = readLocal(key)
  return text === '1' || text === '0' ? text === '1' : undefined
}

export function writeSwitch(key: string, on: boolean): void {
  writeLocal(key, on ? '1' : '0')
}

export function removeLocal(key: string): void {
  try {
    localStorage.removeItem(key)
  } catch {}
}

/** The value stored as JSON; `undefined` if it is missing or can't be read. */
export function readLocalJson(key: string): unknown {
  try {
    return JSON.parse(readLocal(key) ?? 'null') ?? undefined
  } catch {
    return
  }
}

/** The stored keys that `isPicked` accepts. */
export function localKeys(isPicked: (key: string) => boolean): string[] {
  try {
    return Object.keys(localStorage).filter(isPicked)
  } catch {
    return []
  }
}

export function removeLocalWhere(isPicked: (key: string) => boolean): void {
  for (const key of localKeys(isPicked)) removeLocal(key)
}
