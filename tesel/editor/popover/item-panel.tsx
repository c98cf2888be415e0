import { boardContext } from '../../model/context.ts'
import { formatMetres, lineLength, measureText } from '../../model/measures.ts'
import { addConeShotLine, findConeShotLine } from '../../model/shot-cones.ts'
import type {
  BoardItem,
  ConeItem,
  LineItem,
  MaterialItem,
  MeasureItem,
  TextItem,
  ZoneItem,
  ZoneShape,
} from '../../model/types.ts'
import { Chip } from '../controls/chip.tsx'
import { isPinned } from '../items/pins.ts'
import { ActionChip } from '../overlays/action-chip.tsx'
import { ColorRow, CommonActions, LockChip, type OpenList, SizeChips } from './controls.tsx'
import { change, ItemField } from './fields.tsx'
import { LinePanel } from './line-panel.tsx'
import { kindName } from './mini-button.tsx'
import { TokenPanel } from './token-panel.tsx'

/** The settings of one item. `lists` says which of their lists is open. */
export function ItemPanel({ item, lists }: { item: BoardItem; lists: OpenList }) {
  if (item.lock) return <LockedPanel item={item} />
  return (
    <>
      {isPinned(item.id) && <PinnedRow />}
      <KindPanel item={item} lists={lists} />
    </>
  )
}

function KindPanel({ item, lists }: { item: BoardItem; lists: OpenList }) {
  switch (item.t) {
    case 'tok':
      return <TokenPanel item={item} lists={lists} />
    case 'line':
      return item.kind === 'dim' ? <DimensionPanel item={item} /> : <LinePanel item={item} lists={lists} />
    case 'meas':
      return <MeasurePanel item={item} />
    case 'cone':
      return <ConePanel item={item} />
    case 'zone':
      return <ZonePanel item={item} />
    case 'text':
      return <TextPanel item={item} />
    case 'mat':
      return <MaterialPanel item={item} />
  }
}

function LockedPanel({ item }: { item: BoardItem }) {
  return (
    <>
      <b className="heading">{kindName(item)}</b>
      <p>Bloqueado: no se puede mover ni editar.</p>
      <LockChip locked />
      <ActionChip act="dup" />
    </>
  )
}

function PinnedRow() {
  return (
    <div className="row pinned">
      <p>Unida a una flecha bloqueada: no se puede mover.</p>
      <ActionChip act="unpin">Soltar</ActionChip>
    </div>
  )
}

/** For a dimension line: shows its length. */
function DimensionPanel({ item }: { item: LineItem }) {
  return (
    <>
      <Reading name="Medida" value={formatMetres(lineLength(item))} />
      <LockChip locked={false} />
      <ActionChip act="dup" />
      <ActionChip act="del" />
    </>
  )
}

/** For an area or a diameter. That of a zone (`z`) can't be duplicated, as a zone has only one of each. */
function MeasurePanel({ item }: { item: MeasureItem }) {
  return (
    <>
      <Reading name={kindName(item)} value={measureText(item)} />
      <LockChip locked={false} />
      {!item.z && <ActionChip act="dup" />}
      <ActionChip act="del" />
    </>
  )
}

function Reading({ name, value }: { name: string; value: string }) {
  return (
    <div className="row">
      <span className="cap">{name}</span>
      <b className="reading">{value}</b>
    </div>
  )
}

function ConePanel({ item }: { item: ConeItem }) {
  return (
    <>
      <b className="heading">{kindName(item)}</b>
      <div className="row">
        <Toggle on={item.bis !== false} onPress={() => change('cone', cone => toggle(cone, 'bis'))}>
          Bisectriz
        </Toggle>
        <Toggle on={!!findConeShotLine(item)} onPress={() => change('cone', toggleShot)}>
          Tiro
        </Toggle>
        <Toggle on={item.cov !== false} onPress={() => change('cone', cone => toggle(cone, 'cov'))}>
          Cobertura del portero
        </Toggle>
      </div>
      <ColorRow of="cone" color={item.color} />
      <LockChip locked={false} />
      <ActionChip act="front" />
      <ActionChip act="back" />
      <ActionChip act="del" />
    </>
  )
}

function toggle(cone: ConeItem, part: 'bis' | 'cov'): void {
  cone[part] = cone[part] === false
}

function toggleShot(cone: ConeItem): void {
  const { board } = boardContext
  const shot = findConeShotLine(cone)
  if (shot && board) board.items = board.items.filter(item => item !== shot)
  else addConeShotLine(cone)
}

const SHAPES: readonly [ZoneShape, string][] = [
  ['rect', 'Rectángulo'],
  ['ellipse', 'Elipse'],
  ['circle', 'Círculo'],
]

function ZonePanel({ item }: { item: ZoneItem }) {
  return (
    <>
      <ItemField
        item={item}
        id="pZone"
        maxLength={30}
        placeholder="Nombre de la zona"
        aria-label="Nombre de la zona"
        read={zone => zone.name}
        write={(zone, text) => {
          if (text.trim()) zone.name = text
          else delete zone.name
        }}
      />
      <div className="row">
        {SHAPES.map(([shape, name]) => (
          <Toggle
            key={shape}
            on={(item.shape ?? 'rect') === shape}
            onPress={() => change('zone', zone => setShape(zone, shape))}
          >
            {name}
          </Toggle>
        ))}
      </div>
      <ColorRow color={item.color} />
      <LockChip locked={false} />
      <CommonActions />
    </>
  )
}

function setShape(zone: ZoneItem, shape: ZoneShape): void {
  zone.shape = shape
  if (shape === 'circle') zone.w = zone.h = Math.max(zone.w, zone.h)
  const { board } = boardContext
  // A rectangle has no diameter to show.
  if (shape === 'rect' && board)
    board.items = board.items.filter(
      item => !(item.t === 'meas' && item.kind === 'diam' && item.z === zone.id),
    )
}

function TextPanel({ item }: { item: TextItem }) {
  return (
    <>
      <ItemField
        item={item}
        id="pTxt"
        maxLength={40}
        aria-label="Texto"
        read={({ text }) => text}
        write={(target, text) => {
          target.text = text
        }}
      />
      <ColorRow color={item.color} />
      <SizeChips />
      <LockChip locked={false} />
      <CommonActions />
    </>
  )
}

function MaterialPanel({ item }: { item: MaterialItem }) {
  return (
    <>
      <b className="heading">{kindName(item)}</b>
      <ColorRow color={item.color} />
      <SizeChips />
      <ActionChip act="rot45">45°</ActionChip>
      <LockChip locked={false} />
      <CommonActions />
    </>
  )
}

function Toggle({ on, onPress, children }: { on: boolean; onPress: () => void; children: string }) {
  return (
    <Chip title={children} className="text" aria-pressed={on} onClick={onPress}>
      {children}
    </Chip>
  )
}
