import { canvasBlob, loadImage, newCanvas } from '../../common/image.ts'
import type { FigureSheet } from '../engine/sheet.ts'
import { type ExportedPicture, exportSvg, type FigureExportSettings } from './export-card.ts'

const SIZE = 1080

export async function exportCanvas({ svg, W, H }: ExportedPicture): Promise<HTMLCanvasElement> {
  const picture = await loadImage(`data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg.text)}`)
  const [canvas, pen] = newCanvas(W, H)
  pen.drawImage(picture, 0, 0, W, H)
  return canvas
}

/** The picture that is downloaded, copied and shown. It is made at once, so later changes of the sheet don't show. */
export function cardPicture(sheet: FigureSheet, settings: FigureExportSettings): ExportedPicture {
  return exportSvg(sheet, settings, SIZE)
}

export async function exportBlob(picture: ExportedPicture): Promise<Blob> {
  return canvasBlob(await exportCanvas(picture))
}

/**
 * The two pictures for the planner, as PNG data URLs: without the card, and with it. One that fails is empty.
 * The planner always shows both poses of a movement.
 */
export async function norbaImage(
  sheet: FigureSheet,
  settings: FigureExportSettings,
): Promise<{ image: string; imageCard: string }> {
  const whole: FigureExportSettings = { ...settings, fr: sheet.frames.fin ? 'sup' : settings.fr }
  const pictures = [cardPicture(sheet, { ...whole, plain: true }), cardPicture(sheet, whole)]
  const [image, imageCard] = await Promise.all(
    pictures.map(async picture => {
      try {
        return (await exportCanvas(picture)).toDataURL('image/png')
      } catch {
        return ''
      }
    }),
  )
  return { image: image!, imageCard: imageCard! }
}
