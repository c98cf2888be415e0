import { writeSwitch } from '../../../common/local-storage.ts'
import { svg } from '../../../common/markup.ts'
import { THEMES } from '../../model/catalog.ts'
import { buildLegendEntries } from '../../model/legend.ts'
import { session } from '../../model/session.ts'
import { shapesToSvg } from '../../model/shapes.ts'
import { UI_ICONS } from '../icons.ts'
import { InlineSvg } from '../inline-svg.tsx'
import { atRest, useSession } from '../use-session.ts'
import { slideAndFold } from './folding.ts'

/** What the signs on the board mean. */
export function LegendOverlay() {
  const rows = useSession(legendRows)
  const mini = useSession(({ legMini }) => legMini)
  if (!rows) return null
  return (
    <button
      type="button"
      id="legend"
      className={mini ? 'panel mini' : 'panel'}
      title={mini ? 'Mostrar leyenda' : 'Minimizar leyenda'}
      aria-expanded={!mini}
      onClick={event => slideAndFold(event.currentTarget, flip)}
    >
      <span className="panel-head legend-head icons">
        <InlineSvg html={UI_ICONS.legend} />
        <b>Leyenda</b>
        <InlineSvg html={UI_ICONS.chevL} />
      </span>
      {/* biome-ignore lint/security/noDangerouslySetInnerHtml: the template escapes whatever is not markup */}
      <span className="legend-rows" dangerouslySetInnerHTML={{ __html: rows }} />
    </button>
  )
}

function flip(): void {
  session.legMini = !session.legMini
  writeSwitch('velmar-tesel-legmini', session.legMini)
}

const legendRows = atRest(() =>
  String(
    svg`${buildLegendEntries().map(
      ({ n, parts }) =>
        svg`<span><svg width="46" height="17" viewBox="-3 -1.1 6 2.2">${shapesToSvg(parts(THEMES.dark))}</svg>${n}</span>`,
    )}`,
  ),
)
