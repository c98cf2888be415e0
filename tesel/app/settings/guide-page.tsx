import { iconSvg } from '../../editor/controls/icons.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import { guideSections } from '../help/guide.tsx'

export function GuidePage() {
  return (
    <>
      <p className="hint">Toca un apartado para abrirlo.</p>
      {guideSections().map(({ title, icon, points }, i) => (
        <details key={title} open={i === 0}>
          <summary>
            <InlineSvg html={icon} />
            {title}
            <InlineSvg html={iconSvg('chevron_abajo')} />
          </summary>
          <ul>
            {points.map((point, i) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
              <li key={i}>{point}</li>
            ))}
          </ul>
        </details>
      ))}
    </>
  )
}
