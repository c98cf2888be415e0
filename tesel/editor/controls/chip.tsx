import type { ButtonHTMLAttributes } from 'react'

/** A small button of a panel; its title also tells those who cannot see its picture. */
export function Chip({
  className = '',
  title,
  ...button
}: { title: string } & ButtonHTMLAttributes<HTMLButtonElement>) {
  return <button type="button" className={`chip ${className}`} title={title} aria-label={title} {...button} />
}
