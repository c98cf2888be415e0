import { svg } from '../../../common/markup.ts'
import { outlineIcon } from '../../../common/outline-icon.ts'
import { UI_ICONS } from '../../editor/controls/icons.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import { boardContext } from '../../model/context.ts'
import { IconButton } from '../controls/icon-button.tsx'
import { counted } from './counted.ts'
import {
  activeCriteria,
  type Criterion,
  choose,
  dismiss,
  FILTER_LABELS,
  type FilterGroup,
  isChosen,
  noFilter,
} from './filters.ts'
import { listLibrary } from './listing.ts'
import { usePanel, useShownFolder } from './panel.ts'
import './filter-panel.css'

const LINES = outlineIcon(svg`<path d="M3.500 7h17M7 12h10M10 17h4"/>`, 1.9)

export function FilterButton() {
  const { state } = usePanel()
  const count = activeCriteria(state(({ filter }) => filter)).length
  const isOpen = state(({ showsFilters }) => showsFilters)
  return (
    <span className="filter-button">
      <IconButton
        className="icon-button tile"
        title="Filtrar y ordenar"
        icon={LINES}
        on={count > 0 || isOpen}
        aria-expanded={isOpen}
        onClick={() => state.setState({ showsFilters: !isOpen })}
      />
      {count > 0 && <i className="count">{count}</i>}
    </span>
  )
}

/** The active filters, which a tap removes. While the panel is open, all filters to choose from follow. */
export function FilterPanel() {
  const { state } = usePanel()
  const filter = state(state => state.filter)
  const isOpen = state(state => state.showsFilters)
  const criteria = activeCriteria(filter)
  return (
    <>
      {criteria.length > 0 && (
        <div className="filter-chips">
          {criteria.map(criterion => (
            <button
              key={`${criterion.group}:${criterion.value}`}
              type="button"
              aria-label={`Quitar ${labelOf(criterion)}`}
              onClick={() => state.setState({ filter: dismiss(filter, criterion) })}
            >
              {labelOf(criterion)}
              <InlineSvg html={UI_ICONS.x} />
            </button>
          ))}
        </div>
      )}
      {isOpen && (
        <div className="filters">
          {GROUPS.map(([group, title]) => (
            <Options key={group} group={group} title={title} />
          ))}
          <div className="row">
            <button type="button" className="btn ghost" onClick={() => state.setState({ filter: noFilter })}>
              Limpiar
            </button>
            <button type="button" className="btn" onClick={() => state.setState({ showsFilters: false })}>
              Ver <BoardCount />
            </button>
          </div>
        </div>
      )}
    </>
  )
}

const GROUPS: readonly [FilterGroup, string][] = [
  ['campo', 'Campo'],
  ['mod', 'Modificada'],
  ['cont', 'Contiene'],
  ['ord', 'Ordenar'],
]

function Options({ group, title }: { group: FilterGroup; title: string }) {
  const { state } = usePanel()
  const filter = state(state => state.filter)
  const allowsSeveral = typeof filter[group] !== 'string'
  return (
    <fieldset>
      <legend>{title}</legend>
      {Object.entries(FILTER_LABELS[group]).map(([value, label]) => (
        <label key={value}>
          <input
            type={allowsSeveral ? 'checkbox' : 'radio'}
            name={group}
            checked={isChosen(filter, { group, value })}
            onChange={() => state.setState({ filter: choose(filter, { group, value }) })}
          />
          {label}
        </label>
      ))}
    </fieldset>
  )
}

/** How many boards the list shows with these filters. */
function BoardCount() {
  const { state } = usePanel()
  const query = state(state => state.query)
  const filter = state(state => state.filter)
  const folder = useShownFolder()
  const { boards, byFolder } = listLibrary(query, filter, boardContext.board?.id)
  const inView = query ? boards : (byFolder.get(folder?.id ?? null) ?? [])
  return counted(inView.length, 'pizarra')
}

function labelOf({ group, value }: Criterion): string {
  return FILTER_LABELS[group][value] ?? value
}
