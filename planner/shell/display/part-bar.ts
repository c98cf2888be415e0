import './part-bar.css'
import type { BlockType } from '../../core/blocks/catalogues.ts'

/** Gives an element, as `--part`, the colour of its part of the session. */
export const partBarClass: Readonly<Record<BlockType, string>> = {
  calentamiento: 'bw',
  fisico: 'bf',
  principal: 'bt',
  calma: 'bc',
}
