import type { LocalCloud } from '../../cloud/server.ts'
import { expect, type Page, type Planner, phone, test } from '../planner/planner.ts'
import { expectSoonUnder } from '../speed.ts'
import { workUntilShown } from '../work.ts'
import { goTo, stock } from './stock.ts'

const LISTS = ['Ejercicios', 'Entrenamientos']
const SUBJECTS = ['Blocaje', 'Salidas por alto', 'Caídas laterales', 'Saques', 'Juego de pies']
const PARTS = ['calentamiento', 'fisico', 'principal', 'calma']

/** Years of work, all of it at the top level. `share` is the part of it that is written. */
async function stockYears(page: Page, cloud: LocalCloud, tree: string, share: number) {
  const library = await stock(page, cloud, tree)
  const pictures = await page.evaluate(noisyPictures)
  const name = (n: number) => `${SUBJECTS[n % SUBJECTS.length]} ${n}`
  for (let n = 0; n < 1000 * share; n++) {
    library.session(`t${n}`, name(n), { count: 6, total: 60, tmin: { calentamiento: 15, principal: 45 } })
    for (const month of ['03', '04'])
      library.place(`t${n}`, `2026-${month}-${10 + (n % 18)}`, `Equipo ${n % 6}`)
  }
  for (let n = 0; n < 600 * share; n++) {
    const th = pictures[n % pictures.length]
    cloud.write(`${tree}/ex/x${n}`, {
      name: name(n),
      type: PARTS[n % 4],
      dur: 10,
      th,
      thv: 3,
      cx: false,
      savedAt: n,
    })
  }
  const folders = Array.from({ length: 50 * share }, (_, n) => ({ id: `f${n}`, name: `Carpeta ${n}` }))
  library.folders({ tr: folders, ex: folders })
}

/** Thumbnails of 40 to 120 KB. */
function noisyPictures(): string[] {
  return [260, 330, 400].map(width => {
    const canvas = Object.assign(document.createElement('canvas'), { width, height: (width * 5) / 8 })
    const pixels = new ImageData(canvas.width, canvas.height)
    pixels.data.set(pixels.data.map((_, n) => (n % 4 === 3 ? 255 : 256 * Math.random())))
    canvas.getContext('2d')!.putImageData(pixels, 0, 0)
    return canvas.toDataURL('image/jpeg', 0.85)
  })
}

/** The costliest key of a word that is typed, narrowing the list to a fifth, and deleted again. */
async function costliestKey(page: Page): Promise<number> {
  await page.getByRole('searchbox').focus()
  const cards = await page.locator('.item-card').count()
  const work: number[] = []
  for (const key of [...'sal', ...Array(3).fill('Backspace')])
    work.push(await workUntilShown(page, () => page.keyboard.press(key)))
  // What lies below the screen follows when the typing pauses.
  await expect(page.locator('.item-card')).toHaveCount(cards)
  return Math.max(...work)
}

async function opening(page: Page, list: string): Promise<number> {
  await goTo(page, 'Configuración')
  const entry = page.getByRole('navigation').getByRole('button', { name: list, exact: true })
  await entry.focus()
  return workUntilShown(page, async () => {
    await page.keyboard.press('Enter')
    await page.waitForFunction(() => document.querySelector('.card-name'))
  })
}

/** Opens the planner anew as the profile that has `share` of the work, and waits for all its cards. */
async function enterWith(page: Page, planner: Planner, pid: string, share: number) {
  const kept = [`velmar-norba-keep-${planner.uid}`, JSON.stringify({ on: true, pid })] as const
  await page.evaluate(([key, value]) => localStorage.setItem(key, value), kept)
  await page.reload()
  const patient = expect.configure({ timeout: 90_000 })
  await patient(page.locator('.item-card')).toHaveCount(1000 * share)
  await goTo(page, 'Ejercicios')
  await patient(page.locator('.item-card')).toHaveCount(600 * share)
}

for (const [device, options] of Object.entries({ phone, desktop: {} }))
  test.describe(device, () => {
    test.use(options)

    test('years of work are opened and searched at once', async ({ page, planner, cloud }) => {
      test.setTimeout(300_000)
      await stockYears(page, cloud, planner.marta, 0.5)
      await stockYears(page, cloud, planner.luis, 1)
      await planner.enter(page, 'marta')
      await enterWith(page, planner, 'marta', 0.5)
      const halves = new Map<string, number>()
      for (const list of LISTS) {
        await opening(page, list)
        halves.set(list, Math.min(await costliestKey(page), await costliestKey(page)))
      }

      await enterWith(page, planner, 'luis', 1)
      for (const list of LISTS) {
        await expectSoonUnder(async () => [[`${list}: opening`, await opening(page, list), 300]], 3)
        await expectSoonUnder(async () => {
          const key = await costliestKey(page)
          return [
            [`${list}: a key in the search`, key, 50],
            [`${list}: against half the data`, key / halves.get(list)!, 2.5, 'times'],
          ]
        }, 3)
      }
    })
  })
