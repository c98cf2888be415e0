import { downloadFile, nativeFile } from '../../../common/files.ts'
import { native } from '../../../common/native.ts'

/** "download" when the file was saved, "fail" when it could not be; sharing and turning back need no message. */
type SaveAnswer = 'download' | 'shared' | 'cancelled' | 'fail'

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
