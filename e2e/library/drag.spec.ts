import { expect, type Page, phone, test } from '../planner/planner.ts'
import { middleOf, sendTouch } from '../touch.ts'
import { hand } from './hand.ts'
import { card, folderCard, goTo, listedNames, stock } from './stock.ts'

const MARKUP = '<img src=x onerror=alert(1)>'

const selection = (page: Page) => page.getByRole('toolbar', { name: 'Selección' })
const folderNames = (page: Page) => page.locator('.folder-card-name')

/**
 * Counts the renders that React reports to its developer tools, which it does in the built app, too. Timers of 20 s and
 * more never run: they could make the app render by itself during a drag.
 */
async function countRenders(page: Page): Promise<() => Promise<number>> {
  await page.addInitScript(`globalThis.renders = 0
    const inTime = setTimeout
    globalThis.setTimeout = (run, wait = 0, ...rest) => wait < 20_000 ? inTime(run, wait, ...rest) : 0
    globalThis.__REACT_DEVTOOLS_GLOBAL_HOOK__ = { supportsFiber: true, inject: () => 1, onCommitFiberRoot: () => renders++ }`)
  return () => page.evaluate<number>('renders')
}

for (const by of ['touch', 'mouse'] as const)
  test.describe(`by ${by}`, () => {
    if (by === 'touch') test.use(phone)

    test('sessions are selected, reordered and filed', async ({ page, planner, cloud }) => {
      const library = await stock(page, cloud, planner.luisTree)
      library.session('a', 'Saques', { total: 60 }, [{ name: 'Volea' }])
      library.session('b"]', MARKUP)
      library.session('c', 'Blocajes')
      library.place('a', '2026-03-05', 'Juvenil')
      library.folders({ tr: [{ id: 'plan', name: 'Plan' }] })
      const renderCount = await countRenders(page)
      await planner.enter(page, 'luis')
      const { hold, carryTo, release } = hand(page, by)
      const rendersInSixSeconds = async () => {
        const before = await renderCount()
        await page.waitForTimeout(6000)
        return (await renderCount()) - before
      }
      // Waits until the app has done all that it does after its start.
      await expect.poll(rendersInSixSeconds, { timeout: 60_000 }).toBe(0)

      await test.step('a card that is dragged down keeps its new place in the list', async () => {
        await hold(card(page, MARKUP))
        const rendersAtLift = await renderCount()
        await carryTo(card(page, 'Blocajes'), 0.5, 0.7)
        await expect(page.locator('.drag-ghost b')).toHaveText(MARKUP)
        // Lifting a card may render the app, moving it may not.
        expect(rendersAtLift).toBeGreaterThan(0)
        expect(await renderCount()).toBe(rendersAtLift)
        await release()
        await expect(listedNames(page)).toHaveText(['Saques', 'Blocajes', MARKUP])
        await expect(selection(page)).toBeHidden()
        await expect.poll(() => cloud.read(`${planner.luisTree}/saved/b"]`)?.mo).toBe(2)
      })

      await test.step('a hold selects a card, a tap another one, and both are dragged into a folder', async () => {
        await hold(card(page, 'Saques'))
        await release()
        await expect(selection(page)).toContainText('1 seleccionado')
        await listedNames(page).nth(1)[by === 'touch' ? 'tap' : 'click']()
        await expect(selection(page)).toContainText('2 seleccionados')
        await hold(card(page, 'Saques'))
        await carryTo(folderCard(page, 'Plan'))
        await expect(page.getByRole('img', { name: '2 entrenamientos', exact: true })).toBeVisible()
        await release()
        await page.getByText('2 movidos a «Plan».').waitFor()
        await expect(listedNames(page)).toHaveText([MARKUP])
      })

      await test.step('the drop zone takes a card one level up', async () => {
        await folderNames(page).click()
        await expect(listedNames(page)).toHaveCount(2)
        await hold(card(page, 'Blocajes'))
        await carryTo(page.locator('.kfout'))
        await release()
        await expect(listedNames(page)).toHaveText(['Saques'])
      })
    })

    test('folders change places and go into each other', async ({ page, planner, cloud }) => {
      const library = await stock(page, cloud, planner.luisTree)
      library.folders({ tr: [...'ABC'].map(name => ({ id: name, name })) })
      await planner.enter(page, 'luis')
      const { hold, carryTo, release } = hand(page, by)

      await hold(folderCard(page, 'B'), 0.3, 0.5)
      await carryTo(folderCard(page, 'A'), 0.2)
      await expect(page.locator('.fdrag')).toBeInViewport({ ratio: 0.5 })
      await release()
      await expect(folderNames(page)).toHaveText(['B', 'A', 'C'])

      await hold(folderCard(page, 'B'), 0.5, 0.5)
      await carryTo(folderCard(page, 'A'))
      await release()
      await expect(folderNames(page)).toHaveText(['A', 'C'])
      await expect
        .poll(() => cloud.read(`${planner.luisTree}/opts/lists`))
        .toMatchObject({ fold: { tr: [{ id: 'B', parent: 'A' }, { id: 'A' }, { id: 'C' }] } })
    })

    test('an exercise changes its place and its part', async ({ page, planner, cloud }) => {
      const library = await stock(page, cloud, planner.luisTree)
      for (const name of ['Centros', 'Mano a mano']) library.exercise(name, name)
      library.exercise('Carrera', 'Carrera', { type: 'calentamiento' })
      await planner.enter(page, 'luis')
      await goTo(page, 'Ejercicios')
      const { hold, carryTo, release } = hand(page, by)

      await hold(card(page, 'Mano a mano'), 0.2, 0.3)
      await carryTo(card(page, 'Centros'), 0.3, 0.3)
      await release()
      await expect(listedNames(page)).toHaveText(['Carrera', 'Mano a mano', 'Centros'])

      const warmUp = page.locator('.kg[data-bt="calentamiento"]')
      await hold(card(page, 'Centros'), 0.2, 0.3)
      await carryTo(warmUp, 0.5, 0.7)
      await expect(warmUp.getByText('Suelta aquí para meterlo en esta parte')).toBeVisible()
      await release()
      await expect(warmUp.locator('.card-name')).toHaveText(['Carrera', 'Centros'])
      for (const collection of ['ex', 'exb'])
        await expect
          .poll(() => cloud.read(`${planner.luisTree}/${collection}/Centros`)?.type)
          .toBe('calentamiento')
    })

    test('the page scrolls while a card is held at the window’s edge', async ({ page, planner, cloud }) => {
      const library = await stock(page, cloud, planner.luisTree)
      for (let i = 0; i < 25; i++) library.session(`t${i}`, `Sesión ${i}`)
      await planner.enter(page, 'luis')
      const { hold, carryTo, moveTo, release } = hand(page, by)

      await hold(card(page, 'Sesión 0'))
      await carryTo(card(page, 'Sesión 1'))
      await moveTo({ x: 300, y: page.viewportSize()!.height - 20 })
      await page.waitForFunction(
        () => scrollY + innerHeight >= document.documentElement.scrollHeight - 2,
        undefined,
        { timeout: 40_000 },
      )
      await moveTo({ x: 300, y: page.viewportSize()!.height - 25 })
      await release()
      await expect(page.getByRole('article').last()).toHaveAccessibleName('Sesión 0')
    })
  })

