import type { ReactNode } from 'react'
import './page-header.css'

interface PageHeaderProps {
  /** The back button's text: the name of the page to which it leads. */
  volver: string
  onVolver: () => void
  titulo: ReactNode
  /** A short status at the right. */
  derecha?: ReactNode
  claseTitulo?: string
}

export function PageHeader({ volver, onVolver, titulo, derecha, claseTitulo = 'kh' }: PageHeaderProps) {
  return (
    <>
      <div className="kcab">
        <div>
          <button type="button" className="kback" onClick={onVolver}>
            <i>‹</i> {volver}
          </button>
          {derecha}
        </div>
        <h2 className={claseTitulo}>{titulo}</h2>
      </div>
      <div className="kceja" aria-hidden="true" />
    </>
  )
}
