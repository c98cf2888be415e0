import { bumpRev } from '../../model/ui-store.ts'

let loading: Promise<void> | undefined

/** Whether the library is still being read; the first board may be open already. */
export function isLibraryLoading(): boolean {
  return loading !== undefined
}

/** Resolves when the library is complete. */
export async function libraryLoaded(): Promise<void> {
  await loading
}

/** Makes `libraryLoaded` wait until this task has ended, or failed. */
export function trackLoading(task: Promise<void>): Promise<void> {
  loading = task
    .catch(() => {})
    .then(() => {
      loading = undefined
      bumpRev()
    })
  return loading
}
