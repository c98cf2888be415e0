import { appendFileSync, closeSync, existsSync, mkdirSync, openSync, readFileSync, renameSync } from 'node:fs'
import { dirname } from 'node:path'

/** How many characters may be appended before the file is compacted. */
const MOST_GROWTH = 200_000_000

/**
 * An append-only file with one JSON entry a line, written before a client hears that its change is stored. If the
 * process is killed in the middle of a line, only that line is lost.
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
    const line = lineOf(entry)
    appendFileSync(this.file, line)
    this.grown += line.length
  }

  /** Rewrites the file with only the entries that still count. */
  compact(): void {
    const next = `${this.file}.new`
    const out = openSync(next, 'w')
    for (const entry of this.current()) appendFileSync(out, lineOf(entry))
    closeSync(out)
    renameSync(next, this.file)
    this.grown = 0
  }
}

/** The line feed comes first, so that an entry never continues a half-written line. */
const lineOf = (entry: unknown) => `\n${JSON.stringify(entry)}`
