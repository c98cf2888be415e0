import type { SortedList } from '../../core/lists/sorting.ts'
import { setListSort, useSessionStore } from '../../core/sessions/session-store.ts'
import { pressSortKey } from '../../shell/dialogs/sort-menu.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'

/** `cell` is the class of the column's cells, in the header and in the rows. A column with a `key` can sort the list. */
export interface Column {
  readonly cell: string
  readonly label: string
  readonly key?: string
}

/** The first row of a table. Its last cell has a button that goes back to the manual order, "Mi orden". */
export function TableHeader({ list, columns }: { list: SortedList; columns: readonly Column[] }) {
  const sort = useSessionStore(state => state.sort[list])
  const [order, arrow] = sort.d === 'asc' ? (['ascending', 'up'] as const) : (['descending', 'dn'] as const)
  return (
    <table className="table-header" aria-label="Columnas">
      <thead>
        <tr>
          {columns.map(({ cell, label, key }) => (
            <th key={cell} className={cell} scope="col" aria-sort={key === sort.k ? order : undefined}>
              {key ? (
                <button type="button" onClick={() => setListSort(list, pressSortKey(sort, key))}>
                  {label}
                  {key === sort.k && <Icon k={arrow} z={14} />}
                </button>
              ) : (
                label
              )}
            </th>
          ))}
          <td className="table-header-reset">
            {sort.k !== 'manual' && (
              <button
                type="button"
                title="Quitar el orden y volver a Mi orden"
                onClick={() => setListSort(list, { k: 'manual', d: 'asc' })}
              >
                <Icon k="x" z={14} />
                Mi orden
              </button>
            )}
          </td>
        </tr>
      </thead>
    </table>
  )
}
