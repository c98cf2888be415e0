import type { ButtonHTMLAttributes } from 'react'

/** A small button of a panel; its title is also what screen readers say. */
export function Chip({
  className = '',
  title,
  ...button
}: { title: string } & ButtonHTMLAttributes<HTMLButtonElement>) {
  return <button type="button" className={`chip ${className}`} title={title} aria-label={title} {...button} />
}
