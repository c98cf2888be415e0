import { Clock } from 'lucide'
import { useEffect, useRef } from 'react'
import { clamp } from '../../../common/clamp.ts'
import { digitsOnly } from '../../../common/digits-only.ts'
import { endWasLost } from '../../../common/lost-touch.ts'
import './minutes-field.css'
import { selectText } from '../../../common/select-text.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { SvgIcon } from '../../shell/pictures/icons.tsx'

const MAX_MINUTES = 180
const PIXELS_A_MINUTE = 6

interface MinutesFieldProps {
  value: number
  onChange: (minutes: number) => void
  draggable: boolean
}

export function MinutesField({ value, onChange, draggable }: MinutesFieldProps) {
  const change = useLatest((minutes: number) => {
    const limited = clamp(minutes, 0, MAX_MINUTES)
    if (limited !== value) onChange(limited)
  })
  const endDrag = useRef<() => void>(undefined)
  useEffect(() => () => endDrag.current?.(), [])

  return (
    <label
      className="minutes-field"
      data-draggable={draggable || undefined}
      title={
        draggable
          ? 'Arrastra para cambiar los minutos (arriba o abajo con el ratón; a los lados con el dedo)'
          : undefined
      }
      onPointerDown={event => {
        if (!draggable || event.button !== 0) return
        endDrag.current?.()
        endDrag.current = dragMinutes(event.nativeEvent, event.currentTarget, added =>
          change.current(value + added),
        )
      }}
    >
      <SvgIcon d={Clock} size={20} />
      <input
        type="number"
        inputMode="numeric"
        min={0}
        max={MAX_MINUTES}
        placeholder="0"
        aria-label="Duración en minutos"
        value={value ? String(value) : ''}
        onFocus={selectText}
        onBeforeInput={digitsOnly}
        onChange={event => change.current(Number.parseInt(event.target.value, 10) || 0)}
      />
      min
    </label>
  )
}

/** A mouse is dragged upwards, but a finger sideways: upwards, it would scroll the page. Returns how to end the drag. */
function dragMinutes(press: PointerEvent, field: HTMLElement, onDrag: (added: number) => void): () => void {
  const isFinger = press.pointerType !== 'mouse'
  const listening = new AbortController()
  const { signal } = listening
  let hasBegun = false

  function move(event: PointerEvent) {
    if (event.pointerId !== press.pointerId) return
    const right = event.clientX - press.clientX
    const up = press.clientY - event.clientY
    if (!hasBegun) {
      if (isFinger && Math.abs(up) > Math.abs(right)) return end()
      if (isFinger ? Math.abs(right) < 12 : Math.abs(up) < 6) return
      hasBegun = true
      ;(document.activeElement as HTMLElement | null)?.blur()
      field.classList.add('drag')
    }
    event.preventDefault()
    onDrag(Math.round((isFinger ? right : up) / PIXELS_A_MINUTE))
  }

  function end() {
    listening.abort()
    field.classList.remove('drag')
  }

  window.addEventListener('pointermove', move, { signal })
  for (const type of ['pointerup', 'pointercancel'] as const)
    window.addEventListener(type, ({ pointerId }) => pointerId === press.pointerId && end(), { signal })
  // The browser may never report the end of a touch. Without this, the exercise could then no longer be lifted.
  window.addEventListener('pointerdown', next => endWasLost(press, next) && end(), { signal, capture: true })
  return end
}
