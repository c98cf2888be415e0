import { readAsDataUrl } from './image.ts'

/** The browser's own way of saving a file. */
export function downloadFile(file: Blob, name: string): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = name
  document.body.append(link)
  link.click()
  link.remove()
  // The browser may first ask whether and where, and then reads for as long as a large file takes.
  setTimeout(() => URL.revokeObjectURL(link.href), 600_000)
}

/** The most that the native shell takes: bytes travel as a third more letters, and a text has at most 537 million. */
export const MAX_NATIVE_FILE = 400_000_000

/** A file as the native shell takes it. */
export async function nativeFile(file: Blob, name: string) {
  // The browser would answer with an empty text.
  if (file.size > MAX_NATIVE_FILE) throw new Error('The file is too large for the native shell.')
  const datos = (await readAsDataUrl(file)).replace(/^[^,]*,/, '')
  return { datos, nombre: name, tipo: file.type || 'application/octet-stream' }
}
