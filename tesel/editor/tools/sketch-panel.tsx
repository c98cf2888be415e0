import { Palette, Pencil } from 'lucide'
import { type Markup, svg } from '../../../common/markup.ts'
import { iconDrawing, outlineIcon } from '../../../common/outline-icon.ts'
import { SKETCH_PALETTE } from '../../model/catalog.ts'
import { boardContext } from '../../model/context.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { Swatch } from '../controls/swatch.tsx'
import { useSession } from '../controls/use-session.ts'
import { leaveSketchMode } from '../sketch/sketch-mode.ts'
import {
  SKETCH_TOOLS,
  type SketchToolKey,
  setSketchColor,
  setSketchPaper,
  setSketchThickness,
  setSketchTool,
} from '../sketch/sketch-settings.ts'
import '../controls/controls.css'
import './tool-panel.css'
import './sketch-panel.css'

/** Takes the place of the tool panel while the coach sketches. */
export function SketchSidePanel() {
  return (
    <aside className="side sketching">
      <SketchPanel />
    </aside>
  )
}

export function SketchPanel() {
  const tool = useSession(({ lapiz }) => lapiz.herr)
  const colour = useSession(({ lapiz }) => lapiz.color)
  const thickness = useSession(({ lapiz }) => lapiz.grosor)
  const onPaper = useSession(() => boardContext.board?.sk?.bg === 'blanco')
  return (
    <div className="sketch-panel">
      <header>
        <b>Dibujo</b>
        <button type="button" className="btn" onClick={leaveSketchMode}>
          Salir
        </button>
      </header>

      <section>
        <h3>Herramientas</h3>
        <div className="tools">
          {SKETCH_TOOLS.map(({ id, n, short }) => (
            <button
              key={id}
              type="button"
              className="tool"
              data-sktool={id}
              title={n}
              aria-label={n}
              aria-pressed={id === tool}
              onClick={() => setSketchTool(id)}
            >
              <InlineSvg html={SKETCH_TOOL_ICONS[id]} />
              <span>{short}</span>
            </button>
          ))}
        </div>
      </section>

      <section>
        <h3>Color</h3>
        <div className="sketch-colours">
          {SKETCH_PALETTE.map(option => {
            const turnsDark = onPaper && option === 'auto'
            return (
              <Swatch
                key={option}
                color={option}
                on={option === colour}
                title={turnsDark ? 'Blanco (sobre la hoja se ve oscuro)' : undefined}
                className={turnsDark ? 'auto-b' : ''}
                onPick={() => setSketchColor(option)}
              />
            )
          })}
        </div>
      </section>

      <section>
        <h3>Grosor</h3>
        <div className="choice">
          {THICKNESSES.map(({ value, name, bar }) => (
            <button
              key={value}
              type="button"
              title={name}
              aria-pressed={value === thickness}
              onClick={() => setSketchThickness(value)}
            >
              <i style={{ height: bar }} />
            </button>
          ))}
        </div>
      </section>

      <section>
        <h3>Fondo</h3>
        <div className="choice">
          <button type="button" aria-pressed={!onPaper} onClick={() => setSketchPaper('campo')}>
            Campo
          </button>
          <button type="button" aria-pressed={onPaper} onClick={() => setSketchPaper('blanco')}>
            En blanco
          </button>
        </div>
      </section>
    </div>
  )
}

/** `bar` is the height of the line that shows the thickness on its button. */
const THICKNESSES = [
  { value: 1, name: 'Fino', bar: 3 },
  { value: 2, name: 'Medio', bar: 5 },
  { value: 3, name: 'Grueso', bar: 8 },
] as const

const WAVE = 'M3 13c4.5-9 8-9 11.5-3.5S22 17 31 6'

const SKETCH_TOOL_ICONS: Readonly<Record<SketchToolKey, Markup>> = {
  pen: picture(svg`<path d="${WAVE}"/>`),
  mk: picture(svg`<path d="${WAVE}" stroke="#FFD21F" stroke-opacity=".6" stroke-width="6.5"/>`),
  goma: picture(
    svg`<path d="m9 11.5 8-8a1.8 1.8 0 0 1 2.6 0l5 5a1.8 1.8 0 0 1 0 2.6L18.5 17H13l-4-3.4a1.6 1.6 0 0 1 0-2.1zM13.6 7l7.2 7.2" /><path d="M18 17h9"/>`,
  ),
  ln: picture(svg`<path d="M5 16 29 4"/>`),
  ar: picture(svg`<path d="M4 10h25M23.5 4.5 29 10l-5.5 5.5"/>`),
  ci: picture(svg`<circle cx="17" cy="10" r="7.5"/>`),
  re: picture(svg`<rect x="6" y="3.5" width="22" height="13" rx="2.5"/>`),
  tx: picture(
    svg`<text x="17" y="15.5" text-anchor="middle" font-size="16" font-weight="700" fill="currentColor" stroke="none">Aa</text>`,
  ),
  fl: picture(
    svg`<path d="M7 10.5C5.5 5 11 2.5 15 4s6-1.5 10 .5 4 8 0 10.5-6-.5-10 1.5-7-1.5-8-6z" fill="#3DDC84" stroke="none"/>`,
  ),
}

function picture(drawing: Markup): Markup {
  return svg`<svg viewBox="0 0 34 20" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round">${drawing}</svg>`
}

/** Icons of the buttons that open the sketch tools. */
export const pencilIcon = outlineIcon(iconDrawing(Pencil), 1.9)
export const paletteIcon = outlineIcon(iconDrawing(Palette), 1.9)
