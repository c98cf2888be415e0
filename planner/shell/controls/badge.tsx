import type { ReactNode } from 'react'
import './badge.css'

/** A short word beside something: "Preparada", "+2". */
export function Badge({
  tono,
  children,
}: {
  tono?: 'ok' | 'warn' | 'danger' | 'accent'
  children: ReactNode
}) {
  return <span className={tono ? `badge badge-${tono}` : 'badge'}>{children}</span>
}
