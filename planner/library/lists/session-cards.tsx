import { CalendarDays, ClipboardList } from 'lucide'
import type { ReactNode } from 'react'
import './session-cards.css'
import { counted } from '../../core/base/text.ts'
import { blockTypeLabels } from '../../core/blocks/catalogues.ts'
import { formatDateDMY } from '../../core/time/dates.ts'
import { partBarClass } from '../../shell/display/part-bar.ts'
import { useCardList } from '../cards/card-list.ts'
import { CardIcon, CardName, Categories, ComplexMark, Marked, SavedAt } from '../cards/card-parts.tsx'
import { CardTools } from '../cards/card-tools.tsx'
import type { CardLook } from '../cards/item-card.tsx'
import { PartSwatch } from '../folders/group-header.tsx'
import type { ListedSession } from './listed-sessions.ts'
import { blocksByPart, otherFigures, partShares, partsLabel } from './session-figures.ts'
import type { Column } from './table-header.tsx'

export const SESSION_CARD: CardLook<ListedSession> = { className: 'session-card', Body: SessionCard }
export const SESSION_ROW: CardLook<ListedSession> = { className: 'session-row tfila', Body: SessionRow }

export const SESSION_COLUMNS: readonly Column[] = [
  { cell: 'cell-name', label: 'Nombre', key: 'name' },
  { cell: 'cell-team', label: 'Equipo', key: 'team' },
  { cell: 'cell-date', label: 'Fecha', key: 'date' },
  { cell: 'cell-saved', label: 'Modificado', key: 'mod' },
  { cell: 'cell-count', label: 'Ejerc.', key: 'count' },
  { cell: 'cell-minutes', label: 'Min', key: 'total' },
  { cell: 'cell-needs', label: 'Port · Aux · Mat' },
]

interface Props {
  item: ListedSession
}

function SessionCard({ item }: Props) {
  const parts = partShares(item)
  const figures = otherFigures(item)
  return (
    <>
      <PartsLine item={item} />
      <p className="session-legend" aria-hidden="true">
        {parts.map(({ type, value }) => (
          <span key={type} className={partBarClass[type]}>
            <PartSwatch />
            {blockTypeLabels[type]} {item.tmin && <b>{value}′</b>}
          </span>
        ))}
        {!parts.length && 'Sin ejercicios todavía'}
      </p>
      <div className="session-card-heading">
        <SessionIcon item={item} />
        <CardName item={item} />
      </div>
      {(item.team || item.date) && (
        <p className="card-line session-place">
          <span>
            <Marked>{[item.team, formatDateDMY(item.date)].filter(Boolean).join(' · ')}</Marked>
          </span>
          <MoreDays item={item} />
        </p>
      )}
      <p className="card-line session-card-figures">
        <Count item={item}>{exerciseNoun(item)}</Count>
        {figures && ` · ${figures}`}
        {item.savedAt > 0 && (
          <>
            {' · '}
            <SavedAt time={item.savedAt} />
          </>
        )}
      </p>
      <Categories cats={item.cats} />
      <CardTools item={item} />
    </>
  )
}

/** A row of the table; where the list is narrow the same cells make a card, with team and date on one line. */
function SessionRow({ item }: Props) {
  return (
    <>
      <SessionIcon item={item} />
      <CardName item={item} />
      <p className="card-line session-place">
        <span className="cell-team">
          <Marked>{item.team}</Marked>
        </span>
        <span className="cell-date">
          <Marked>{formatDateDMY(item.date)}</Marked>
          <MoreDays item={item} />
        </span>
      </p>
      <Categories cats={item.cats} />
      <PartsLine item={item} />
      <p className="card-line cell-saved">
        <SavedAt time={item.savedAt} />
      </p>
      <p className="card-line cell-count">
        <Count item={item}>
          <span className="cell-unit">
            {exerciseNoun(item)}
            <br />
            {otherFigures({ ...item, total: 0 })}
          </span>
        </Count>
      </p>
      <p className="cell-minutes">
        {item.total} <span className="cell-unit">min</span>
      </p>
      <p className="card-line cell-needs" title="Porteros · Auxiliares · Materiales">
        {item.gk} · {item.aux} · {item.mats}
      </p>
      <CardTools item={item} />
    </>
  )
}

function SessionIcon({ item }: Props) {
  if (!item.isPlaced) return <CardIcon item={item} icon={ClipboardList} />
  return <CardIcon item={item} icon={CalendarDays} title="Está en una sesión del calendario" />
}

function PartsLine({ item }: Props) {
  const parts = partShares(item)
  return (
    <div className="session-parts" role="img" aria-label={partsLabel(item)} title={blocksByPart(item)}>
      {parts.map(({ type, value }) => (
        <i key={type} className={partBarClass[type]} style={{ flexGrow: value }} />
      ))}
      {!parts.length && <i />}
    </div>
  )
}

/** The number of exercises, how many of them are complex, and their noun. */
function Count({ item: { count, cx }, children }: Props & { children: ReactNode }) {
  return (
    <>
      {count}
      {cx ? (
        <ComplexMark
          count={cx}
          title={counted(cx, 'ejercicio complejo', 'ejercicios complejos')}
          label={counted(cx, 'complejo', 'complejos')}
        />
      ) : (
        ' '
      )}
      {children}
    </>
  )
}

function exerciseNoun({ count }: ListedSession): string {
  return count === 1 ? 'ejercicio' : 'ejercicios'
}

function MoreDays({ item }: Props) {
  const { show } = useCardList()
  const { length } = item.days
  if (length < 2) return null
  return (
    <button
      type="button"
      className="session-more-days"
      title="Ver todas las fechas"
      aria-label={`Ver las ${length} fechas`}
      onClick={event => show('dates', item, event.currentTarget)}
    >
      +{length - 1}
    </button>
  )
}
