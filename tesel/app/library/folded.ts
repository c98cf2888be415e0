import { readLocalJson, writeLocal } from '../../../common/local-storage.ts'

/** Which parts of a list are folded, remembered on the device under a key of its own. */
class Folded {
  readonly #folded: Map<string, boolean>

  constructor(readonly key: string) {
    const stored = readLocalJson(key)
    this.#folded = new Map(typeof stored === 'object' ? Object.entries(stored as object) : [])
  }

  has(part: string): boolean {
    return this.#folded.get(part) === true
  }

  toggle(part: string): void {
    this.set(part, !this.has(part))
  }

  set(part: string, folded: boolean): void {
    this.#folded.set(part, folded)
    writeLocal(this.key, JSON.stringify(Object.fromEntries(this.#folded)))
  }
}

/** The sections of the library panel, and the folders of its tree. */
export const foldedLibrarySections = new Folded('velmar-tesel-carpetas')
export const foldedTreeFolders = new Folded('velmar-tesel-arbol')
