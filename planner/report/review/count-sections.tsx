import { type PointerEvent, type ReactNode, useRef, useState } from 'react'
import './count-sections.css'
import './marks.css'
import { BlockHeading } from '../../editing/widgets/block-heading.tsx'
import { Counter } from '../../editing/widgets/counter.tsx'
import { IconButton } from '../../editing/widgets/icon-button.tsx'
import { PARTICIPANTS } from '../../editing/widgets/participants.ts'
import { ReorderList } from '../../editing/widgets/reorder-list.tsx'
import { Button } from '../../shell/controls/button.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { MaterialIcon } from '../../shell/pictures/material-icon.tsx'
import { ParticipantsIcon } from '../../shell/pictures/participants-icon.tsx'
import type { Decision } from '../diff/marked-text.ts'
import { MarkPopover, useCloseElsewhere } from './mark-popover.tsx'
import {
  addToMaterialCount,
  addToParticipantCount,
  asksDecision,
  changeMaterial,
  countValue,
  decideCount,
  moveMaterial,
  shownMaterials,
} from './review-counts.ts'
import type { CountRow, MaterialRow } from './review-state.ts'
import type { ReviewProps } from './use-review.ts'

/** The participants and the materials of a review, with the changes that the boards propose. */

export function ReviewParticipants({ review, change }: ReviewProps) {
  return (
    <section className="gk">
      <BlockHeading>
        <ParticipantsIcon z={20} />
        Participantes
      </BlockHeading>
      <ul className="reorder-list">
        {PARTICIPANTS.map(([field, name]) => (
          <ParticipantLine
            key={field}
            name={name}
            row={review.state[field]}
            update={update => change(state => ({ ...state, [field]: update(state[field]) }))}
          />
        ))}
      </ul>
    </section>
  )
}

export function ReviewMaterials({ review, change, onAdd }: ReviewProps & { onAdd: () => void }) {
  return (
    <section className="mats">
      <BlockHeading>Materiales</BlockHeading>
      <ReorderList ro={false} onMove={(from, to) => change(state => moveMaterial(state, from, to))}>
        {shownMaterials(review.state).map(row => (
          <MaterialLine
            key={row.name}
            row={row}
            update={update => change(state => changeMaterial(state, row.name, update))}
          />
        ))}
      </ReorderList>
      <Button type="button" className="review-add-material" onClick={onAdd}>
        <Icon k="pl" z={19} />
        Añadir material
      </Button>
    </section>
  )
}

interface LineProps<Row> {
  row: Row
  update: (update: (row: Row) => Row) => void
}

function ParticipantLine({ name, row, update }: LineProps<CountRow> & { name: string }) {
  const { line, opener, popover } = useCountPopover({ row, update })
  return (
    <li {...line}>
      <CountName row={row} opener={opener}>
        {name}
      </CountName>
      <Counter name={name} onStep={step => update(row => addToParticipantCount(row, step))}>
        <CountDisplay row={row} opener={opener} />
      </Counter>
      {popover}
    </li>
  )
}

function MaterialLine({ row, update }: LineProps<MaterialRow>) {
  const { line, opener, popover } = useCountPopover({ row, update })
  const { name, decision } = row
  const isUnneeded = asksDecision(row) && row.prop === 0

  if (isUnneeded && decision === 'si')
    return (
      <li {...line} data-gone>
        <button {...opener} className="count-gone" aria-label={`${name} quitado: cambiar la respuesta`}>
          <span className="mark m" />
          {name} quitado
        </button>
        {popover}
      </li>
    )

  return (
    <li {...line}>
      <MaterialIcon n={name} z={22} />
      <CountName row={row} opener={opener}>
        {isUnneeded && !decision ? <s className="count-unneeded">{name}</s> : name}
      </CountName>
      <Counter onStep={step => update(row => addToMaterialCount(row, step))}>
        <CountDisplay row={row} opener={opener} />
      </Counter>
      {popover}
      <IconButton label={`Quitar ${name}`} onClick={() => update(row => ({ ...row, off: true }))}>
        <Icon k="x" z={19} />
      </IconButton>
    </li>
  )
}

interface ChangeProps {
  row: CountRow
  opener: ReturnType<typeof useCountPopover>['opener']
}

/** The name, and a chip while the change waits for a decision. */
function CountName({ row, opener, children }: ChangeProps & { children: ReactNode }) {
  return (
    <span className="count-row-name">
      <span>{children}</span>
      {asksDecision(row) && !row.decision && (
        <button {...opener} className="count-chip">
          {row.prop ? (
            <>
              antes <s>{row.base}</s>
            </>
          ) : (
            'se quitaría'
          )}
        </button>
      )}
    </span>
  )
}

function CountDisplay({ row, opener }: ChangeProps) {
  const { base, prop, decision, v } = row
  if (v !== undefined)
    return (
      <span className="count-own mark b" title="Cambiado por ti">
        {v}
      </span>
    )
  if (!asksDecision(row)) return countValue(row)
  const paint = decision ? { si: 'g', no: 'k' }[decision] : prop ? 'y' : 'r'
  return (
    <button
      {...opener}
      className={`count-change mark ${paint}`}
      aria-label={`Antes ${base}, propuesta ${prop || 'quitar'}`}
    >
      {countValue(row, true) || base}
    </button>
  )
}

/** The popover of a row. Spread `line` on the row's element, and `opener` on each button that opens the popover. */
function useCountPopover<Row extends CountRow>({ row, update }: LineProps<Row>) {
  const ref = useRef<HTMLLIElement>(null)
  const [isOpen, setOpen] = useState(false)
  const close = () => setOpen(false)
  const byMouse = (open: boolean) => (event: PointerEvent) => event.pointerType === 'mouse' && setOpen(open)
  useCloseElsewhere(ref, isOpen, close)

  function decide(decision: Decision) {
    update(row => decideCount(row, decision))
    close()
  }

  return {
    line: {
      ref,
      className: 'count-row review-count',
      onPointerLeave: byMouse(false),
      onPointerDown({ target }: PointerEvent) {
        if (!(target as Element).closest('.mark-popover, [aria-expanded]')) close()
      },
    },
    opener: {
      type: 'button',
      'aria-expanded': isOpen,
      onClick: () => setOpen(true),
      onPointerEnter: byMouse(true),
    } as const,
    popover: isOpen && asksDecision(row) && (
      <MarkPopover v={row.decision} nota={noteOfCount(row)} elegir={decide} />
    ),
  }
}

function noteOfCount({ base, prop, decision }: CountRow): string {
  if (decision === 'no') return `Propuesta: ${prop || 'quitarlo'}`
  return prop ? `Antes: ${base}` : 'Quitado'
}
