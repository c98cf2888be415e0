import { useState } from 'react'
import './card-layer.css'
import { useApp } from '../../core/profile/context.ts'
import { formatDateDMY } from '../../core/time/dates.ts'
import { ReportDialog } from '../../report/pdf/report-dialog.tsx'
import { DateGroupList } from '../../shell/dates/date-group-list.tsx'
import { ColourChoices } from '../folders/colour-choices.tsx'
import { Dropdown } from '../folders/dropdown.tsx'
import { teamsOf } from '../previews/session-dates.ts'
import { type CardItem, type CardLayerKind, useCardList } from './card-list.ts'
import { CardMenu, type DeleteEntry } from './card-menu.tsx'
import { ITEM_KINDS } from './item-kinds.ts'

export interface OpenLayer {
  readonly kind: CardLayerKind
  readonly item: CardItem
  readonly card: HTMLElement
}

interface LayerProps extends OpenLayer {
  borrar: DeleteEntry | undefined
  onClose: () => void
}

/** What a card has opened. It is rendered outside the card, so that a click in it doesn't also count for the card. */
export function CardLayer(props: LayerProps) {
  const { kind, item, card, borrar, onClose } = props
  const { w } = useCardList()
  const { Preview } = ITEM_KINDS[w]
  switch (kind) {
    case 'menu':
      return <CardMenu w={w} id={item.id} card={card} borrar={borrar} onClose={onClose} />
    case 'colour':
      return <CardColourPicker {...props} />
    case 'dates':
      return <SessionDays {...props} />
    case 'preview':
      return <Preview it={item} onClose={onClose} />
    case 'report':
      return <CardReport {...props} />
  }
}

function CardColourPicker({ item, card, onClose }: LayerProps) {
  const { setColour } = useCardList()
  const pick = (colour: string) => {
    onClose()
    setColour(item, colour)
  }
  return (
    <Dropdown from=".card-icon" within={card} clase="card-colours" aria-label="Color" onClose={onClose}>
      <h4>Color</h4>
      <ColourChoices label="Color" value={item.ccol} onPick={pick} />
    </Dropdown>
  )
}

function SessionDays({ item: { days = [], date = '' }, card, onClose }: LayerProps) {
  const teams = teamsOf(days)
  return (
    <Dropdown
      from=".session-more-days"
      within={card}
      clase="session-days"
      role="menu"
      aria-label="Fechas en el calendario"
      onClose={onClose}
    >
      <h4>
        Fechas en el calendario
        {teams.length === 1 && (
          <>
            {' · '}
            <b>{teams[0]}</b>
          </>
        )}
      </h4>
      <DateGroupList
        dias={days}
        actual={date}
        fila={day => (
          <div className="session-days-row" role="menuitem" tabIndex={-1} aria-current={day.date === date}>
            {formatDateDMY(day.date)}
            {day.ts && ` · ${day.ts}`}
            {teams.length > 1 && <small>{day.team}</small>}
          </div>
        )}
      />
    </Dropdown>
  )
}

function CardReport({ item, onClose }: LayerProps) {
  const { store, dataPath } = useApp()
  const { w } = useCardList()
  const [report] = useState(() => ITEM_KINDS[w].report(item))
  return <ReportDialog def={report.fileName} load={() => report.load(store, dataPath())} onClose={onClose} />
}
