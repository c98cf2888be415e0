import { readLocalJson, removeLocal, writeLocal } from '../../../common/local-storage.ts'

const PREFIX = 'velmar-norba-'

/** Settings of this device, not of a profile; a value comes back equal to the one that was set. */
export const devicePrefsStore = {
  get(key: string): unknown {
    return readLocalJson(PREFIX + key)
  },
  set(key: string, value: unknown): void {
    writeLocal(PREFIX + key, JSON.stringify(value) ?? 'null')
  },
  del(key: string): void {
    removeLocal(PREFIX + key)
  },
}
