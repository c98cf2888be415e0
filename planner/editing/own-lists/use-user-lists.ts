import { useEffect, useMemo, useState } from 'react'
import { useStore } from 'zustand'
import { useApp } from '../../core/profile/context.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import type { ListsEdit, OwnLists } from './own-lists.ts'
import { editOwnLists, loadOwnLists, noOwnLists, ownListsStore } from './own-lists-store.ts'

export interface UserLists {
  readonly own: OwnLists
  change(edit: ListsEdit): void
}

/** The coach's own categories and materials, from the profile that was shown at mount. All components share these lists. */
export function useUserLists(onError: (message: string) => void): UserLists {
  const { store, dataPath } = useApp()
  const [tree] = useState(() => dataPath())
  const own = useStore(ownListsStore, state => (state.tree === tree ? state.own : noOwnLists))
  const report = useLatest(onError)
  useEffect(() => void loadOwnLists(store, tree), [store, tree])

  return useMemo(
    () => ({
      own,
      change(edit) {
        editOwnLists(store, tree, edit).catch(() => report.current('No se pudo guardar la lista.'))
      },
    }),
    [own, store, tree, report],
  )
}
