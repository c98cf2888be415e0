import { type PointerEvent, type ReactNode, useRef } from 'react'

/**
 * The room around a sheet's panel: a press there closes the sheet, but not one that only ends there, as when text is
 * selected.
 */
export function Backdrop({
  className,
  close,
  children,
}: {
  className: string
  close: () => void
  children: ReactNode
}) {
  const isPressed = useRef(false)
  const press = ({ target, currentTarget }: PointerEvent) => {
    isPressed.current = target === currentTarget
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it is only another way to close the sheet
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape closes it too
    <div
      className={className}
      onPointerDown={press}
      onClick={({ target, currentTarget }) => isPressed.current && target === currentTarget && close()}
    >
      {children}
    </div>
  )
}
