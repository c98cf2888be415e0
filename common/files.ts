import { readAsDataUrl } from './image.ts'

/** The browser's own way of saving a file. */
export function downloadFile(file: Blob, name: string): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = name
  document.body.append(link)
  link.click()
  link.remove()
  // The browser reads the address after the click, when exactly it does not tell.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

/** A file as the native shell takes it. */
export async function nativeFile(file: Blob, name: string) {
  const datos = (await readAsDataUrl(file)).replace(/^[^,]*,/, '')
  return { datos, nombre: name, tipo: file.type || 'application/octet-stream' }
}
