import './part-bar.css'
import type { BlockType } from '../../core/blocks/catalogues.ts'

/** The class that sets `--part` to the colour of a part of the session. */
export const partBarClass: Readonly<Record<BlockType, string>> = {
  calentamiento: 'bw',
  fisico: 'bf',
  principal: 'bt',
  calma: 'bc',
}
