import { isOnIphoneHomeScreen } from './home-screen.ts'
import { readAsDataUrl } from './image.ts'

/**
 * Saves files as downloads of the browser, or shares them where it can't download. Throws if sharing is refused, and an
 * `AbortError` if the user closes the share sheet. The native shell needs a `nativeFile` instead.
 */
export async function downloadFiles(files: File[]): Promise<'download' | 'share'> {
  // In an app on an iPhone's home screen, a download link saves nothing, or covers the app with the file.
  if (isOnIphoneHomeScreen() && navigator.canShare?.({ files })) {
    await navigator.share({ files })
    return 'share'
  }
  for (const [i, file] of files.entries()) {
    // Safari drops a download that begins right after another.
    if (i) await new Promise(resolve => setTimeout(resolve, 1000))
    const link = document.createElement('a')
    link.href = URL.createObjectURL(file)
    link.download = file.name
    document.body.append(link)
    link.click()
    link.remove()
    // The address must last while the browser asks where to save, and while it reads a large file.
    setTimeout(() => URL.revokeObjectURL(link.href), 600_000)
  }
  return 'download'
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
