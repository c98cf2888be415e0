const [QUOTE, BACKSLASH, LIST, LIST_END, RECORD, RECORD_END] = [...'"\\[]{}'].map(sign => sign.charCodeAt(0))

/**
 * Parses a JSON file, even one that is too long for a single string: the records in the lists directly below the file's
 * root, such as a backup's sessions, are parsed one by one. The file is read `piece` bytes at a time.
 */
export async function readJsonFile(file: Blob, piece = 16_000_000): Promise<unknown> {
  const decoder = new TextDecoder()
  const edgesIn = recordEdgeFinder()
  const records: unknown[] = []
  /** The file's text without those records: in place of each stands `{"index": …}`. */
  let rest = ''
  let text = ''
  let source = file
  const read = (start: number) => source.slice(start, start + piece).arrayBuffer()

  for (let start = 0; start < file.size; start += piece) {
    const content = await read(start).catch(async () => {
      // Android can read some files only from their beginning, such as those on Google Drive: a copy of the whole has no such limit.
      source = new Blob([await file.arrayBuffer()])
      return read(start)
    })
    const bytes = new Uint8Array(content)
    let taken = 0
    const take = (end: number) => {
      text += decoder.decode(bytes.subarray(taken, end), { stream: true })
      taken = end
    }
    for (const { at, ends } of edgesIn(bytes)) {
      take(at)
      if (ends) rest += JSON.stringify({ index: records.push(JSON.parse(text)) - 1 })
      else rest += text
      text = ''
    }
    take(bytes.length)
  }

  const value: unknown = JSON.parse(rest + text)
  for (const list of Object.values(value ?? {}).filter(Array.isArray))
    for (const [at, entry] of list.entries()) if (entry?.index >= 0) list[at] = records[entry.index]
  return value
}

/** The `accept` of a file field. Some Androids don't know this type of file: their chooser would grey out every backup. */
export function jsonFileTypes(): string {
  return navigator.userAgent.includes('Android') ? '' : '.json,application/json'
}

/**
 * Returns a function to call with one piece of the file after the other. It finds where the records in the lists directly
 * below the file's root begin and end.
 */
function recordEdgeFinder() {
  let isText = false
  let isSkipped = false
  let depth = 0
  let isInList = false

  return function* (bytes: Uint8Array): Generator<{ at: number; ends: boolean }> {
    for (let at = 0; at < bytes.length; at++) {
      const sign = bytes[at]
      if (isSkipped) isSkipped = false
      else if (sign === QUOTE) isText = !isText
      else if (isText) isSkipped = sign === BACKSLASH
      else if (sign === LIST || sign === RECORD) {
        depth++
        if (depth === 2) isInList = sign === LIST
        if (depth === 3 && isInList && sign === RECORD) yield { at, ends: false }
      } else if (sign === LIST_END || sign === RECORD_END) {
        if (depth === 3 && isInList && sign === RECORD_END) yield { at: at + 1, ends: true }
        depth--
      }
    }
  }
}
