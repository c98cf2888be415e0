import { useState } from 'react'
import { svg } from '../../common/markup.ts'
import { UI_ICONS } from '../editor/controls/icons.ts'
import { InlineSvg } from '../editor/controls/inline-svg.tsx'
import { canRotateScreen, expandAndRotate } from '../editor/dialogs/fullscreen.ts'
import { renderFieldSvg } from '../model/field.ts'
import { renderBoard } from '../model/render-board.ts'
import { session } from '../model/session.ts'
import type { Theme } from '../model/types.ts'
import { bumpRev } from '../model/ui-store.ts'
import { IconButton } from './controls/icon-button.tsx'
import { OTHER_BOARDS } from './planner-or-library.ts'
import { openSettings } from './settings/open-settings.tsx'
import './orientation-gate.css'

const canRotate = canRotateScreen()

/** Covers the board while a phone is held upright: the style sheet shows and hides it. */
export function OrientationGate() {
  const [refusal, setRefusal] = useState<string | null>(null)
  return (
    <div id="gate" role="dialog" aria-modal="true" aria-label="Gira el móvil">
      <InlineSvg html={NIGHT_FIELD} className="night" />
      <InlineSvg html={TURNING_PHONE} className="phone" />
      <h2>Gira el móvil para dibujar</h2>
      <p id="gateTxt">
        {refusal ?? `La pizarra está pensada en horizontal. ${canRotate ? ONE_TAP : BY_HAND}`}
      </p>
      {canRotate && !refusal && (
        <button
          type="button"
          id="gateGo"
          className="btn primary"
          onClick={async () => setRefusal(await expandAndRotate())}
        >
          <InlineSvg html={UI_ICONS.fs} />
          Expandir y girar
        </button>
      )}
      <div className="quiet">
        <IconButton id="gateBoards" {...OTHER_BOARDS} />
        <IconButton id="gateSet" title="Ajustes" icon={UI_ICONS.gear} onClick={openSettings} />
      </div>
      <button type="button" id="gateOff" onClick={stayUpright}>
        Seguir en vertical igualmente
      </button>
    </div>
  )
}

const ONE_TAP = 'Con un toque la ponemos a pantalla completa y apaisada.'
const BY_HAND = 'Gira el móvil para empezar a dibujar.'

function stayUpright(): void {
  session.gateOff = true
  bumpRev()
  requestAnimationFrame(renderBoard)
}

/** The pitch as it is seen with the floodlights off. */
const NIGHT: Theme = {
  grassA: 'none',
  grassB: 'none',
  line: '#25382C',
  net: '#1B2C21',
  ink: '#25382C',
  bg: 'none',
  light: false,
}
const NIGHT_FIELD = svg`<svg viewBox="-16.25 -5.5 32.5 70" preserveAspectRatio="xMidYMin slice">${renderFieldSvg('area', NIGHT)}</svg>`

const TURNING_PHONE = svg`<svg viewBox="0 0 160 134"><rect x="2.5" y="2.5" width="69" height="128" rx="13" fill="none" stroke="#4E7A5E" stroke-width="4" stroke-dasharray="8 7"/><g class="turning"><rect x="30.5" y="50.5" width="127" height="69" rx="13" fill="#2A5439" stroke="#F1F5F1" stroke-width="5"/><path d="M53 53V77H133V53M70 53V61H116V53" fill="none" stroke="#F1F5F1" stroke-opacity=".75" stroke-width="2.6"/><circle cx="93" cy="70" r="6" fill="#F2C230"/></g><path d="M84 16C108 11 126 18 136 35M120 32 136 35.5 138.500 20" fill="none" stroke="#9BF0A8" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/></svg>`
