import { useMemo } from 'react'
import { getCalendarStore, patchCalendarStore, useCalendarStore } from '../../core/agenda/calendar-store.ts'
import { getFolderStore, patchFolderStore, useFolderStore } from '../../core/folders/folder-store.ts'
import { type FolderTree, folderAncestry, type ListKind, subfolders } from '../../core/folders/folder-tree.ts'
import type { ListedTeam } from '../../core/teams/team-lists.ts'
import { useTeamStore, visibleTeams } from '../../core/teams/team-store.ts'

/** What lies under an entry of the navigation: folders of sessions or exercises, or the teams of the calendar. */
export type NavList = ListKind | 'cal'

/** Whether an entry has such a list, and whether it is unfolded. */
export function useNavList(list: NavList | undefined): { hasItems: boolean; isUnfolded: boolean } {
  const folders = useFolderTree()
  const teams = useNamedTeams()
  const unfolded = useFolderStore(state => state.navf)
  const teamsUnfolded = useCalendarStore(state => state.navOpen)
  if (!list) return { hasItems: false, isUnfolded: false }
  if (list === 'cal') return { hasItems: teams.length > 0, isUnfolded: teamsUnfolded }
  return { hasItems: subfolders(folders, list, '').length > 0, isUnfolded: unfolded[list] }
}

export function toggleNavList(list: NavList): void {
  const { navf } = getFolderStore()
  if (list === 'cal') patchCalendarStore({ navOpen: !getCalendarStore().navOpen })
  else patchFolderStore({ navf: { ...navf, [list]: !navf[list] }, navx: pathToOpenFolder() })
}

export function unfoldOnly(list: NavList | undefined): void {
  patchFolderStore({ navf: { tr: list === 'tr', ex: list === 'ex' }, navx: pathToOpenFolder() })
  patchCalendarStore({ navOpen: list === 'cal' })
}

/** Shows a list in a sheet, where it has no room under its entry. The calendar's sheet is closed if it is open already. */
export function openNavSheet(list: NavList): void {
  patchFolderStore({ npop: list === 'cal' ? undefined : list })
  if (list === 'cal') patchCalendarStore({ npop: !getCalendarStore().npop })
}

/** The folders of the shown profile. The component is rendered again only when they change, not when one is opened. */
export function useFolderTree(): FolderTree {
  const fd = useFolderStore(state => state.fd)
  const fm = useFolderStore(state => state.fm)
  const hidden = useFolderStore(state => state.hidden)
  return useMemo(() => ({ fd, fm, hidden }), [fd, fm, hidden])
}

export function useNamedTeams(): ListedTeam[] {
  return useTeamStore(visibleTeams).filter(team => team.n)
}

/** The folders around the open one. While they are unfolded, the navigation shows where it is. */
export function pathToOpenFolder(): Set<string> {
  const tree = getFolderStore()
  const path = tree.fo ? folderAncestry(tree, tree.fo.w, tree.fo.id) : []
  return new Set(path.slice(0, -1).map(folder => folder.id))
}
