import { readAsDataUrl } from '../../common/image.ts'
import { native } from '../../common/native.ts'

/** "download" when the file was saved, "fail" when it could not be; sharing and turning back need no message. */
export type SaveAnswer = 'download' | 'shared' | 'cancelled' | 'fail'

/** A browser downloads the file; the native shell offers it to the device's other apps. */
export async function saveOrShareFile(file: Blob, name: string): Promise<SaveAnswer> {
  if (!native) return download(file, name)
  const datos = (await readAsDataUrl(file)).replace(/^[^,]*,/, '')
  try {
    await native.gallery.compartir({ archivos: [{ datos, nombre: name, tipo: file.type }] })
    return 'shared'
  } catch (error) {
    return /cancel/i.test(String(error)) ? 'cancelled' : 'fail'
  }
}

function download(file: Blob, name: string): SaveAnswer {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = name
  link.click()
  // The browser reads the address after the click, when exactly it does not tell.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
  return 'download'
}
