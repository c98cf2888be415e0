import type { FormEvent } from 'react'
import { selectText } from '../../../common/select-text.ts'
import { KEEPER_ACTIONS, lineKindInfo, THEMES, TOKEN_KINDS, tokenKindInfo } from '../../model/catalog.ts'
import { keeperActionIconSvg } from '../../model/keeper-actions.ts'
import { legendLineIconSvg } from '../../model/legend.ts'
import { lookUp } from '../../model/records.ts'
import { moveArrowKinds, stepGroupMembers } from '../../model/steps.ts'
import { fixBadgeCorners } from '../../model/tokens.ts'
import type { KeeperActionKey, LabelSide, LineKind, TokenItem, TokenKind } from '../../model/types.ts'
import { addStepFromSelection } from '../commands/commands.ts'
import { Chip } from '../controls/chip.tsx'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { useSession } from '../controls/use-session.ts'
import { changeTokenKind } from '../items/item-kinds.ts'
import { footballIcon } from '../tools/palette-icons.ts'
import {
  ColorRow,
  CommonActions,
  DropdownButton,
  DropdownList,
  LockChip,
  type OpenList,
  Picker,
  PickerChip,
  SizeChips,
} from './controls.tsx'
import { change, changePosition, ItemField, latest } from './fields.tsx'
import { lineSample, tokenDisc } from './mini-button.tsx'
import { addStepIcon, labelSideIcon, newPositionIcon } from './panel-icons.ts'
import { setStepNumber, shownStep } from './step-numbers.ts'

export function TokenPanel({ item, lists }: { item: TokenItem; lists: OpenList }) {
  const kind = tokenKindInfo(item.kind).n
  return (
    <>
      <ItemField
        item={item}
        id="pNum"
        maxLength={3}
        placeholder="Nº"
        title="Número"
        onFocus={selectText}
        read={token => token.num}
        write={(token, text) => {
          token.num = text
        }}
      />
      <ItemField
        item={item}
        id="pLab"
        maxLength={5}
        autoCapitalize="characters"
        autoCorrect="off"
        spellCheck={false}
        placeholder="Rol"
        aria-label="Rol"
        title="Rol (máximo 5 letras, en mayúsculas)"
        onFocus={selectText}
        onInput={writeCapitals}
        read={token => token.label}
        write={(token, text) => {
          token.label = [...text.toUpperCase()].slice(0, 5).join('')
        }}
      />
      <LabelSideControl item={item} lists={lists} />
      <StepControl item={item} />
      <DropdownButton id="pKind" lists={lists} title={`Tipo: ${kind}`}>
        <TokenDisc item={item} />
      </DropdownButton>
      <DropdownList
        id="pKind"
        lists={lists}
        groups={[
          {
            options: Object.entries(TOKEN_KINDS).map(([value, { n }]) => ({
              value: value as TokenKind,
              name: n,
              current: value === item.kind,
            })),
          },
        ]}
        onPick={value => change('tok', token => changeTokenKind(token, value))}
      />
      {(item.kind === 'gk' || item.act) && <ActionControl item={item} lists={lists} />}
      <Chip
        aria-pressed={!!item.ball}
        title={item.ball ? 'Quitar balón' : 'Con balón'}
        aria-label="Con balón"
        onClick={() => changePosition(toggleBall)}
      >
        <InlineSvg html={footballIcon} />
      </Chip>
      <PickerChip id="pCol" lists={lists} title="Color">
        <i className="colour-dot" style={{ background: item.color === 'auto' ? '#fff' : item.color }} />
      </PickerChip>
      <Picker id="pCol" lists={lists}>
        <ColorRow color={item.color} />
      </Picker>
      <NewPositionControl item={item} lists={lists} />
      <SizeChips />
      <LockChip locked={false} />
      <CommonActions />
    </>
  )
}

/**
 * Writes the text in capitals in the field itself, where the caret stays: React would move it to the end. Does nothing while
 * a phone's keyboard is composing a word: the keyboard would write that word twice.
 */
function writeCapitals({ currentTarget: field, nativeEvent }: FormEvent<HTMLInputElement>): void {
  if ((nativeEvent as InputEvent).isComposing) return
  const { selectionStart, selectionEnd, value } = field
  const capitals = value.toUpperCase()
  if (value === capitals) return
  field.value = capitals
  field.setSelectionRange(selectionStart, selectionEnd)
}

/** The token's disc, which follows the number while it is typed. */
function TokenDisc({ item }: { item: TokenItem }) {
  const disc = useSession(() => String(tokenDisc(latest(item), 22)))
  return <InlineSvg html={disc} />
}

const SIDES: readonly [LabelSide, string][] = [
  ['t', 'Arriba'],
  ['l', 'Izquierda'],
  ['r', 'Derecha'],
  ['b', 'Abajo'],
]

