import './sort-menu.css'
import { type ListSort, sortKeys } from '../../core/lists/sorting.ts'
import {
  getSessionStore,
  patchSessionStore,
  setListSort,
  useSessionStore,
} from '../../core/sessions/session-store.ts'
import { Button } from '../controls/button.tsx'
import { Icon, sortIcons } from '../pictures/icons.tsx'
import { Popover } from './popover.tsx'

type Sort = Pick<ListSort, 'k' | 'd'>

/** What pressing a sort key does: sorts by it, then the other way round, then by hand again. */
export function pressSortKey(current: Sort, key: string): Sort {
  const first = defaultDirection(key)
  if (current.k !== key) return { k: key, d: first }
  if (current.d === first) return { k: key, d: first === 'asc' ? 'desc' : 'asc' }
  return { k: 'manual', d: 'asc' }
}

/** Dates begin with the latest. */
export function defaultDirection(key: string): Sort['d'] {
  return key === 'date' || key === 'mod' ? 'desc' : 'asc'
}

/** The sort menu of the sessions (`tr`) and of the favourites (`fv`). */
export function SortMenu({ w = 'tr' }: { w?: 'tr' | 'fv' }) {
  const sort = useSessionStore(state => state.sort[w])
  return (
    <SortPanel
      keys={sortKeys[w]}
      sort={sort}
      onPress={key => setListSort(w, pressSortKey(getSessionStore().sort[w], key))}
      onClose={() => {
        patchSessionStore({ srtOpen: false })
        // `SortButton` listens: a press on the menu's backdrop may be the second tap of a double tap on the button.
        window.dispatchEvent(new CustomEvent('velmar-srt-fondo', { detail: w }))
      }}
    />
  )
}

interface SortPanelProps {
  keys: readonly { readonly k: string; readonly label: string }[]
  sort: Sort
  onPress: (key: string) => void
  onClose: () => void
}

/** The look of every list's sort menu. It has no entry for the order by hand. */
export function SortPanel({ keys, sort, onPress, onClose }: SortPanelProps) {
  return (
    <Popover onClose={onClose} fondo="srtbg" clase="srtp" role="menu" aria-label="Ordenar">
      {keys
        .filter(({ k }) => k !== 'manual')
        .map(({ k, label }) => (
          <Button
            key={k}
            type="button"
            tipo="menu"
            role="menuitemradio"
            aria-checked={k === sort.k}
            className={k === sort.k ? 'on' : ''}
            onClick={() => onPress(k)}
          >
            <Icon k={sortIcons[k] ?? 'sr'} z={20} />
            {label}
            {k === sort.k && <Icon k={sort.d === 'asc' ? 'up' : 'dn'} z={20} cls="sort-menu-direction" />}
          </Button>
        ))}
    </Popover>
  )
}
