import { useState, useSyncExternalStore } from 'react'
import { readSwitch, writeSwitch } from '../../../common/local-storage.ts'
import { isCoarse, isPhone } from '../base/screen.ts'

const KEY = 'velmar-navmin'

/** Matches screens on which the open column lies over the content, or leaves it little room. */
const tightScreenQuery = () =>
  window.matchMedia('(min-width: 720px) and ((max-height: 520px) or (pointer: coarse))')

/**
 * Whether the navigation's column shows its icons only. With a mouse it always begins open; on a tablet it begins as it
 * was left, or closed.
 */
export function useRailCollapse(): readonly [isCollapsed: boolean, toggle: () => void] {
  const [chosen, setChosen] = useState(() => (isPhone() || isCoarse() ? readSwitch(KEY) : false))
  const isTight = useSyncExternalStore(followScreen, () => tightScreenQuery().matches)
  const isCollapsed = chosen ?? isTight

  function toggle() {
    writeSwitch(KEY, !isCollapsed)
    setChosen(!isCollapsed)
  }
  return [isCollapsed, toggle]
}

function followScreen(changed: () => void): () => void {
  const screen = tightScreenQuery()
  screen.addEventListener('change', changed)
  return () => screen.removeEventListener('change', changed)
}
