import { bumpRev } from '../../model/ui-store.ts'

let loading: Promise<void> | undefined

/** At a start the first board may be open before the library behind it is complete. */
export function isLibraryLoading(): boolean {
  return loading !== undefined
}

/** Resolves when the library is complete. */
export async function libraryLoaded(): Promise<void> {
  await loading
}

/** Whoever asks for the library from now on waits for this to end, well or badly. */
export function whileLoading(task: Promise<void>): Promise<void> {
  loading = task
    .catch(() => {})
    .then(() => {
      loading = undefined
      bumpRev()
    })
  return loading
}
