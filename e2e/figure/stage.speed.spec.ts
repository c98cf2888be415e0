import type { FigureSheet } from '../../fisico/engine/sheet.ts'
import { expectUsuallyUnder } from '../speed.ts'
import { type Stage, test } from './stage.ts'

const TRAILS: FigureSheet['trails'] = [
  'cadera',
  'cuello',
  'cabeza',
  'codoD',
  'codoI',
  'manoD',
  'manoI',
  'rodillaD',
  'rodillaI',
  'pieD',
  'pieI',
]
const KINDS = [
  'barra',
  'e_vallas',
  'kettlebell',
  'balon',
  'e_conos',
  'chaleco',
  'cono',
  'foam',
  'e_banco',
  'trx',
  'futbol',
  'cono',
]

/** As much as a coach puts on one sheet. */
const full = {
  items: KINDS.map((t, i) => ({ id: `i${i}`, t, x: 100 + 20 * i, y: 200, r: 0, s: 1 })),
  arrows: Array.from({ length: 10 }, (_, i) => ({ id: `a${i}`, x1: 20 * i, y1: 10, x2: 20 * i, y2: 60 })),
  texts: Array.from({ length: 10 }, (_, i) => ({ id: `t${i}`, x: 40 * i, y: 0, s: `Texto ${i}` })),
  arcs: (['codo', 'rodilla', 'hombro', 'cadera'] as const).map(g => ({ id: g, g, s: 'D' as const, m: '' })),
  trails: TRAILS.slice(0, 4),
}

/** How many milliseconds the page usually takes for one move of the mouse that drags the figure's hand. */
async function moveTime(stage: Stage, more: Partial<FigureSheet> = {}, photo = ''): Promise<number> {
  const { page } = stage
  await page.evaluate(
    ([more, src]) => {
      const { editor, start, sample, refit } = figure
      start({ ...sample(), items: [], arrows: [], ...more })
      editor.sel = { t: 'fig' }
      editor.bg = src ? { src, x: 100, y: 0, w: 300, h: 225, op: 0.45 } : null
      refit()
    },
    [more, photo] as const,
  )
  const [x, y] = await stage.pixel((await stage.sheet()).frames.ini.manoD!)
  await page.mouse.move(x, y)
  await page.mouse.down()
  // After a move sent by `page.mouse`, the browser waits until it has painted. So the page dispatches the moves itself.
  const time = await page.evaluate(
    ([x, y]) => {
      const svg = document.querySelector('#app svg')!
      const times = Array.from({ length: 80 }, (_, step) => {
        const at = {
          clientX: x + (step % 40),
          clientY: y - step - 1,
          pointerId: 1,
          isPrimary: true,
          buttons: 1,
        }
        const begun = performance.now()
        svg.dispatchEvent(new PointerEvent('pointermove', at))
        svg.getBoundingClientRect()
        return performance.now() - begun
      })
      // The average of the ten middle times, since the browser's clock is too coarse for a single one.
      const middle = times.sort((a, b) => a - b).slice(35, 45)
      return middle.reduce((sum, time) => sum + time) / middle.length
    },
    [x, y] as const,
  )
  await page.mouse.up()
  return time
}

/** A photo as the editor keeps it: its longest side has 1600 pixels. */
function photo({ page }: Stage): Promise<string> {
  return page.evaluate(() => {
    const canvas = (width: number) =>
      Object.assign(document.createElement('canvas'), { width, height: width * 0.75 })
    const [grains, picture] = [canvas(800), canvas(1600)]
    const pixels = new ImageData(grains.width, grains.height)
    for (let i = 0; i < pixels.data.length; i++) pixels.data[i] = i % 4 === 3 ? 255 : (i * 7919) % 251
    grains.getContext('2d')!.putImageData(pixels, 0, 0)
    picture.getContext('2d')!.drawImage(grains, 0, 0, picture.width, picture.height)
    return picture.toDataURL('image/jpeg', 0.85)
  })
}

test('a full sheet, many trails and a photo under the figure hardly slow a drag', async ({ stage }) => {
  const picture = await photo(stage)
  await expectUsuallyUnder(async () => {
    const empty = await moveTime(stage)
    const withAll = await moveTime(stage, full)
    const oneTrail = await moveTime(stage, { trails: ['manoD'] })
    return [
      ['a move on a full sheet', withAll, 8],
      ['full against empty', withAll / empty, 3, 'times'],
      ['all trails against one', (await moveTime(stage, { trails: TRAILS })) / oneTrail, 2, 'times'],
      // A photo that is painted anew at each move takes fifty times as long.
      ['with a photo against without', (await moveTime(stage, {}, picture)) / empty, 1.5, 'times'],
    ]
  })
})
