import './pin-pad.css'
import { Delete, Fingerprint } from 'lucide'
import { type ComponentProps, type ReactNode, useEffect, useRef } from 'react'
import { isShortcut } from '../../shell/base/arrow-keys.ts'
import { classes } from '../../shell/base/classes.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { Button } from '../../shell/controls/button.tsx'
import { SvgIcon } from '../../shell/pictures/icons.tsx'

const LENGTH = 4

interface PinPadProps {
  digits: string
  onDigits: (digits: string) => void
  /** Called with the whole PIN as its last digit is typed. */
  onFull: (pin: string) => void
  /** How many wrong PINs there were: each new one shakes the dots. */
  wrong: number
  right: boolean
  message: ReactNode
  onCancel?: () => void
}

/** Keys for a PIN, on the screen and on a keyboard. */
export function PinPad({ digits, onDigits, onFull, wrong, right, message, onCancel }: PinPadProps) {
  const pad = useRef<HTMLDivElement>(null)

  function press(key: string) {
    if (key === 'Backspace') return onDigits(digits.slice(0, -1))
    if (digits.length === LENGTH) return
    onDigits(digits + key)
    if (digits.length === LENGTH - 1) onFull(digits + key)
  }

  const latest = useLatest(press)
  useEffect(() => {
    function onKeyDown(event: KeyboardEvent) {
      const { key } = event
      const isMine = /^[0-9]$|^Backspace$/.test(key) && !isShortcut(event)
      // The lock screen may lie over another pad, which must not react.
      if (!isMine || pad.current!.closest('[inert]')) return
      event.preventDefault()
      latest.current(key)
    }
    document.addEventListener('keydown', onKeyDown)
    return () => document.removeEventListener('keydown', onKeyDown)
  }, [latest])

  return (
    <div className="pin" ref={pad}>
      <div
        key={wrong}
        className={classes('pin-dots', wrong > 0 && !right && 'wrong', right && 'right')}
        role="img"
        aria-label={`${digits.length} de ${LENGTH} dígitos`}
      >
        {Array.from({ length: LENGTH }, (_, i) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the dots never change places
          <span key={i} className={right || i < digits.length ? 'on' : undefined} />
        ))}
      </div>
      <p className="pin-said" role="status">
        {message || '\u00a0'}
      </p>
      <div className="pin-keys">
        {['1', '2', '3', '4', '5', '6', '7', '8', '9'].map(key => (
          <Key key={key} onPress={() => press(key)}>
            {key}
          </Key>
        ))}
        {onCancel ? (
          <button type="button" className="pin-quiet" onClick={onCancel}>
            Cancelar
          </button>
        ) : (
          <span />
        )}
        <Key onPress={() => press('0')}>0</Key>
        <Key className="pin-quiet" aria-label="Borrar" onPress={() => press('Backspace')}>
          <SvgIcon d={Delete} />
        </Key>
      </div>
    </div>
  )
}

/** Reacts as soon as a finger comes down: if two thumbs tap so fast that they overlap, browsers send no click for either. */
function Key({ onPress, ...button }: ComponentProps<'button'> & { onPress: () => void }) {
  const isHandled = useRef(false)
  return (
    <button
      type="button"
      {...button}
      onPointerDown={({ pointerType }) => {
        isHandled.current = pointerType === 'touch'
        if (isHandled.current) onPress()
      }}
      onClick={() => {
        if (!isHandled.current) onPress()
        isHandled.current = false
      }}
    />
  )
}

export function FingerprintButton({ onClick }: { onClick: () => void }) {
  return (
    <Button type="button" tipo="contorno" onClick={onClick}>
      <SvgIcon d={Fingerprint} size={22} />
      Desbloquear con huella
    </Button>
  )
}
