import type { StoreApi } from 'zustand/vanilla'
import { taskQueue } from '../../core/base/pace.ts'
import { sameJson } from '../../core/base/same-json.ts'
import type { EditorHost } from './editor-host.ts'
import type { WorkingCopy } from './working-copy.ts'

interface OpenItem<S, Lists> {
  readonly copy: WorkingCopy<S>
  readonly screen: { getState(): { readonly saving: boolean } }
  /** The store that lists it, and what that knows of it; empty when that is nothing. */
  readonly lists: Pick<StoreApi<Lists>, 'subscribe'>
  listedVersion(lists: Lists): string
  /** The server's answer, where the editor has begun with the device's copy before that came. */
  readonly late?: Promise<unknown> | undefined
  /** What has become of the version last loaded or saved. */
  readLatest(clean: S): Promise<S | undefined>
  /** Has any version of the item follow from `clean` to `latest`, but for what was changed in it. */
  follow(clean: S, latest: S): (version: S) => S
}

/** Another device saves what an editor has open: whatever nobody has changed here follows. The answer ends that. */
export function followNews<S, Lists>({ store }: EditorHost, item: OpenItem<S, Lists>): () => void {
  const { copy, screen, lists, listedVersion } = item
  /** News may come while other news is being read. */
  const inTurn = taskQueue()

  async function takeNews(): Promise<void> {
    const { clean } = copy.versions.getState()
    const isBusy = () => screen.getState().saving || copy.versions.getState().clean !== clean
    const latest = clean && !isBusy() && (await item.readLatest(clean).catch(() => undefined))
    if (!latest || isBusy() || sameJson(latest, clean)) return
    copy.history.amend(item.follow(clean, latest))
    copy.setClean(latest)
  }

  const look = () => void inTurn(takeNews)
  const endNews = lists.subscribe((now, before) => {
    const version = listedVersion(now)
    if (version && version !== listedVersion(before)) look()
  })
  let isOpen = true
  item.late?.then(
    () => isOpen && look(),
    () => {},
  )
  // What this device sends once the network is back hides from the lists what another one has written meanwhile.
  const lookOnceSent = () => void store.flush(30_000).then(look, look)
  globalThis.addEventListener?.('online', lookOnceSent)
  return () => {
    isOpen = false
    endNews()
    globalThis.removeEventListener?.('online', lookOnceSent)
  }
}