/** On which side of the token its role stands. */
function LabelSideControl({ item, lists }: { item: TokenItem; lists: OpenList }) {
  const text = [...(item.label || 'Rol')].slice(0, 5).join('')
  return (
    <>
      <PickerChip id="pSide" lists={lists} title="Posición del rol">
        <InlineSvg html={labelSideIcon} />
      </PickerChip>
      <Picker id="pSide" lists={lists}>
        <b>Rol</b>
        <div className="compass">
          <InlineSvg html={tokenDisc(item, 30)} />
          {SIDES.map(([side, name]) => (
            <Chip
              key={side}
              className={side}
              title={name}
              aria-label={`Rol ${name.toLowerCase()}`}
              aria-pressed={item.lp === side && !item.lo}
              onClick={() => changePosition(token => placeLabel(token, side))}
            >
              {text}
            </Chip>
          ))}
        </div>
        <Chip
          className="text"
          title="Tesel busca el hueco donde no tape"
          aria-label="Rol automático"
          aria-pressed={!item.lp && !item.lo}
          onClick={() => changePosition(token => placeLabel(token))}
        >
          ✦ Auto
        </Chip>
        {item.lo && <span className="by-hand">✋ Colocado a mano</span>}
      </Picker>
    </>
  )
}

function placeLabel(token: TokenItem, side?: LabelSide): void {
  delete token.lo
  delete token.la
  if (side) token.lp = side
  else delete token.lp
}

function StepControl({ item }: { item: TokenItem }) {
  const { pg, pn, ps } = item
  if (!pg && !pn)
    return (
      <Chip
        title="Añadir número de paso"
        onClick={() =>
          changePosition(token => {
            token.pn = 1
            fixBadgeCorners(token, 'step')
          })
        }
      >
        <InlineSvg html={addStepIcon} />
      </Chip>
    )
  const title = pg
    ? `Número de paso (paso ${ps} de ${stepGroupMembers(pg).length}); al cambiarlo se renumeran las siguientes`
    : 'Número de paso (con − en el 1 se quita)'
  const step = (by: number) => changePosition(token => setStepNumber(token, shownStep(token) + by))
  return (
    <span className="stepper" title={title}>
      <button type="button" aria-label="Bajar el paso" onClick={() => step(-1)}>
        −
      </button>
      <b>{shownStep(item)}</b>
      <button type="button" aria-label="Subir el paso" onClick={() => step(1)}>
        +
      </button>
    </span>
  )
}

/** What a goalkeeper does at this position. */
function ActionControl({ item, lists }: { item: TokenItem; lists: OpenList }) {
  const name = lookUp(KEEPER_ACTIONS, item.act ?? '')?.n
  const options = Object.entries(KEEPER_ACTIONS).map(([value, { n }]) => ({
    value,
    name: n,
    picture: keeperActionIconSvg(value, 18),
    current: value === item.act,
  }))
  return (
    <>
      <DropdownButton
        id="pAct"
        lists={lists}
        title={`Acción: ${name ?? 'sin acción'}`}
        className={name ? 'keeper' : 'keeper faded'}
      >
        <InlineSvg html={keeperActionIconSvg(name ? item.act! : 'catch', 18)} />
      </DropdownButton>
      <DropdownList
        id="pAct"
        lists={lists}
        groups={[{ options: [{ value: '', name: 'Sin acción', current: !item.act }, ...options] }]}
        onPick={value =>
          changePosition(token => {
            if (!value) {
              delete token.act
              return
            }
            token.act = value as KeeperActionKey
            fixBadgeCorners(token, 'act')
          })
        }
      />
    </>
  )
}

function toggleBall(token: TokenItem): void {
  if (token.ball) {
    delete token.ball
    return
  }
  token.ball = true
  fixBadgeCorners(token, 'ball')
}

/** Adds the person's next position, with the line that leads there. */
function NewPositionControl({ item, lists }: { item: TokenItem; lists: OpenList }) {
  const moves = moveArrowKinds(item).map(
    (value): { value: LineKind | 'none'; name: string; picture: ReturnType<typeof lineSample> } => ({
      value,
      name: lineKindInfo(value).n,
      picture: lineSample(legendLineIconSvg(value, THEMES.dark)),
    }),
  )
  return (
    <>
      <DropdownButton id="pPos" lists={lists} title="Nueva posición">
        <InlineSvg html={newPositionIcon} />
      </DropdownButton>
      <DropdownList
        id="pPos"
        lists={lists}
        groups={[{ heading: 'Con qué se mueve', options: [...moves, { value: 'none', name: 'Sin flecha' }] }]}
        onPick={addStepFromSelection}
      />
    </>
  )
}
