let loading: Promise<void> = Promise.resolve()

/** Resolves when the library is complete: at a start the first board may be open before that. */
export function libraryLoaded(): Promise<void> {
  return loading
}

/** Whoever asks for the library from now on waits for this to end, well or badly. */
export function whileLoading(task: Promise<void>): Promise<void> {
  loading = task.catch(() => {})
  return loading
}
