import './dialog-end.css'
import type { ReactNode } from 'react'
import { ErrorLine } from '../shell/field.tsx'

/** A dialog's last row. It stays in view, and so does what its buttons could not do. */
export function DialogEnd({ error, children }: { error?: string; children: ReactNode }) {
  return (
    <div className="nmbtns">
      <ErrorLine>{error}</ErrorLine>
      {children}
    </div>
  )
}
