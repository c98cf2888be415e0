import { downloadFile, MAX_NATIVE_FILE, nativeFile } from '../../../common/files.ts'
import { native } from '../../../common/native.ts'

/**
 * "download" when a browser was given the file, and whether it kept that nobody knows; "fail" when it could not be saved.
 * Sharing and turning back need no message.
 */
type SaveAnswer = 'download' | 'shared' | 'cancelled' | 'fail'

/** Only the native shell has a limit. */
export function canSave(file: Blob): boolean {
  return !native || file.size <= MAX_NATIVE_FILE
}

/** A browser downloads the file; the native shell offers it to the device's other apps. */
export async function saveOrShareFile(file: Blob, name: string): Promise<SaveAnswer> {
  if (!native) {
    downloadFile(file, name)
    return 'download'
  }
  try {
    await native.gallery.compartir({ archivos: [await nativeFile(file, name)] })
    return 'shared'
  } catch (error) {
    return /cancel/i.test(String(error)) ? 'cancelled' : 'fail'
  }
}
