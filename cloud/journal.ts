import { appendFileSync, closeSync, existsSync, mkdirSync, openSync, readFileSync, renameSync } from 'node:fs'
import { dirname } from 'node:path'

/** How much may be written before the file is put in order again. */
const MOST_GROWTH = 200_000_000

/**
 * A file of one JSON entry a line that only grows: what was answered as stored is in it, and a kill in the
 * middle of a line costs that line only, which nobody was told about.
 */
export class Journal<Entry> {
  private grown = 0

  constructor(
    private readonly file: string,
    /** The entries that still count. */
    private readonly current: () => Iterable<Entry>,
  ) {
    mkdirSync(dirname(file), { recursive: true })
  }

  *read(): Generator<Entry> {
    if (!existsSync(this.file)) return
    for (const line of readFileSync(this.file, 'utf8').split('\n')) {
      try {
        if (line) yield JSON.parse(line)
      } catch {
        // The process ended, or the disk was full, while this line was written.
      }
    }
  }

  append(entry: Entry): void {
    if (this.grown > MOST_GROWTH) this.compact()
    const line = written(entry)
    appendFileSync(this.file, line)
    this.grown += line.length
  }

  /** Puts the entries that still count in place of all others. */
  compact(): void {
    const next = `${this.file}.new`
    const out = openSync(next, 'w')
    for (const entry of this.current()) appendFileSync(out, written(entry))
    closeSync(out)
    renameSync(next, this.file)
    this.grown = 0
  }
}

/** The line feed comes first, so that a line never goes on where half of another one stands. */
const written = (entry: unknown) => `\n${JSON.stringify(entry)}`
