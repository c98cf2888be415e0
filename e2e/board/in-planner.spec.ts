import { readFileSync } from 'node:fs'
import type { FrameLocator } from '@playwright/test'
import type { PlannerInit } from '../../tesel/app/embed/init.ts'
import type { ToPlanner } from '../../tesel/app/embed/messages.ts'
import type { Board } from '../../tesel/model/types.ts'
import { servePage } from '../bundle.ts'
import { test as base, expect, type Page } from '../harness.ts'
import { stepBack } from '../history.ts'

declare const heard: readonly ToPlanner[]
declare function openBoard(init: PlannerInit): void
declare function tell(message: object): void

/** A page that frames the board as the planner does. */
const test = base.extend<{ planner: Planner }>({
  planner: async ({ page, context }, use) => {
    await servePage(context, 'planner.html', readFileSync(`${import.meta.dirname}/planner-page.html`, 'utf8'))
    await page.goto('planner.html')
    await use(new Planner(page))
  },
})

class Planner {
  readonly board: FrameLocator

  constructor(readonly page: Page) {
    this.board = page.frameLocator('iframe')
  }

  async open(init: PlannerInit): Promise<void> {
    await this.page.evaluate(init => openBoard(init), init)
    await expect(this.board.locator('#title')).toBeVisible()
    await expect(this.board.locator('#splash')).toHaveCount(0)
  }

  async tell(message: object): Promise<void> {
    await this.page.evaluate(message => tell(message), message)
  }

  heard(): Promise<readonly ToPlanner[]> {
    return this.page.evaluate(() => heard)
  }

  /** Waits until the frame is removed. Returns the types of all messages that came from it. */
  async typesUntilClosed(): Promise<readonly string[]> {
    await expect(this.page.locator('iframe')).toHaveCount(0)
    return (await this.heard()).map(({ type }) => type)
  }
}

const token = { id: 't', t: 'tok', kind: 'gk', color: '#F2C230', x: 0, y: 2, rot: 90, num: 1 }
const board = (id: string, title = id): Partial<Board> => ({
  id,
  title,
  view: 'area',
  items: [token as never],
})

const sizeOf = (image: string) => {
  const png = Buffer.from(image.slice(image.indexOf(',') + 1), 'base64')
  return [png.readUInt32BE(16), png.readUInt32BE(20)]
}

test('the planner opens a board with the coach’s preferences, and gets it back when it is saved', async ({
  planner,
  page,
}) => {
  // The board replaces the first two of these preferences, which are invalid, and shortens the last.
  const prefs = { defGrid: 3, exportBg: 'azul', exportHeader: true, exportLegPos: 'x'.repeat(30) }
  const profile = { name: 'Marta', club: 'Robledal' }
  await planner.open({ prefs, board: board('a'), title: 'Salidas', profile })
  const { board: frame } = planner
  await expect(frame.locator('#title')).toHaveValue('Salidas')
  await expect(frame.locator('#gItems [data-id]')).toHaveCount(1)

  await planner.tell({ type: 'safe', l: 30, t: -4 })
  const root = frame.locator('html')
  await expect(root).toHaveCSS('--sa-l', '30px')
  await expect(root).toHaveCSS('--sa-t', '0px')
  await planner.tell({ type: 'kb', px: 200 })
  await expect(frame.locator('body')).toHaveClass(/kb-open/)
  await planner.tell({ type: 'kb', px: 0 })

  // The board only listens to the page around it.
  await frame
    .locator('body')
    .evaluate(() => window.postMessage({ source: 'velmar-norba', type: 'back' }, '*'))
  await page.waitForTimeout(200)
  expect((await planner.heard()).map(({ type }) => type)).toEqual(['ready'])

  await frame.locator('#bSave').dblclick({ delay: 20 })
  expect(await planner.typesUntilClosed()).toEqual(['ready', 'save', 'close'])
  const [, save] = (await planner.heard()) as [unknown, Extract<ToPlanner, { image: string }>]
  expect(sizeOf(save.image)).toEqual([1600, 1135])
  expect([save.title, save.board.title, save.board.legPos]).toEqual(['Salidas', 'Salidas', 'bl'])
  expect(save.board).not.toHaveProperty('thumb')

  await test.step('the settings show the preferences, and send a change to the planner at once', async () => {
    await planner.open({ prefs, title: 'Salidas' })
    await frame.locator('#bSettings').click()
    await expect(frame.locator('.settings-row b')).toHaveText(['Pizarra', 'Exportación', 'Guía rápida'])
    await expect(frame.locator('.profile-card')).toContainText('Tu perfil de Norba')
    await frame.locator('.settings-row').nth(1).click()
    await frame.getByLabel('Leyenda de flechas').uncheck()
    // A message between frames takes a moment.
    await expect
      .poll(async () => (await planner.heard())[1])
      .toMatchObject({
        type: 'prefs',
        prefs: {
          defGrid: 0,
          exportBg: 'dark',
          exportHeader: true,
          exportLegend: false,
          exportLegPos: 'x'.repeat(20),
        },
      })
    await expect(frame.getByAltText('Pizarra de ejemplo')).toBeVisible()
    await stepBack(page)
    await expect(frame.locator('.settings-row')).toHaveCount(3)
  })
})

