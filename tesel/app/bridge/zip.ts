export interface NamedBlob {
  name: string
  blob: Blob
}

/**
 * Builds a ZIP archive without compression, which wouldn't make pictures smaller. The files' names must differ. Only
 * one file at a time is read into memory.
 */
export async function buildStoredZip(entries: readonly NamedBlob[]): Promise<Blob> {
  // Each part of the archive begins with its signature: `0x04034b50` is that of a file, `0x02014b50` that of the file's
  // entry in the directory, `0x06054b50` that of the end.
  const files: BlobPart[] = []
  const directory: Uint8Array<ArrayBuffer>[] = []
  let offset = 0
  for (const { name, blob } of entries) {
    const path = new TextEncoder().encode(name)
    const about = [VERSION, 0, STORED, 0, FIRST_DAY].map(short)
    const sizes = [crc32(new Uint8Array(await blob.arrayBuffer())), blob.size, blob.size].map(long)
    const names = [path.length, 0].map(short)
    files.push(bytes(long(0x04034b50), ...about, ...sizes, ...names), path, blob)
    directory.push(
      bytes(long(0x02014b50), short(VERSION), ...about, ...sizes, ...names, ...NO_MORE, long(offset)),
      path,
    )
    // A file's header has 30 bytes and its name.
    offset += 30 + path.length + blob.size
  }
  const length = directory.reduce((sum, part) => sum + part.length, 0)
  const count = short(entries.length)
  const end = bytes(long(0x06054b50), short(0), short(0), count, count, long(length), long(offset), short(0))
  return new Blob([...files, ...directory, end], { type: 'application/zip' })
}

/** The CRC-32 check sum (ISO-HDLC) of ZIP archives. */
export function crc32(data: Uint8Array): number {
  let crc = -1
  for (let i = 0; i < data.length; i++) crc = (crc >>> 8) ^ CRC_TABLE[(crc ^ data[i]!) & 255]!
  return ~crc >>> 0
}

/** What the archive says of each file: version 2.0 of the format, not compressed, dated 1 January 1980. */
const VERSION = 20
const STORED = 0
const FIRST_DAY = 0x21

/** Comment, disk and attributes of a file in the directory: none. */
const NO_MORE = [short(0), short(0), short(0), long(0)]

const CRC_TABLE = Int32Array.from({ length: 256 }, (_, byte) => {
  let crc = byte
  for (let bit = 0; bit < 8; bit++) crc = crc & 1 ? (crc >>> 1) ^ 0xedb88320 : crc >>> 1
  return crc
})

/** A number in two bytes, the lower one first; `long` writes four. */
function short(value: number): number[] {
  return [value & 255, (value >>> 8) & 255]
}

function long(value: number): number[] {
  return [...short(value), ...short(value >>> 16)]
}

function bytes(...fields: number[][]): Uint8Array<ArrayBuffer> {
  return Uint8Array.from(fields.flat())
}
