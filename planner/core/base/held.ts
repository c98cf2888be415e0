/** Says that somebody is at something, until the answer is called or the page ends. The app's other pages see that. */
export function hold(name: string): () => void {
  let letGo = () => {}
  const end = new Promise<void>(resolve => {
    letGo = resolve
  })
  globalThis.navigator?.locks?.request(name, { mode: 'shared' }, () => end).catch(() => {})
  return letGo
}

/** What somebody is at, in whatever page. */
export async function heldNames(): Promise<ReadonlySet<string | undefined>> {
  const locks = await globalThis.navigator?.locks?.query().catch(() => undefined)
  return new Set(locks?.held?.map(({ name }) => name))
}
