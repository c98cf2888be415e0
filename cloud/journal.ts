import { appendFileSync, existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

/**
 * A file of one JSON entry a line that only grows: what was answered as stored is in it, and a kill in the
 * middle of a line costs that line only, which nobody was told about.
 */
export class Journal<Entry> {
  constructor(private readonly file: string) {
    mkdirSync(dirname(file), { recursive: true })
  }

  *read(): Generator<Entry> {
    if (!existsSync(this.file)) return
    for (const line of readFileSync(this.file, 'utf8').split('\n')) {
      try {
        if (line) yield JSON.parse(line)
      } catch {
        // The process ended while it wrote this line.
      }
    }
  }

  append(entry: Entry): void {
    appendFileSync(this.file, `${JSON.stringify(entry)}\n`)
  }

  /** Puts the entries that still count in place of all others. */
  compact(entries: Iterable<Entry>): void {
    const next = `${this.file}.new`
    writeFileSync(next, '')
    for (const entry of entries) appendFileSync(next, `${JSON.stringify(entry)}\n`)
    renameSync(next, this.file)
  }
}
