import { readLocalJson, writeLocal } from '../../../common/local-storage.ts'
import { recordOf } from '../base/stored.ts'
import { type BlockType, blockTypes } from '../blocks/catalogues.ts'

/** The exercise library has a group for each part of a session. This says which groups are folded on this device. */
type FoldedGroups = Readonly<Record<BlockType, boolean>>

const KEY = 'velmar-exgrp-v1'

export function foldedGroups(): FoldedGroups {
  const stored = recordOf(readLocalJson(KEY))
  return foldedIf(type => stored[type] === true)
}

export function saveFoldedGroups(folded: FoldedGroups): void {
  writeLocal(KEY, JSON.stringify(folded))
}

export function blockGroupsState(): 'open' | 'closed' {
  return Object.values(foldedGroups()).every(Boolean) ? 'closed' : 'open'
}

export function setBlockGroupsState(state: 'open' | 'closed'): void {
  saveFoldedGroups(foldedIf(() => state === 'closed'))
}

function foldedIf(isFolded: (type: BlockType) => boolean): FoldedGroups {
  return Object.fromEntries(blockTypes.map(type => [type, isFolded(type)])) as FoldedGroups
}
