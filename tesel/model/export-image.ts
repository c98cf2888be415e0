import barlow700 from '@fontsource/barlow/files/barlow-latin-700-normal.woff2?url'
import barlow800 from '@fontsource/barlow/files/barlow-latin-800-normal.woff2?url'
import { WEB_ADDRESS } from '../../common/brand.ts'
import { loadImage, pixelsOf, readAsDataUrl } from '../../common/image.ts'
import { type Markup, svg } from '../../common/markup.ts'
import { ASSETS } from './assets.ts'
import { migrateBoardView } from './board.ts'
import { THEMES } from './catalog.ts'
import { boardContext, viewUnit, withBoard } from './context.ts'
import { exportLayout, exportWidth, legendPlace, showsFooter, showsHeader } from './export-layout.ts'
import { type ExportContent, legendRoom, paintExport } from './export-painter.ts'
import { visibleItems } from './layers.ts'
import { buildLegendEntries } from './legend.ts'
import { isMeasureItem, migrateZoneMeasures } from './measures.ts'
import { playWindow } from './play-window.ts'
import { deepClone } from './records.ts'
import { buildBoardSvg } from './render.ts'
import { resolveAnchors } from './resolve-anchors.ts'
import { renderSketchSvg } from './sketch.ts'
import type { Board, BoardProfile, ExportOptions } from './types.ts'

/** The text that is sent along with shared pictures and backups. */
export const SHARE_FOOTER_TEXT = `Hecho con VELMAR Tesel · Crea tus pizarras gratis en ${WEB_ADDRESS}`

/** Milliseconds that pictures wait for their fonts. If the network doesn't answer, they are painted in other fonts. */
const FONTS_MS = 3000

type Coach = Pick<BoardProfile, 'crest' | 'club' | 'name'>

/**
 * Paints any board without changing it. Coaches can go on drawing meanwhile: a copy of `board` replaces theirs in
 * `boardContext` only for one synchronous step, and all waiting happens before or after that. Pictures that are painted one
 * after the other wait for their fonts together, from `start` on.
 */
export async function renderBoardImage(
  board: Board,
  options: ExportOptions,
  coach: Coach,
  start = Date.now(),
): Promise<HTMLCanvasElement> {
  const logoSource = options.bg === 'light' ? ASSETS.exportacionColor : ASSETS.exportacionBlanco
  const tooLate = new Promise<string>(resolve => setTimeout(resolve, start + FONTS_MS - Date.now(), ''))
  const [fonts, crest, logo] = await Promise.all([
    Promise.race([drawingFonts(), tooLate]),
    showsHeader(options) && coach.crest ? ifReadable(coach.crest) : undefined,
    showsFooter(options) ? ifReadable(logoSource) : undefined,
    Promise.race([pageFonts(), tooLate]),
  ])
  const { markup, ...content } = withBoard(copyOf(board), () => compose(options, fonts))
  const field = await loadImage(`data:image/svg+xml;charset=utf-8,${encodeURIComponent(String(markup))}`)
  return paintExport({ ...content, coach, field, crest, logo })
}

/** Copies only the items, which composing moves. Strokes are never changed in place, and there may be very many. */
function copyOf(board: Board): Board {
  return { ...board, items: deepClone(board.items) }
}

type Composition = Pick<ExportContent, 'layout' | 'bg' | 'title' | 'legend'> & { markup: Markup }

/** Everything that depends on the board. While this runs, `boardContext` holds the copy to paint. */
function compose(options: ExportOptions, fonts: string): Composition {
  const board = boardContext.board!
  const bg = options.bg === 'light' ? 'light' : 'dark'
  const theme = THEMES[bg]
  if (options.hidden) delete board.hidden
  migrateBoardView(board)
  migrateZoneMeasures()
  resolveAnchors()

  const items = visibleItems().filter(item => options.measures !== false || !isMeasureItem(item))
  const sketch = (options.sketch ?? board.sk?.exp !== false) ? board.sk : undefined
  const width = exportWidth(options)
  const legend = options.legend ? buildLegendEntries() : []
  const corner = legendPlace(options)
  const covered =
    legend.length && corner !== 'below' ? { corner, size: legendRoom(legend, width) } : undefined
  const { height, markup } = buildBoardSvg({
    view: board.view,
    items,
    theme,
    width,
    banners: !options.clean || !!options.banners,
    sketch: renderSketchSvg(sketch, theme, viewUnit()),
    box: options.zoom ? playWindow(board.view, items, sketch, covered) : undefined,
  })
  return {
    bg,
    title: board.title,
    layout: exportLayout(options, height, legend.length),
    legend: legend.map(({ n, parts }) => ({ n, shapes: parts(theme) })),
    // An SVG that is loaded as a picture sees none of the page's fonts.
    markup: svg`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><style>${fonts}</style>${markup}</svg>`,
  }
}

let fontFaces: Promise<string> | undefined

/** The font Barlow as a style sheet that contains its data; empty if that can't be read: then pictures use another font. */
export function drawingFonts(): Promise<string> {
  fontFaces ??= Promise.all([fontFace(700, barlow700), fontFace(800, barlow800)]).then(
    faces => faces.join(''),
    () => {
      fontFaces = undefined
      return ''
    },
  )
  return fontFaces
}

async function fontFace(weight: number, address: string): Promise<string> {
  // Fails after 30 s, so that the next picture asks again: a request that never ends would leave them all without the font.
  const answer = await fetch(address, { signal: AbortSignal.timeout(30_000) })
  if (!answer.ok) throw new Error(`${address} cannot be read.`)
  const data = await readAsDataUrl(await answer.blob())
  const face = `@font-face{font-family:Barlow;font-weight:${weight};src:url(${data})}`
  await untilPainted(face, weight)
  return face
}

/**
 * Safari 17 reports an SVG as loaded before it has read the fonts in it, and paints no text until it has. Later pictures
 * have the same fonts at once. So a letter is painted again and again until it shows: for a second at most, as some
 * browsers hide a canvas's pixels.
 */
async function untilPainted(face: string, weight: number): Promise<void> {
  const letter = svg`<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20"><style>${face}</style><text y="20" font-family="Barlow" font-weight="${weight}" font-size="20">M</text></svg>`
  const picture = await loadImage(`data:image/svg+xml,${encodeURIComponent(String(letter))}`)
  for (let i = 0; i < 50 && !pixelsOf(picture).data.some(Boolean); i++)
    await new Promise(resolve => setTimeout(resolve, 20))
}

/** Waits for the page's own fonts, which the canvas uses. They load only when they are first needed. */
async function pageFonts(): Promise<void> {
  await Promise.allSettled([500, 600, 700, 800].map(weight => document.fonts.load(`${weight} 20px Barlow`)))
}

function ifReadable(source: string): Promise<HTMLImageElement | undefined> {
  return loadImage(source).catch(() => undefined)
}
