import { loadImage, newCanvas } from '../../../common/image.ts'
import { svg } from '../../../common/markup.ts'
import { brandTile } from './brand-tile.ts'

const HEIGHT = 96
const NAME = [
  { text: 'VELMAR ', font: `700 68px 'Barlow Condensed'` },
  { text: 'Norba', font: `600 68px 'Barlow Condensed'` },
]

/** The app's mark beside its name as one picture, for a light or dark ground. Reports show it if the club has no crest. */
export async function headerLogoUrl(ground: 'light' | 'dark' = 'light'): Promise<string> {
  const tile = svg`<svg xmlns="http://www.w3.org/2000/svg" width="${HEIGHT}" height="${HEIGHT}" viewBox="0 0 48 48">${brandTile('#e8601c', '#111111', '#ffffff')}</svg>`
  const [mark] = await Promise.all([
    loadImage(`data:image/svg+xml,${encodeURIComponent(tile.text)}`),
    ...NAME.map(({ font }) => document.fonts.load(font)),
  ])

  const [, ruler] = newCanvas(1, 1)
  const widths = NAME.map(({ text, font }) => {
    ruler.font = font
    return ruler.measureText(text).width
  })
  const [canvas, pen] = newCanvas(HEIGHT + 26 + widths[0]! + widths[1]!, HEIGHT)
  pen.drawImage(mark, 0, 0)
  pen.fillStyle = ground === 'light' ? '#1b1a18' : '#f4f1ec'
  let x = HEIGHT + 26
  NAME.forEach(({ text, font }, at) => {
    pen.font = font
    pen.fillText(text, x, 72)
    x += widths[at]!
  })
  return canvas.toDataURL()
}
