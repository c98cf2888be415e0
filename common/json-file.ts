const [QUOTE, BACKSLASH, LIST, LIST_END, RECORD, RECORD_END] = [...'"\\[]{}'].map(sign => sign.charCodeAt(0))

/**
 * What `JSON.parse` makes of a file's text, also of a file that is longer than a text can be: the records in the outermost
 * lists, such as the sessions of a backup, are parsed one by one. It reads `piece` bytes at a time.
 */
export async function readJsonFile(file: Blob, piece = 16_000_000): Promise<unknown> {
  const decoder = new TextDecoder()
  const records: unknown[] = []
  /** The file without them; each has left its index in a record. */
  let rest = ''
  let record = ''
  let isRecord = false
  let isText = false
  let isSkipped = false
  let depth = 0
  let isInList = false

  for (let start = 0; start < file.size; start += piece) {
    const bytes = new Uint8Array(await file.slice(start, start + piece).arrayBuffer())
    let taken = 0
    const take = (end: number) => {
      const text = decoder.decode(bytes.subarray(taken, end), { stream: true })
      if (isRecord) record += text
      else rest += text
      taken = end
    }
    for (let at = 0; at < bytes.length; at++) {
      const sign = bytes[at]
      if (isSkipped) isSkipped = false
      else if (sign === QUOTE) isText = !isText
      else if (isText) isSkipped = sign === BACKSLASH
      else if (sign === LIST || sign === RECORD) {
        depth++
        if (depth === 2) isInList = sign === LIST
        if (depth !== 3 || !isInList || sign !== RECORD) continue
        take(at)
        isRecord = true
      } else if (sign === LIST_END || sign === RECORD_END) {
        depth--
        if (depth !== 2 || !isRecord) continue
        take(at + 1)
        rest += JSON.stringify({ index: records.length })
        records.push(JSON.parse(record))
        record = ''
        isRecord = false
      }
    }
    take(bytes.length)
  }

  const value: unknown = JSON.parse(rest)
  for (const list of Object.values(value ?? {}).filter(Array.isArray))
    for (const [at, entry] of list.entries()) if (entry?.index >= 0) list[at] = records[entry.index]
  return value
}
