import { isRecord, jsonOf, type StoredRecord, shortTextOf, withoutEmpty } from '../../core/base/stored.ts'
import type { Block } from '../../core/blocks/block.ts'
import { isSameDrawing } from '../../core/blocks/seen-block.ts'
import { compressImage } from '../../core/exercises/compress-image.ts'
import type { SetBlock } from '../widgets/block-props.ts'
import { withPicture } from '../widgets/phases.ts'
import type { SaveOutcome } from './board-messages.ts'
import type { SavedSheet } from './figure-frame.tsx'

/**
 * Puts a sheet into the physical Block from which it was opened; `exercise` is that Block's `keptAs`. A Block without a name
 * takes the sheet's title.
 */
export async function saveSheet(
  { sheet, image, imageCard, title }: SavedSheet,
  exercise: string,
  opened: Block,
  set: SetBlock,
): SaveOutcome {
  if (!image) return 'La herramienta no pudo crear la imagen de la lámina.'
  try {
    const img = await compressImage(image, 900, 0.8)
    const imgD = imageCard && (await compressImage(imageCard, 1080, 0.82))
    const back = JSON.stringify({ ...sheet, exercise })
    const isSame = isSameDrawing(opened, { lam: back })
    const lam = isSame ? opened.lam : back
    set(block => {
      // A sheet that was only looked at doesn't replace what another device has made of it meanwhile.
      if (isSame && block.lam !== opened.lam) return block
      const name = block.name.trim() ? '' : shortTextOf(title, 80)
      return { ...withPicture(block, { img }), ...withoutEmpty({ lam, imgD, name }) }
    })
  } catch {
    return 'No se pudo guardar la lámina.'
  }
}

/**
 * The Block's sheet, to be edited for `exercise`. If it was made for another exercise, the Block is a copy of that one: its
 * sheet loses its id and gets a new one, so that it doesn't replace the original in "Mis láminas".
 */
export function sheetOf({ lam = '' }: Block, exercise: string): StoredRecord | null {
  const sheet = jsonOf(lam)
  if (!isRecord(sheet)) return null
  return sheet.exercise === exercise ? sheet : { ...sheet, id: '' }
}
