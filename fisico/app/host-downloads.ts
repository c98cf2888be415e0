import { nativeFile } from '../../common/files.ts'
import { native } from '../../common/native.ts'

/** How an environment that hosts the page saves files, which a page in a frame or a web view often cannot. */
interface DownloadService {
  /** May fail with the `code` "declined" (by the user), "host_unavailable" or "unavailable". */
  save(name: string, file: Blob): Promise<unknown>
}

/** The downloads of the page's host or of the native shell: undefined without either, null if the host has none. */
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
