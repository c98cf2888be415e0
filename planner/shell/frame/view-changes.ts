import { useEffect } from 'react'
import { getCalendarStore, patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import {
  clearSelection,
  getFolderStore,
  listContextKey,
  patchFolderStore,
  useFolderStore,
} from '../../core/folders/folder-store.ts'
import { findFolder, parentIdOf } from '../../core/folders/folder-tree.ts'
import type { View } from '../../core/profile/context.ts'
import { useBackStep } from '../base/use-back-step.ts'
import { setSettingsQuery } from '../settings/settings-search.ts'
import { pathToOpenFolder } from '../views/nav-lists.ts'
import { listKindOf } from '../views/views.ts'
import { showBars } from './bar-auto-hide.ts'
import { forgetTap } from './double-tap.ts'

/**
 * Clears what belongs to the view that was left: its search, selection and sheets, the day for which a session was being
 * chosen (`cpick`), and where the teams' page was opened from (`sfrom`).
 */
export function useViewChanges(view: View): void {
  const tab = useFolderStore(state => state.favt)
  const folder = useFolderStore(state => state.fo)

  useEffect(() => {
    // Drops a tap on the navigation that still waits to become a double tap: it would soon leave this view again.
    forgetTap()
    if (view !== 'settings') setSettingsQuery('')
    const { navf } = getFolderStore()
    patchFolderStore({
      navf: { tr: view === 'dash' && navf.tr, ex: view === 'exlist' && navf.ex },
      navx: pathToOpenFolder(),
    })
    patchCalendarStore({
      ...(view !== 'cal' && { cq: '', navOpen: false }),
      ...(view === 'cal' && !getCalendarStore().cd && { cv: 'w' }),
      ...(view !== 'setteams' && { sfrom: undefined }),
      ...(view !== 'dash' && { cpick: undefined }),
    })
  }, [view])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another folder or tab is another list
  useEffect(() => {
    showBars()
    const { msel, navx } = getFolderStore()
    if (msel && msel.key !== listContextKey(view)) clearSelection()
    patchFolderStore({ npop: undefined, navx: new Set([...navx, ...pathToOpenFolder()]) })
    patchCalendarStore({ npop: false })
  }, [view, tab, folder])
}

/** Back leads out of an open folder into the one around it. */
export function useFolderBack(view: View): void {
  const folder = useFolderStore(state => state.fo)
  const kind = useFolderStore(state => listKindOf(view, state.favt))
  useBackStep(
    !!folder && folder.w === kind,
    () => {
      const tree = getFolderStore()
      const { w, id } = tree.fo!
      const here = findFolder(tree, w, id)
      const parent = here && parentIdOf(tree, w, here)
      patchFolderStore({ fo: parent ? { w, id: parent } : undefined })
    },
    folder?.id,
  )
}