test('a board is saved even if its fonts never arrive', async ({ planner, context }) => {
  await context.route('**/*.woff2', () => {})
  await planner.open({ board: board('a') })
  await planner.board.locator('#bSave').click()
  expect(await planner.typesUntilClosed()).toEqual(['ready', 'save', 'close'])
})

test('the boards of one exercise are drawn together and exported as one archive', async ({
  planner,
  page,
}) => {
  await planner.open({
    fases: [{ n: 0, board: board('a') }, { n: 2 }],
    cur: 2,
    fotos: [1],
    max: 4,
    title: 'Centros',
  })
  const { board: frame } = planner
  // The third picture has no board yet. It begins as a copy of the last board before it, which counts as a change.
  await expect(frame.locator('#bSave .dot')).toBeVisible()
  await expect(frame.locator('#pasos .phases > button')).toHaveText(['Ini', '1', '2'])
  await expect(frame.getByTitle('Fase 1: es una foto (se cambia en Norba)')).toBeDisabled()
  await frame.getByRole('button', { name: 'Añadir fase' }).click()
  await expect(frame.locator('#toast')).toContainText('Fase 3 creada: es una copia de la anterior')
  await frame.getByRole('button', { name: 'Añadir fase' }).click()
  await expect(frame.locator('#toast')).toContainText('Fase 1 creada: al guardar sustituirá a la foto')
  await expect(frame.getByRole('button', { name: 'Añadir fase' })).toBeDisabled()

  await frame.locator('#bExport').click()
  await expect(frame.getByRole('dialog', { name: 'Exportar 4 pizarras' })).toBeVisible()
  await expect(frame.getByRole('button', { name: 'Usar los de Ajustes' })).toHaveCount(0)
  await frame.getByRole('switch', { name: 'Medidas' }).uncheck()
  await expect(frame.getByRole('button', { name: 'Usar los de Ajustes' })).toBeVisible()
  await frame.getByRole('button', { name: 'Pizarra anterior' }).click()
  const download = page.waitForEvent('download')
  await frame.getByRole('button', { name: 'Descargar ZIP' }).click()
  const archive = readFileSync(await (await download).path()).toString('latin1')
  const names = [...archive.matchAll(/Centros(-\d)?\.png/g)].map(([name]) => name)
  expect(new Set(names).size).toBe(4)

  await frame.getByRole('button', { name: 'Guardar en VELMAR Norba' }).click()
  expect(await planner.typesUntilClosed()).toEqual(['ready', 'save', 'close'])
  const [, save] = (await planner.heard()) as [unknown, Extract<ToPlanner, { fases: unknown }>]
  expect(save.fases.map(({ n }) => n)).toEqual([0, 1, 2, 3])
  expect(save.fases.map(({ board }) => board.expo)).toEqual(Array(4).fill({ measures: false }))
  for (const { board } of save.fases) expect(board).not.toHaveProperty('ex')
})

test('leaving asks about unsaved changes, and boards too large for the planner stay open', async ({
  planner,
  page,
}) => {
  await test.step('"back" opens and closes the question; leaving restores the planner’s history', async () => {
    await page.evaluate(() => history.pushState({ planner: 1 }, ''))
    await planner.open({ title: 'Nueva' })
    const { board: frame } = planner
    await frame.locator('#title').fill('Otra')
    await frame.locator('#title').press('Enter')
    for (const questions of [1, 0, 1]) {
      await planner.tell({ type: 'back' })
      await expect(frame.getByText('Vas a salir sin guardar')).toHaveCount(questions)
    }
    await stepBack(page)
    await expect(frame.getByText('Vas a salir sin guardar')).toHaveCount(0)
    await stepBack(page)
    await frame.getByRole('button', { name: 'Descartar' }).click()
    expect(await planner.typesUntilClosed()).toEqual(['ready', 'close'])
    // The next step back is the planner's own.
    expect(await page.evaluate(() => history.state)).toEqual({ planner: 1 })
    await stepBack(page)
    await expect.poll(() => page.evaluate(() => history.state)).toBeNull()
  })

  await test.step('boards that are too large to be saved stay open', async () => {
    const stroke = { t: 'pen', c: 'auto', p: Array.from({ length: 4000 }, (_, i) => (i * 0.37) % 20.11) }
    const sk = { v: 1, s: Array.from({ length: 60 }, (_, i) => ({ ...stroke, id: `s${i}` })) }
    await planner.open({ fases: [{ n: 0, board: { ...board('a'), sk } }], cur: 0, title: 'Garabatos' })
    await planner.board.locator('#bSave').click()
    await expect(planner.board.locator('#toast')).toHaveText(
      'Las pizarras son demasiado grandes para guardarlas. Quita algún elemento o dibujo a mano alzada.',
    )
    expect((await planner.heard()).map(({ type }) => type)).toEqual(['ready'])
  })
})
