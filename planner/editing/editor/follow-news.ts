import type { StoreApi } from 'zustand/vanilla'
import { sleep } from '../../core/base/pace.ts'
import { sameJson } from '../../core/base/same-json.ts'
import { codeOf } from '../../core/cloud/cloud-error.ts'
import { drawingEnded } from '../frames/drawing.ts'
import type { EditorHost } from './editor-host.ts'
import type { WorkingCopy } from './working-copy.ts'

interface OpenItem<S, Lists> {
  readonly copy: WorkingCopy<S>
  readonly screen: Pick<StoreApi<{ readonly saving: boolean }>, 'getState' | 'subscribe'>
  /** The store that lists the item. */
  readonly lists: Pick<StoreApi<Lists>, 'subscribe'>
  /** A text that changes whenever the list hears of another version of the item; empty if the item isn't listed. */
  listedVersion(lists: Lists): string
  /** The editor has opened the device's copy, and the server may have a newer version. */
  readonly isFromCache: boolean | undefined
  /** The item as the server has it now; `clean` is what was last loaded or saved. */
  readLatest(clean: S): Promise<S | undefined>
  /** Returns a function that adds the changes between `clean` and `latest` to any version of the item. */
  follow(clean: S, latest: S): (version: S) => S
}

/** How soon a server that couldn't be reached is asked again. */
const AGAIN_MS = 5000

/** Takes over what other devices save of the open item, except where it was changed here. Returns a function to end this. */
export function followNews<S, Lists>({ store }: EditorHost, item: OpenItem<S, Lists>): () => void {
  const { copy, screen, lists, listedVersion } = item
  const isSaving = () => screen.getState().saving
  let isOpen = true
  let isChecking = false
  /** The server may have changes that were not read yet. */
  let isDue = false

  async function checkForNews(): Promise<void> {
    isDue = true
    if (isChecking || isSaving()) return
    isChecking = true
    do {
      isDue = false
      await takeNews().catch(async error => {
        if (codeOf(error) !== 'velmar/offline-no-data') return
        isDue = true
        await sleep(AGAIN_MS)
      })
    } while (isOpen && isDue && !isSaving())
    isChecking = false
  }

  async function takeNews(): Promise<void> {
    const { clean } = copy.versions.getState()
    const latest = clean && (await item.readLatest(clean))
    // The changes may delete the exercise that the coach is drawing for, which would close the frame. So they have to wait.
    await drawingEnded()
    if (isSaving() || copy.versions.getState().clean !== clean) isDue = true
    else if (latest && !sameJson(latest, clean)) {
      copy.setClean(latest)
      copy.history.amend(item.follow(clean!, latest))
    }
  }

  /**
   * While a save waits to be sent, the lists show it, and not what another device has written meanwhile. So the item is read
   * once more afterwards, even if the editor was left: that also corrects its entry in the list.
   */
  async function checkOnceSent(): Promise<void> {
    const isSent = () =>
      store.flush(30_000).then(
        () => true,
        () => false,
      )
    while (!(await isSent())) await sleep(AGAIN_MS)
    await checkForNews()
  }

  const ends = [
    lists.subscribe((now, before) => {
      const version = listedVersion(now)
      if (version && version !== listedVersion(before)) void checkForNews()
    }),
    screen.subscribe(({ saving }, before) => !saving && before.saving && void checkOnceSent()),
  ]
  if (item.isFromCache) void checkForNews()
  return () => {
    isOpen = false
    for (const end of ends) end()
  }
}
