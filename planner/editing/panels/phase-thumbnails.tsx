import { useEffect, useState } from 'react'
import './phase-thumbnails.css'
import { MAX_PHASES } from '../../core/blocks/block.ts'
import { classes } from '../../shell/base/classes.ts'
import { useHold } from '../../shell/base/use-hold.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import type { BlockProps } from '../widgets/block-props.ts'
import { Pressable } from '../widgets/icon-button.tsx'
import {
  addPhase,
  complexPhaseLabel,
  isEmptyPhase,
  newPhase,
  removePhase,
  slotAsBlock,
  slotsOf,
  withoutPicture,
  withPicture,
} from '../widgets/phases.ts'
import { usePhotoPicker } from './picture-parts.tsx'

const DRAW_PRESS = { ms: 500, slack: 8 }
const ARMED_MS = 3000

interface PhaseThumbnailsProps extends BlockProps {
  /** The selected slot. */
  selected: number
  /** Takes a phase's id, or an empty text for the setup. */
  onSelect: (id: string) => void
  onDraw: (n: number) => void
}

/** Thumbnails of a complex exercise's slots, by which phases are chosen, added and removed. */
export function PhaseThumbnails({ selected, onSelect, onDraw, ...props }: PhaseThumbnailsProps) {
  const { b, ro, set } = props
  const { ph = [] } = b
  const ids = ['', ...ph.map(phase => phase.id)]
  const [armed, arm] = useArmed(selected)

  function select(id: string) {
    arm(undefined)
    onSelect(id)
  }

  function remove(n: number) {
    const phase = ph[n - 1]
    if (armed !== ids[n] && !(phase && isEmptyPhase(phase))) return arm(ids[n])
    arm(undefined)
    set(block => (phase ? removePhase(block, phase.id) : withoutPicture(block)))
    if (phase && n === selected) onSelect(ids[n - 1]!)
  }

  function add() {
    const phase = newPhase()
    set(block => addPhase(block, phase))
    select(phase.id)
  }

  return (
    <div className="cxth">
      {ids.map((id, n) => (
        <Thumbnail
          key={id}
          {...props}
          n={n}
          isSelected={n === selected}
          isArmed={armed === id}
          onSelect={() => select(id)}
          onDraw={() => {
            select(id)
            onDraw(n)
          }}
          onRemove={() => remove(n)}
        />
      ))}
      {!ro && ph.length < MAX_PHASES && (
        <button type="button" className="phase-add" onClick={add}>
          <Icon k="pl" z={22} />
          Añadir fase
        </button>
      )}
    </div>
  )
}

/** The slot whose removal waits for a second tap, until `ARMED_MS` have passed or another slot is selected. */
function useArmed(selected: number) {
  const [armed, arm] = useState<string>()
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new selection disarms, by swipe or arrow, too
  useEffect(() => arm(undefined), [selected])
  useEffect(() => {
    if (armed === undefined) return
    const timer = setTimeout(arm, ARMED_MS, undefined)
    return () => clearTimeout(timer)
  }, [armed])
  return [armed, arm] as const
}

interface ThumbnailProps extends BlockProps {
  n: number
  isSelected: boolean
  isArmed: boolean
  onSelect: () => void
  onDraw: () => void
  onRemove: () => void
}

function Thumbnail({
  b,
  ro,
  set,
  onNote,
  n,
  isSelected,
  isArmed,
  onSelect,
  onDraw,
  onRemove,
}: ThumbnailProps) {
  const { img, board } = slotsOf(b)[n]!
  const label = complexPhaseLabel(n - 1)
  const hold = useHold(DRAW_PRESS.slack, DRAW_PRESS.ms)
  const takePhoto = (img: string) => slotAsBlock(set, b, n)(slot => withPicture(slot, { img }))
  const picker = usePhotoPicker(b, n, takePhoto, onNote)

  const opensBoard = !ro && (!img || !!board)
  const drawByHold = () => {
    navigator.vibrate?.(15)
    onDraw()
  }
  const opening = { onDoubleClick: onDraw, ...hold(drawByHold, ({ pointerType }) => pointerType !== 'mouse') }

  return (
    <div className={classes('phase-thumb', isSelected && 'on')}>
      <Pressable
        className="phase-thumb-select"
        label={label}
        aria-pressed={isSelected}
        onPress={onSelect}
        {...(opensBoard && { title: 'Doble clic: abrir en Tesel', ...opening })}
      >
        <span className="phase-thumb-picture">
          {img ? <img src={img} alt="" draggable={false} /> : ro && 'Sin imagen'}
        </span>
        <span className="phase-thumb-label">{label}</span>
      </Pressable>
      {!ro && !img && (
        <div className="phase-thumb-ways">
          <button type="button" aria-label={`Dibujar pizarra · ${label}`} onClick={onDraw}>
            <Icon k="lp" z={16} />
            Dibujar pizarra
          </button>
          <button
            type="button"
            className="picture-upload"
            aria-label={`Subir una imagen · ${label}`}
            onClick={() => {
              onSelect()
              picker.open()
            }}
          >
            o subir una imagen
          </button>
          {picker.field}
        </div>
      )}
      {!ro && (n > 0 || img) && (
        <button
          type="button"
          className={classes('phase-thumb-remove', isArmed && 'arm')}
          title={n ? `Quitar ${label}` : 'Quitar la imagen'}
          aria-label={removeLabel(n ? label : undefined, isArmed)}
          onClick={onRemove}
        >
          {isArmed ? <span>¿Quitar?</span> : <Icon k="x" z={18} />}
        </button>
      )}
    </div>
  )
}

function removeLabel(phase: string | undefined, isArmed: boolean): string {
  if (phase) return isArmed ? `Confirmar: quitar ${phase}` : `Quitar ${phase}`
  return isArmed ? 'Confirmar: quitar la imagen' : 'Quitar la imagen de la disposición inicial'
}
