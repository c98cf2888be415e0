import type { Block } from '../../core/blocks/block.ts'
import { topCategories } from '../../core/blocks/catalogues.ts'
import { textLines } from '../../editing/widgets/steps.ts'
import { partBarClass } from '../../shell/display/part-bar.ts'

/** One exercise, to be read. */
export function BlockSection({ title, block }: { title: string; block: Block }) {
  const { type, dur, cats, img, vars, gk, aux, mats } = block
  return (
    <article className={`preview-block ${partBarClass[type]}`}>
      <header>
        <h4>{title}</h4>
        <b>{dur} min</b>
        {cats.length > 0 && <p>{topCategories(cats).join(', ')}</p>}
      </header>
      {img && <img src={img} alt="Pizarra del ejercicio" />}
      <div className="preview-texts">
        <Description block={block} />
        {vars.trim() && (
          <section>
            <h5>Repeticiones/Variantes</h5>
            <p>{vars}</p>
          </section>
        )}
        {!!(gk || aux) && (
          <p>
            Porteros: <b>{gk}</b> · Auxiliares: <b>{aux}</b>
          </p>
        )}
        {mats.length > 0 && (
          <section>
            <h5>Materiales</h5>
            <p>{mats.map(({ name, n = 1 }) => (n > 1 ? `${n} ${name}` : name)).join(', ')}</p>
          </section>
        )}
      </div>
    </article>
  )
}

function Description({ block }: { block: Block }) {
  const lines = textLines(block)
    .map(line => line.trim())
    .filter(Boolean)
  const inSteps = block.dmode === 'steps'
  const paragraph = inSteps ? block.note?.trim() : lines.join(' ')
  if (!lines.length && !paragraph) return null
  return (
    <section>
      <h5>Descripción del ejercicio</h5>
      {inSteps && (
        <ol>
          {lines.map((line, step) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a step is known by its number
            <li key={step}>{line}</li>
          ))}
        </ol>
      )}
      {paragraph && <p>{paragraph}</p>}
    </section>
  )
}
