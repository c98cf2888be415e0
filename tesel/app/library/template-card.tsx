import type { ReactNode } from 'react'
import { UI_ICONS } from '../../editor/controls/icons.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import type { Board } from '../../model/types.ts'
import './cards.css'

/** A template to begin a board from, with room for more buttons. */
export function TemplateCard({
  template: { title, thumb },
  label,
  current,
  onUse,
  children,
}: {
  template: Board
  /** What a screen reader says for its picture. */
  label: string
  current?: boolean
  onUse: () => void
  children?: ReactNode
}) {
  return (
    <article className="board-card template" aria-current={current}>
      <button type="button" className="thumb" aria-label={label} onClick={onUse}>
        <Picture thumb={thumb} />
        <i className="tag">
          <InlineSvg html={UI_ICONS.tpl} />
          Plantilla
        </i>
      </button>
      <b title={title}>{title}</b>
      <div className="card-actions">
        <button type="button" className="btn primary" onClick={onUse}>
          <InlineSvg html={UI_ICONS.plus} />
          Usar
        </button>
        {children}
      </div>
    </article>
  )
}

/** A board's picture; empty until one is painted. */
export function Picture({ thumb }: { thumb: string | undefined }) {
  return thumb ? <img src={thumb} alt="" decoding="async" draggable={false} /> : null
}
