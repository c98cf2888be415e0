import { type ChangeEvent, useRef } from 'react'
import { pictureTypes } from '../../../common/picture-types.ts'

/** Lets people pick a picture: `open` asks the device for one, `field` has to be on the page for that. */
export function usePicturePicker(take: (file: File) => Promise<void>, onError: (error: string) => void) {
  const input = useRef<HTMLInputElement>(null)

  async function pick({ target }: ChangeEvent<HTMLInputElement>) {
    const file = target.files?.[0]
    if (!file) return
    // So that the same file can be picked again.
    target.value = ''
    // Clears the last error, so that screen readers announce the same one again.
    onError('')
    try {
      await take(file)
    } catch {
      onError('No se pudo leer la imagen.')
    }
  }

  return {
    open: () => input.current?.click(),
    field: <input ref={input} type="file" accept={pictureTypes()} hidden onChange={pick} />,
  }
}
