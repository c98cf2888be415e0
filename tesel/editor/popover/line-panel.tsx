import { clamp } from '../../../common/clamp.ts'
import { LINE_GROUPS, LINE_KINDS, lineKindInfo, THEMES } from '../../model/catalog.ts'
import { legendLineIconSvg } from '../../model/legend.ts'
import { round2 } from '../../model/points.ts'
import { lookUp } from '../../model/records.ts'
import type { EndAction, LineItem, LineKind } from '../../model/types.ts'
import { Chip } from '../controls/chip.tsx'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { changeLineKind } from '../items/item-kinds.ts'
import { nextLineNumber } from '../items/numbering.ts'
import { ActionChip, UiIcon } from '../overlays/action-chip.tsx'
import {
  ColorRow,
  CommonActions,
  DropdownButton,
  DropdownList,
  LockChip,
  type OpenList,
} from './controls.tsx'
import { change } from './fields.tsx'
import { lineSample } from './mini-button.tsx'

export function LinePanel({ item, lists }: { item: LineItem; lists: OpenList }) {
  const group = (lookUp(LINE_KINDS, item.kind) ?? LINE_KINDS.pass).g
  const pick = (kind: LineKind) => change('line', line => changeLineKind(line, kind))
  return (
    <>
      <div className={item.kind === 'gk' ? 'row' : 'row line-kind'}>
        <span className="cap">Tipo</span>
        <DropdownButton id="pLine" lists={lists} title="Tipo de línea" className="wide">
          <span>{lineKindInfo(item.kind).n}</span>
        </DropdownButton>
        {item.kind === 'gk' && <EndActionControl item={item} lists={lists} />}
        <DropdownList
          id="pLine"
          lists={lists}
          groups={LINE_GROUPS.map(heading => ({
            heading,
            options: kindsOf(heading).map(value => ({
              value,
              name: LINE_KINDS[value].n,
              current: value === item.kind,
            })),
          }))}
          onPick={pick}
        />
      </div>
      <div className="row samples">
        {kindsOf(group).map(kind => (
          <Chip
            key={kind}
            title={LINE_KINDS[kind].n}
            aria-pressed={kind === item.kind}
            onClick={() => pick(kind)}
          >
            <InlineSvg html={lineSample(legendLineIconSvg(kind, THEMES.dark))} />
          </Chip>
        ))}
      </div>
      <OrderRow item={item} />
      {!!item.n && <NumberSizeRow item={item} />}
      <ColorRow of="line" color={item.color} />
      {/* The shot of a shot cone lacks these buttons: it is always straight, and leads away from the shooter. */}
      {!item.cn && <ActionChip act="straight">Recta</ActionChip>}
      {!item.cn && <ActionChip act="flip" />}
      <LockChip locked={false} />
      <CommonActions />
    </>
  )
}

function kindsOf(group: string): LineKind[] {
  return (Object.keys(LINE_KINDS) as LineKind[]).filter(kind => LINE_KINDS[kind].g === group)
}

const END_ACTIONS = ['dive', 'catch', 'punch', 'exit', 'deflect'] as const

/** How a goalkeeper's movement ends. */
function EndActionControl({ item, lists }: { item: LineItem; lists: OpenList }) {
  const options = END_ACTIONS.map(value => ({
    value: value as EndAction | 'none',
    name: LINE_KINDS[value].n,
    picture: gkMoveEndIconSvg(value),
    current: value === item.fin,
  }))
  const none = { value: 'none' as const, name: 'Ninguna', picture: gkMoveEndIconSvg(), current: !item.fin }
  return (
    <>
      <DropdownButton id="pFin" lists={lists} title="Termina en… (acción al final del desplazamiento)">
        <InlineSvg html={gkMoveEndIconSvg(item.fin)} />
      </DropdownButton>
      <DropdownList
        id="pFin"
        lists={lists}
        groups={[{ heading: 'Termina en…', options: [none, ...options] }]}
        onPick={value =>
          change('line', line => {
            if (value === 'none') delete line.fin
            else line.fin = value
          })
        }
      />
    </>
  )
}

function gkMoveEndIconSvg(fin?: EndAction) {
  return lineSample(legendLineIconSvg('gk', THEMES.dark, fin))
}

function OrderRow({ item: { n } }: { item: LineItem }) {
  return (
    <div className="row">
      <span className="cap">Orden</span>
      <Chip
        title="Número anterior"
        onClick={() => change('line', line => line.n && setOrder(line, line.n - 1))}
      >
        <UiIcon k="minus" />
      </Chip>
      <b className="value">{n || '—'}</b>
      <Chip
        title="Número siguiente"
        onClick={() => change('line', line => setOrder(line, line.n ? line.n + 1 : nextLineNumber()))}
      >
        <UiIcon k="plus" />
      </Chip>
      {!!n && (
        <Chip title="Sin número" className="text" onClick={() => change('line', line => setOrder(line, 0))}>
          Sin número
        </Chip>
      )}
    </div>
  )
}

function setOrder(line: LineItem, n: number): void {
  if (n < 1) delete line.n
  else line.n = Math.min(99, n)
}

const SIZE_STEP = 1.2

function NumberSizeRow({ item: { ns } }: { item: LineItem }) {
  const scale = (by: number) =>
    change('line', line => {
      line.ns = round2(clamp((line.ns || 1) * by, 0.5, 3))
    })
  return (
    <div className="row number-size">
      <span className="cap">Tamaño del nº</span>
      <Chip title="Número más pequeño" onClick={() => scale(1 / SIZE_STEP)}>
        <UiIcon k="minus" />
      </Chip>
      <Chip title="Número más grande" onClick={() => scale(SIZE_STEP)}>
        <UiIcon k="plus" />
      </Chip>
      {!!ns && (
        <Chip title="Normal" className="text" onClick={() => change('line', line => delete line.ns)}>
          Normal
        </Chip>
      )}
    </div>
  )
}
