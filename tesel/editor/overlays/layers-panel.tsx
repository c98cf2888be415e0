import { boardContext } from '../../model/context.ts'
import { countByLayer, LAYERS } from '../../model/layers.ts'
import { UI_ICONS } from '../controls/icons.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { useSession } from '../controls/use-session.ts'
import { showAllLayers, toggleLayer } from '../items/layers.ts'
import { togglePanel } from './folding.ts'

/** Hides and shows what is on the board, by kind. */
export function LayersPanel() {
  useSession(layerState)
  const mini = useSession(({ layMini }) => layMini)
  const counts = countByLayer()
  const layers = LAYERS.filter(([key]) => counts[key])
  if (!layers.length) return null
  const hidden = layers.filter(([key]) => isHidden(key)).length

  if (mini)
    return (
      <button
        type="button"
        id="layers"
        className="panel mini icons"
        title="Capas: mostrar u ocultar grupos"
        aria-expanded="false"
        onClick={() => togglePanel('layers')}
      >
        <InlineSvg html={UI_ICONS.layers} />
        {hidden > 0 && <i className="badge">{hidden}</i>}
      </button>
    )

  return (
    <div id="layers" className="panel">
      <div className="panel-head">
        <button type="button" data-lt="" aria-expanded="true" onClick={() => togglePanel('layers')}>
          <InlineSvg html={UI_ICONS.layers} />
          <b>Capas</b>
          {hidden > 0 && <i className="badge">{hidden}</i>}
          {!hidden && <InlineSvg html={UI_ICONS.chevL} />}
        </button>
        {hidden > 0 && (
          <button type="button" className="show-all" data-lall="" onClick={showAllLayers}>
            Mostrar todo
          </button>
        )}
      </div>
      {layers.map(([key, name, colour]) => {
        const off = isHidden(key)
        return (
          <button
            key={key}
            type="button"
            className={off ? 'lr off' : 'lr'}
            data-ly={key}
            aria-pressed={!off}
            aria-label={`${off ? 'Mostrar' : 'Ocultar'} ${name}`}
            onClick={() => toggleLayer(key)}
          >
            <i className="colour-dot" style={{ color: colour }} />
            {name}
            <small>{counts[key]}</small>
            <InlineSvg html={off ? UI_ICONS.eyeoff : UI_ICONS.eye} />
          </button>
        )
      })}
    </div>
  )
}

function isHidden(key: (typeof LAYERS)[number][0]): boolean {
  return boardContext.board?.hidden?.includes(key) ?? false
}

/** All that the panel shows, as one text: when it changes, the panel is rendered again. */
function layerState(): string {
  return JSON.stringify([countByLayer(), boardContext.board?.hidden])
}
