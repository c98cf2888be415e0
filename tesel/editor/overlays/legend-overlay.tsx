import { writeSwitch } from '../../../common/local-storage.ts'
import { svg } from '../../../common/markup.ts'
import { THEMES } from '../../model/catalog.ts'
import { buildLegendEntries } from '../../model/legend.ts'
import { session } from '../../model/session.ts'
import { shapesToSvg } from '../../model/shapes.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { UI_ICONS } from '../controls/icons.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { atRest, useSession } from '../controls/use-session.ts'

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
      onClick={event => fold(event.currentTarget)}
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

/** Slides the legend out to the left, folds or unfolds it, and slides it in again, to show where it went. */
async function fold(panel: HTMLElement): Promise<void> {
  const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches
  if (!isStill)
    await panel.animate({ opacity: 0, translate: '-40px' }, { duration: 160, easing: 'ease-in' }).finished
  session.legMini = !session.legMini
  writeSwitch('velmar-tesel-legmini', session.legMini)
  bumpRev()
  if (!isStill)
    panel.animate({ opacity: [0, 1], translate: ['-30px', '0px'] }, { duration: 200, easing: 'ease-out' })
}

const legendRows = atRest(() =>
  String(
    svg`${buildLegendEntries().map(
      ({ n, parts }) =>
        svg`<span><svg aria-hidden="true" width="46" height="17" viewBox="-3 -1.1 6 2.2">${shapesToSvg(parts(THEMES.dark))}</svg>${n}</span>`,
    )}`,
  ),
)
