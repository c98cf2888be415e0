import { type Block, shownBlock } from '../../core/blocks/block.ts'
import { topCategories } from '../../core/blocks/catalogues.ts'
import { complexPhaseLabel } from '../../editing/widgets/phases.ts'
import { type Description, hasWords, stepOffset, textLines } from '../../editing/widgets/steps.ts'
import { partBarClass } from '../../shell/display/part-bar.ts'

/** An exercise in a preview, where it can only be read. */
export function BlockSection({ title, block: stored }: { title: string; block: Block }) {
  const block = shownBlock(stored)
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
        <Descriptions block={block} />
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

/** If a complex exercise has descriptions of its phases, only these are shown: its own may be long out of date. */
function Descriptions({ block }: { block: Block }) {
  const phases = (block.cx && block.ph) || []
  if (!phases.some(hasWords)) return <DescriptionSection title="Descripción del ejercicio" {...block} />
  return phases.map((phase, position) => (
    <DescriptionSection
      key={phase.id}
      {...phase}
      title={`${complexPhaseLabel(position)} · Explicación`}
      from={stepOffset(block, position)}
    />
  ))
}

interface DescriptionSectionProps extends Description {
  title: string
  /** How many steps come before the first one here. */
  from?: number
}

function DescriptionSection({ title, from = 0, ...description }: DescriptionSectionProps) {
  const lines = textLines(description)
    .map(line => line.trim())
    .filter(Boolean)
  const inSteps = description.dmode === 'steps'
  const paragraph = inSteps ? description.note?.trim() : lines.join(' ')
  if (!lines.length && !paragraph) return null
  return (
    <section>
      <h5>{title}</h5>
      {inSteps && (
        <ol start={from + 1}>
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
