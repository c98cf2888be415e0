import type { TreeStore } from './tree-store.ts'

/** Remembers what a store has read of each tree, so that it shows at once when that tree is opened again. */
export class KnownTrees<T extends object> {
  private readonly known = new Map<string, T>()

  constructor(
    private readonly store: Pick<TreeStore<T, never[]>, 'open' | 'data' | 'getState' | 'subscribe'>,
  ) {
    store.subscribe(({ tree, loaded }) => {
      if (loaded) this.known.set(tree, store.data())
    })
  }

  open(tree: string): void {
    this.store.open(tree, this.known.get(tree))
  }

  /** What has been read of an account's trees. */
  of(account: string): T[] {
    return [...this.known].filter(([tree]) => isOf(account, tree)).map(([, data]) => data)
  }

  /** Forgets an account's trees; one that is shown is closed. */
  forget(account: string): void {
    if (isOf(account, this.store.getState().tree)) this.store.open('')
    for (const tree of this.known.keys()) if (isOf(account, tree)) this.known.delete(tree)
  }

  reset(): void {
    this.store.open('')
    this.known.clear()
  }
}

function isOf(account: string, tree: string): boolean {
  return tree.startsWith(`data/users/${account}/`)
}