test.describe('with two fingers', () => {
  test.use(phone)

  test('the second finger neither drops a carried card nor scrolls the page under it', async ({
    page,
    planner,
    cloud,
  }) => {
    const library = await stock(page, cloud, planner.luisTree)
    for (let i = 0; i < 25; i++) library.session(`t${i}`, `Sesión ${i}`)
    await planner.enter(page, 'luis')
    const { hold, moveTo, release } = hand(page, 'touch')
    const carried = card(page, 'Sesión 4')
    await hold(carried)
    const { x, y, width, height } = (await carried.boundingBox())!
    const second = { ...(await middleOf(carried.getByText('Sesión 4'))), id: 1 }
    // A second finger taps the held card.
    await sendTouch(page, 'touchStart', [{ x: x + width * 0.4, y: y + height * 0.93, id: 0 }, second])
    await sendTouch(page, 'touchEnd', [second])
    const first = { x: 150, y: 350, id: 0 }
    await moveTo(first)
    // While the first finger holds the card, a second one moves up the screen.
    const before = await page.evaluate(() => scrollY)
    for (let y = 650; y >= 450; y -= 20)
      await sendTouch(page, y === 650 ? 'touchStart' : 'touchMove', [first, { x: 250, y, id: 1 }])
    await page.waitForTimeout(200)
    await expect(page.locator('.drag-ghost')).toBeVisible()
    expect(await page.evaluate(() => scrollY)).toBe(before)
    await release()
  })
})
