import type { ReactNode } from 'react'
import './placeholders.css'
import { Icon, type IconKey } from '../pictures/icons.tsx'

/** Stands where a list has nothing yet, and says how to begin. */
export function EmptyBox({ k, children }: { k: IconKey; children: ReactNode }) {
  return (
    <div className="empty-placeholder">
      <Icon k={k} z={30} />
      <p>{children}</p>
    </div>
  )
}

/** Rows in the shape of what is being loaded. */
export function LoadingRows({ count = 3 }: { count?: number }) {
  return (
    <div className="loading-placeholder" role="status" aria-label="Cargando">
      {Array.from({ length: count }, (_, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the rows are all the same
        <div key={row}>
          <i />
          <span>
            <i />
            <i />
          </span>
          <i />
        </div>
      ))}
    </div>
  )
}
