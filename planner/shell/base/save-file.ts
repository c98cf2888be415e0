import { downloadFiles, MAX_NATIVE_FILE, nativeFile } from '../../../common/files.ts'
import { isOnIphoneHomeScreen } from '../../../common/home-screen.ts'
import { native } from '../../../common/native.ts'

/**
 * "download": the browser got the file, but doesn't say whether it was kept. "fail": it could not be saved.
 * After "share" and "cancelled" the user needs no message.
 */
type SaveAnswer = 'download' | 'share' | 'cancelled' | 'fail'

/** Only the native shell has a limit. */
export function canSave(file: Blob): boolean {
  return !native || file.size <= MAX_NATIVE_FILE
}

/**
 * Whether a file can only be saved at the next press. On an iPhone's home screen the app has to share the file, and may do
 * so only for some seconds after a press: preparing the file may have taken longer.
 */
export function needsAnotherPress(): boolean {
  return isOnIphoneHomeScreen() && navigator.userActivation?.isActive === false
}

export function saveOrShareFile(file: Blob, name: string): Promise<SaveAnswer> {
  return saveOrShareFiles([new File([file], name, { type: file.type })])
}

/** A browser downloads the files; the native shell, and the app on an iPhone's home screen, offer them to other apps. */
export async function saveOrShareFiles(files: File[]): Promise<SaveAnswer> {
  try {
    if (!native) return await downloadFiles(files)
    // One by one: together they may be too large for the shell.
    for (const file of files)
      await native.gallery.compartir({ archivos: [await nativeFile(file, file.name)] })
    return 'share'
  } catch (error) {
    return /cancel|AbortError/i.test(String(error)) ? 'cancelled' : 'fail'
  }
}
