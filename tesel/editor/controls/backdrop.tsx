import { type ComponentProps, type PointerEvent, useRef } from 'react'

/**
 * The area around a dialog or a sheet's panel. A click there closes the dialog or sheet, unless the press began inside, as
 * when the coach selects text and lets go outside.
 */
export function Backdrop({ close, ...rest }: ComponentProps<'div'> & { close: () => void }) {
  const isPressed = useRef(false)
  const press = ({ target, currentTarget }: PointerEvent) => {
    isPressed.current = target === currentTarget
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it is only another way to close it
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape closes it too
    <div
      {...rest}
      onPointerDown={press}
      onClick={({ target, currentTarget }) => isPressed.current && target === currentTarget && close()}
    />
  )
}
