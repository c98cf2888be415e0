import type { Board, BoardItem, ExportOptions } from '../../tesel/model/types.ts'
import { expect, type Page } from '../harness.ts'
import { test } from './model.ts'

const coach = { name: 'Marta', club: '', crest: 'data:image/png;base64,broken' }
const zone: BoardItem = { id: 'z', t: 'zone', color: '#FF5A4E', x: 0, y: 11, w: 20, h: 12, rot: 0 }

function board(more: Partial<Board> = {}): Board {
  return {
    id: 'b',
    title: 'Centros',
    view: 'area',
    items: [zone],
    legend: true,
    created: 0,
    updated: 0,
    ...more,
  }
}

/** The colour at the field's point `x`, `y` (in metres) in an exported picture of a board with the view `area`. */
async function colourAt(
  page: Page,
  shown: Board,
  options: ExportOptions,
  x: number,
  y: number,
): Promise<string> {
  return page.evaluate(
    async ([shown, options, coach, x, y]) => {
      const before = JSON.stringify(shown)
      const canvas = await model.renderBoardImage(shown, { clean: true, width: 520, ...options }, coach)
      if (JSON.stringify(shown) !== before) throw new Error('The board was changed.')
      const [r, g, b] = canvas.getContext('2d')!.getImageData((x + 26) * 10, (y + 5.5) * 10, 1, 1).data
      return `${r} ${g} ${b}`
    },
    [shown, options, coach, x, y] as const,
  )
}

test('exported pictures follow their options; the coach may draw meanwhile', async ({ modelPage: page }) => {
  await test.step('the first picture is complete even in a browser that reads the fonts in an SVG late', async () => {
    const [first, second] = await page.evaluate(
      async ([shown, coach]) => {
        // Imitates such a browser: an SVG with fonts is drawn only 200 ms after the first attempt.
        const { drawImage } = CanvasRenderingContext2D.prototype
        let readAt: number | undefined
        CanvasRenderingContext2D.prototype.drawImage = function (...painted: unknown[]) {
          const hasFonts = (painted[0] as HTMLImageElement).src.includes('font-face')
          if (hasFonts) readAt ??= Date.now() + 200
          if (!hasFonts || Date.now() > readAt!) Reflect.apply(drawImage, this, painted)
        }
        const paint = async () => (await model.renderBoardImage(shown, { width: 520 }, coach)).toDataURL()
        const pictures = [await paint(), await new Promise(resolve => setTimeout(resolve, 200)).then(paint)]
        CanvasRenderingContext2D.prototype.drawImage = drawImage
        return pictures
      },
      [board(), coach] as const,
    )
    expect(first === second).toBe(true)
  })

  await test.step('a picture shows what its options ask for, and leaves the board as it was', async () => {
    const stroke = { id: 's', t: 're', c: '#4FC3F0', w: 3, p: [-20, 20, 20, 24] } as const
    const sketched = board({ sk: { v: 1, s: [{ ...stroke, p: [...stroke.p] }], exp: false } })
    const grass = await colourAt(page, board({ items: [] }), {}, 2, 8.5)
    const red = await colourAt(page, board(), {}, 2, 8.5)
    expect(red).not.toBe(grass)
    expect(await colourAt(page, board({ hidden: ['zn'] }), {}, 2, 8.5)).toBe(grass)
    expect(await colourAt(page, board({ hidden: ['zn'] }), { hidden: true }, 2, 8.5)).toBe(red)
    expect(await colourAt(page, sketched, {}, 0, 20)).toBe(await colourAt(page, board(), {}, 0, 20))
    expect(await colourAt(page, sketched, { sketch: true }, 0, 20)).toBe('79 195 240')
    expect(await colourAt(page, board({ items: [] }), { bg: 'light' }, 2, 9)).toBe('255 255 255')
    // Earlier versions had this view. Its boards can still be exported.
    expect(await colourAt(page, board({ view: 'completo' as never }), { width: 740 }, 0, 0)).not.toBe('0 0 0')
  })

  await test.step('coaches go on drawing while pictures are made', async () => {
    const seen = await page.evaluate(
      async ([open, other, coach]) => {
        model.boardContext.board = open
        // Painting must not put another board in place of the open one, not even for a moment.
        const boards = new Set<unknown>()
        let busy = true
        const look = () => {
          boards.add(model.boardContext.board)
          if (busy) setTimeout(look)
        }
        look()
        const pictures = [other, open, other].map(board =>
          model.renderBoardImage(board, { width: 600 }, coach),
        )
        open.items.push({ ...open.items[0]!, id: 'drawn meanwhile' })
        const sizes = (await Promise.all(pictures)).map(({ width }) => width)
        busy = false
        return {
          boards: boards.size,
          kept: model.boardContext.board === open,
          items: open.items.length,
          sizes,
        }
      },
      [board(), board({ id: 'c', hidden: ['zn'] }), coach] as const,
    )
    expect(seen).toEqual({ boards: 1, kept: true, items: 2, sizes: [636, 636, 636] })
  })

  await test.step('no text makes a board impossible to export', async () => {
    const odd = 'Portería \u0007 \ud83d <&> "\u0000'
    const items: BoardItem[] = [
      { ...zone, name: odd },
      { id: 't', t: 'text', color: 'auto', x: 0, y: 3, rot: 0, text: odd },
    ]
    const written = board({ title: odd, items, sk: { v: 1, s: [{ id: odd, t: 'tx', c: 'auto', s: odd }] } })
    expect(await colourAt(page, written, { legend: true }, 2, 8.5)).toBeTruthy()
  })
})
