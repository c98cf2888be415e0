import { sameJson } from '../../core/base/same-json.ts'
import type { Block } from '../../core/blocks/block.ts'

const LONGEST_NAME = 24

/** The exercise's name in quotation marks, shortened if it is long: «Rondo» */
export function exerciseLabel(block: Block): string {
  const letters = [...block.name.trim()]
  const shown = letters.length > LONGEST_NAME ? [...letters.slice(0, LONGEST_NAME - 1), '…'] : letters
  return `«${shown.join('') || 'Ejercicio'}»`
}

/** Names a step of the undo history after the most telling thing that changed. */
export function exerciseChangeLabel(before: Block, after: Block): string {
  const name = exerciseLabel(after)
  const differs = (...fields: (keyof Block)[]) => fields.some(field => !sameJson(before[field], after[field]))
  const addedMaterials = after.mats.length - before.mats.length
  const addedPhases = (after.ph?.length ?? 0) - (before.ph?.length ?? 0)

  if (differs('type')) return `${name}: cambio de tipo`
  if (differs('name')) return 'Nombre del ejercicio'
  if (differs('dur')) return `Minutos de ${name}: ${before.dur} → ${after.dur}`
  if (differs('cats')) return `Categorías de ${name}`
  if (addedMaterials > 0) return `Añadido material en ${name}`
  if (addedMaterials < 0) return `Quitado material de ${name}`
  if (differs('mats')) return `Materiales de ${name}`
  if (differs('cx')) return `${name}: ${after.cx ? 'complejo' : 'normal'}`
  if (differs('cor')) return `Numeración de ${name}`
  if (addedPhases > 0) return `Añadida una fase en ${name}`
  if (addedPhases < 0) return `Quitada una fase de ${name}`
  if (differs('ph')) return `Fases de ${name}`
  if (differs('img')) return after.img ? `Imagen de ${name}` : `Quitada la imagen de ${name}`
  if (differs('setup')) return `Disposición inicial de ${name}`
  if (differs('text', 'dmode', 'note')) return `Descripción de ${name}`
  if (differs('vars')) return `Repeticiones de ${name}`
  if (differs('gk', 'aux')) return `Participantes de ${name}`
  return `Cambio en ${name}`
}
