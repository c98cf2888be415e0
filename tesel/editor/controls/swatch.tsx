/** A colour to choose; "auto" is white on the dark field. */
export function Swatch({
  color,
  on,
  title = color === 'auto' ? 'Blanco' : color,
  className = '',
  onPick,
}: {
  color: string
  on: boolean
  title?: string
  className?: string
  onPick: () => void
}) {
  const white = color === 'auto'
  return (
    <button
      type="button"
      className={`sw ${on ? 'on' : ''} ${className}`}
      style={{ background: white ? '#fff' : color }}
      title={title}
      aria-label={white ? 'Color blanco' : `Color ${color}`}
      aria-pressed={on}
      onClick={onPick}
    />
  )
}
