import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import type { ListKind } from '../../core/folders/folder-tree.ts'

/** The backup page's list, where the coach picks what to export. The frame's search box then searches it. */
interface BackupPicker {
  /** Whether the list is open. */
  readonly isPicking: boolean
  /** Sessions or exercises. */
  readonly pt: ListKind
  /** Search text. */
  readonly q: string
}

export const backupStore = createStore<BackupPicker>(() => ({ isPicking: false, pt: 'tr', q: '' }))

export function useBackupStore<S>(select: (state: BackupPicker) => S): S {
  return useStore(backupStore, select)
}
