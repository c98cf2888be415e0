/** Marks a name as in use, for all of the app's pages, until the returned function is called or this page ends. */
export function holdName(name: string): () => void {
  let letGo = () => {}
  const end = new Promise<void>(resolve => {
    letGo = resolve
  })
  globalThis.navigator?.locks?.request(name, { mode: 'shared' }, () => end).catch(() => {})
  return letGo
}

/** The names in use in any of the app's pages. */
export async function heldNames(): Promise<ReadonlySet<string | undefined>> {
  const locks = await globalThis.navigator?.locks?.query().catch(() => undefined)
  return new Set(locks?.held?.map(({ name }) => name))
}
