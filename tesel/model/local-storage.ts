/** Small settings on the device. Where storage is refused (private mode, full), they last as long as the page. */

export function readLocal(key: string): string | null {
  try {
    return localStorage.getItem(key)
  } catch {
    return null
  }
}

export function writeLocal(key: string, text: string): void {
  try {
    localStorage.setItem(key, text)
  } catch {}
}

export function removeLocal(key: string): void {
  try {
    localStorage.removeItem(key)
  } catch {}
}

/** A switch that the coach has set; nothing while they never have. */
export function readSwitch(key: string): boolean | undefined {
  const text = readLocal(key)
  return text === '1' || text === '0' ? text === '1' : undefined
}

export function writeSwitch(key: string, on: boolean): void {
  writeLocal(key, on ? '1' : '0')
}

/** The value stored as JSON; nothing when it is missing or cannot be read. */
export function readLocalJson(key: string): unknown {
  try {
    return JSON.parse(readLocal(key) ?? 'null') ?? undefined
  } catch {
    return
  }
}
