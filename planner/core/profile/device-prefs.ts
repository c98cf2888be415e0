import { readLocalJson, removeLocal, writeLocal } from '../../../common/local-storage.ts'

const PREFIX = 'velmar-norba-'

/** Settings of this device, not of a profile. */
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
