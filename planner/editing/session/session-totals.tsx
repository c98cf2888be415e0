import { useStore } from 'zustand'
import './session-totals.css'
import { blockTypeLabels, blockTypes } from '../../core/blocks/catalogues.ts'
import { largestCounts, minutesByPart } from '../../core/sessions/session-summary.ts'
import { partBarClass } from '../../shell/display/part-bar.ts'
import { minutesText } from '../../shell/display/session-texts.ts'
import { MaterialIcon } from '../../shell/pictures/material-icon.tsx'
import type { SessionController } from './model/session-controller.ts'

const spanishOrder = new Intl.Collator('es').compare

/** How long the session takes, and what has to be carried to the pitch. */
export function SessionTotals({ editor }: { editor: SessionController }) {
  const blocks = useStore(editor.copy.versions, ({ state }) => state.blocks)
  const byPart = minutesByPart(blocks)
  const parts = blockTypes
    .map(part => ({ part, minutes: byPart[part] ?? 0 }))
    .filter(({ minutes }) => minutes)
  const total = parts.reduce((sum, { minutes }) => sum + minutes, 0)
  const materials = [...largestCounts(blocks)].sort(([one], [other]) => spanishOrder(one, other))

  return (
    <section className="session-totals">
      <h2>Resumen del entrenamiento</h2>
      <div>
        <p className="session-totals-time">
          Duración total <b>{minutesText(total)}</b>
        </p>
        {parts.length > 0 && (
          <>
            <div className="session-totals-line" aria-hidden="true">
              {parts.map(({ part, minutes }) => (
                <i key={part} className={partBarClass[part]} style={{ flexGrow: minutes }} />
              ))}
            </div>
            <ul className="session-totals-parts">
              {parts.map(({ part, minutes }) => (
                <li key={part} className={partBarClass[part]}>
                  {blockTypeLabels[part]}: {minutes} min
                </li>
              ))}
            </ul>
          </>
        )}
      </div>
      <div>
        <h3>Materiales utilizados</h3>
        <ul className="session-totals-materials">
          {materials.map(([name, count]) => (
            <li key={name}>
              <MaterialIcon n={name} z={20} />
              {name} <b>{count}</b>
            </li>
          ))}
        </ul>
        <p className="session-totals-note">
          {materials.length
            ? 'Cantidad máxima necesaria en un mismo ejercicio.'
            : 'Todavía no has añadido materiales.'}
        </p>
      </div>
    </section>
  )
}
