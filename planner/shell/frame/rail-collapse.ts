import { useState, useSyncExternalStore } from 'react'
import { readLocal, writeLocal } from '../../../common/local-storage.ts'
import { isCoarse, isPhone } from '../screen.ts'

const KEY = 'velmar-navmin'

/** Where the open column lies over the content, or leaves it little room. */
const tightScreen = () =>
  window.matchMedia('(min-width: 720px) and ((max-height: 520px) or (pointer: coarse))')

/**
 * Whether the navigation's column shows its icons only. With a mouse it always begins open; on a tablet it begins as it
 * was left, or closed.
 */
export function useRailCollapse(): readonly [isCollapsed: boolean, toggle: () => void] {
  const [chosen, setChosen] = useState(() => (isPhone() || isCoarse() ? readLocal(KEY) : '0'))
  const isTight = useSyncExternalStore(followScreen, () => tightScreen().matches)
  const isCollapsed = chosen ? chosen === '1' : isTight

  function toggle() {
    const next = isCollapsed ? '0' : '1'
    writeLocal(KEY, next)
    setChosen(next)
  }
  return [isCollapsed, toggle]
}

function followScreen(changed: () => void): () => void {
  const screen = tightScreen()
  screen.addEventListener('change', changed)
  return () => screen.removeEventListener('change', changed)
}
