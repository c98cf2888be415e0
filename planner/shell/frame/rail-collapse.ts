import { useEffect, useState } from 'react'
import { readLocal, writeLocal } from '../../../common/local-storage.ts'
import { isCoarse } from '../screen.ts'

const KEY = 'velmar-navmin'

const isWide = () => window.matchMedia('(min-width: 720px)').matches
const lowScreen = () => window.matchMedia('(min-width: 720px) and (max-height: 520px)')

/**
 * Whether the navigation's column shows its icons only. With a mouse it always begins open; on a tablet it begins as it
 * was left, or closed: open it lies over the content there.
 */
export function useRailCollapse(): readonly [isCollapsed: boolean, toggle: () => void] {
  const [chosen, setChosen] = useState(() => (isWide() && !isCoarse() ? '0' : readLocal(KEY)))
  const [automatic, setAutomatic] = useState(() => isWide() && (lowScreen().matches || isCoarse()))
  const isCollapsed = chosen ? chosen === '1' : automatic

  useEffect(() => {
    const low = lowScreen()
    const follow = () => setAutomatic(low.matches)
    low.addEventListener('change', follow)
    return () => low.removeEventListener('change', follow)
  }, [])

  function toggle() {
    const next = isCollapsed ? '0' : '1'
    writeLocal(KEY, next)
    setChosen(next)
  }
  return [isCollapsed, toggle]
}
