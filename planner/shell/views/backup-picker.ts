import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import type { FolderKind } from '../../core/folders/folder-tree.ts'

/** The backup page lets people pick what to export; the frame's search box then searches in there. */
interface BackupPicker {
  /** Whether it is open. */
  readonly pick: boolean
  /** Sessions or exercises. */
  readonly pt: FolderKind
  /** Search text. */
  readonly q: string
}

export const backupStore = createStore<BackupPicker>(() => ({ pick: false, pt: 'tr', q: '' }))

export function useBackupStore<S>(select: (state: BackupPicker) => S): S {
  return useStore(backupStore, select)
}
