import { downloadFile, MAX_NATIVE_FILE, nativeFile } from '../../../common/files.ts'
import { native } from '../../../common/native.ts'

/**
 * "download": the browser got the file, but doesn't say whether it was kept. "fail": it could not be saved.
 * After "shared" and "cancelled" the user needs no message.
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
