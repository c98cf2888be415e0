import { nativeFile } from '../../common/files.ts'
import { native } from '../../common/native.ts'

/** Saves files for a page that often can't do so itself, since it runs in a frame or in a web view. */
interface DownloadService {
  /** May fail with the `code` "declined" (by the user), "host_unavailable" or "unavailable". */
  save(name: string, file: Blob): Promise<unknown>
}

/**
 * The service of the page's host, the program that shows the page; null if the host has none. Without a host, the native
 * shell's service, or undefined in a browser.
 */
export function hostDownloads(): Promise<DownloadService | null> | undefined {
  return globalThis.velmarHost ? globalThis.velmarHost.downloads() : shellDownloads()
}

declare global {
  /** A host offers its services here before the page loads. */
  var velmarHost: { downloads(): Promise<DownloadService | null> } | undefined
}

function shellDownloads(): Promise<DownloadService | null> | undefined {
  const gallery = native?.gallery
  if (!gallery) return
  return Promise.resolve({
    save: async (name, file) =>
      gallery.guardar(await nativeFile(file, name)).catch(() => {
        throw Object.assign(new Error('The gallery does not answer.'), { code: 'unavailable' })
      }),
  })
}
