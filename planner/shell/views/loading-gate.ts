import { useSyncExternalStore } from 'react'

/** How long the app stays covered at most while a profile's data are loading. */
export const LOAD_GATE_MS = 20_000

export type LoadedPart = 'club' | 'datos'

/** The key of a load, made of the profile whose data are shown and the one that is open. For a guest, these differ. */
export const loadKey = (shownId: string, enteredId: string): string => `${shownId}|${enteredId}`

let key = ''
let parts = new Set<LoadedPart>()
let splashDone = false
let version = 0
const subscribers = new Set<() => void>()

/** Notes that a part of a load has arrived, and forgets any other load. So don't call it for a load that was replaced. */
export function markLoaded(forKey: string, part: LoadedPart): void {
  if (forKey !== key) {
    key = forKey
    parts = new Set()
  }
  if (parts.has(part)) return
  parts.add(part)
  notify()
}

export function resetLoaded(): void {
  if (!key) return
  key = ''
  parts = new Set()
  notify()
}

export function isLoaded(forKey: string): boolean {
  return forKey === key && parts.has('club') && parts.has('datos')
}

/** Sets whether the splash screen may disappear. */
export function setSplashDone(done: boolean): void {
  if (done === splashDone) return
  splashDone = done
  notify()
}

export const useLoadedVersion = (): number => useSyncExternalStore(subscribe, () => version)

export const useSplashDone = (): boolean => useSyncExternalStore(subscribe, () => splashDone)

function notify() {
  version++
  for (const call of subscribers) call()
}

function subscribe(call: () => void): () => void {
  subscribers.add(call)
  return () => subscribers.delete(call)
}
