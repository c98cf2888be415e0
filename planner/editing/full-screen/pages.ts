import type { Block } from '../../core/blocks/block.ts'
import { complexPhaseLabel } from '../widgets/phases.ts'

/** A page of the full-screen view. It shows the picture of the Block's slot (see `slotsOf`) with the same index. */
export interface Page {
  /** The phase's id; empty for the Block's own picture. */
  readonly id: string
  readonly name: string
  readonly img: string
}

export function fullScreenImages({ cx, img, ph = [] }: Block): Page[] {
  if (cx)
    return [{ id: '', img }, ...ph].map(({ id, img }, n) => ({ id, img, name: complexPhaseLabel(n - 1) }))
  const second = ph[0]
  if (!second?.img) return [{ id: '', name: '', img }]
  return [
    { id: '', name: 'Pizarra 1', img },
    { id: second.id, name: 'Pizarra 2', img: second.img },
  ]
}

/** A section of the bottom sheet. */
export interface Section {
  readonly kind: 'setup' | 'text' | 'vars' | 'part' | 'mats'
  readonly title: string
  /** The position of the phase that a text explains. */
  readonly phase?: number
}

const SETUP: Section = { kind: 'setup', title: 'Disposición inicial' }
const SHARED: readonly Section[] = [
  { kind: 'vars', title: 'Repeticiones/Variantes' },
  { kind: 'part', title: 'Participantes' },
  { kind: 'mats', title: 'Materiales' },
]

export function sheetSections({ cx, ph }: Block, page: number): Section[] {
  if (!cx) return [SETUP, { kind: 'text', title: 'Descripción del ejercicio' }, ...SHARED]
  const phase = page - 1
  if (!ph?.[phase]) return [SETUP, ...SHARED]
  return [{ kind: 'text', title: `${complexPhaseLabel(phase)} · Explicación`, phase }, ...SHARED]
}
