import { Children, Fragment, type ReactNode, useState } from 'react'
import './date-group-list.css'
import { classes } from '../base/classes.ts'
import { Icon } from '../pictures/icons.tsx'
import { type DateGroup, groupByDate } from './date-groups.ts'

interface DateGroupListProps<Row> {
  dias: readonly Row[]
  /** The groups of this date start open. */
  actual: string
  fila: (row: Row) => ReactNode
}

/** Rows by date, in groups that fold when there are many. */
export function DateGroupList<Row extends { readonly date: string }>({
  dias,
  actual,
  fila,
}: DateGroupListProps<Row>) {
  const [isOpenByKey, setIsOpenByKey] = useState<ReadonlyMap<string, boolean>>(new Map())
  const { rows, groups } = groupByDate(dias, actual)

  const group = ({ key, title, current, rows, months }: DateGroup<Row>) => {
    const open = isOpenByKey.get(key) ?? current
    return (
      <Fragment key={key}>
        <button
          type="button"
          className={classes('tmg', months.length > 0 && 'tmy')}
          aria-expanded={open}
          onClick={() => setIsOpenByKey(new Map(isOpenByKey).set(key, !open))}
        >
          {title}
          <small>{rows.length}</small>
          <Icon k="cd" z={18} />
        </button>
        {open && (months.length ? months.map(group) : Children.toArray(rows.map(fila)))}
      </Fragment>
    )
  }

  return groups.length ? groups.map(group) : Children.toArray(rows.map(fila))
}
