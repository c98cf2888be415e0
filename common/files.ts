import { readAsDataUrl } from './image.ts'

/** Saves a file as a download of the browser. The native shell needs a `nativeFile` instead. */
export function downloadFile(file: Blob, name: string): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = name
  document.body.append(link)
  link.click()
  link.remove()
  // The address must last while the browser asks where to save, and while it reads a large file.
  setTimeout(() => URL.revokeObjectURL(link.href), 600_000)
}

/** In bytes. The native shell gets files in base 64, a third longer, and a string holds at most 537 million characters. */
export const MAX_NATIVE_FILE = 400_000_000

/** The file in the form that the native shell expects. */
export async function nativeFile(file: Blob, name: string) {
  // For a larger file the browser's reader answers with an empty text.
  if (file.size > MAX_NATIVE_FILE) throw new Error('The file is too large for the native shell.')
  const datos = (await readAsDataUrl(file)).replace(/^[^,]*,/, '')
  return { datos, nombre: name, tipo: file.type || 'application/octet-stream' }
}
