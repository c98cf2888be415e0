import { type Markup, svg } from '../../../common/markup.ts'
import type { ContactSheet } from '../../../scripts/contact-sheet.ts'
import { lineKindInfo, THEMES } from '../../../tesel/model/catalog.ts'
import { withBoard } from '../../../tesel/model/context.ts'
import { buildBoardSvg } from '../../../tesel/model/render.ts'
import { resolveAnchors } from '../../../tesel/model/resolve-anchors.ts'
import type { Board } from '../../../tesel/model/types.ts'
import type { Block } from '../../core/blocks/block.ts'
import { phasesInUse } from './boards.ts'
import { autoTextsOf, drills } from './drills.ts'

/**
 * What "Auto" writes for each exercise, beside its boards. FROM and TO limit it to some of the exercises:
 *
 *     FROM=1 TO=12 npm run sheet -- planner/report/text/drills.sheet.ts <file.png>
 */
const { FROM = '1', TO = String(drills.length) } = process.env

/** The size of a board's picture, in pixels. Its text has the same room beside it. */
const WIDTH = 620
const HEIGHT = 400

const sheet: ContactSheet = {
  title: 'Lo que escribe «Auto»',
  columns: 2,
  cell: [2 * WIDTH, HEIGHT],
  drawings: drills.slice(Number(FROM) - 1, Number(TO)).flatMap(({ name, block }, at) => {
    const [first, ...further] = boardsOf(block)
    const title = `${Number(FROM) + at}. ${name}`
    return [
      { name: title, drawing: besideText(first, autoTextsOf(block)) },
      ...further.map((board, at) => ({
        name: `${title}, pizarra ${at + 2}`,
        drawing: besideText(board, []),
      })),
    ]
  }),
}
export default sheet

function boardsOf(block: Block): Board[] {
  return [block, ...phasesInUse(block)].map(({ board }) => structuredClone(board!.board) as unknown as Board)
}

function besideText(board: Board | undefined, lines: readonly string[]): Markup {
  const text = lines.map(line => svg`<p style="margin:0 0 10px">${line}</p>`)
  return svg`<svg viewBox="0 0 ${2 * WIDTH} ${HEIGHT}">${board && pictureOf(board)}<foreignObject x="${WIDTH + 12}" width="${WIDTH - 24}" height="${HEIGHT}"><div xmlns="http://www.w3.org/1999/xhtml" style="width:auto;height:auto;text-align:left;font:500 17px/1.35 Barlow">${text}</div></foreignObject></svg>`
}

function pictureOf(board: Board): Markup {
  for (const item of board.items) {
    if (item.t === 'line') item.color = item.kind === 'dim' ? 'auto' : lineKindInfo(item.kind).c
    else if (item.t !== 'meas') item.color ??= 'auto'
  }
  return withBoard(board, () => {
    resolveAnchors()
    const { view, items } = board
    const { markup, height } = buildBoardSvg({
      view,
      items,
      theme: THEMES.dark,
      width: WIDTH,
      banners: false,
    })
    return height > HEIGHT ? svg`<g transform="scale(${HEIGHT / height})">${markup}</g>` : markup
  })
}
