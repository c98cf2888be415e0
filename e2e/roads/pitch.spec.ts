import type { Locator } from '@playwright/test'
import { expectAccessible } from '../accessibility.ts'
import { day, openCalendar, TEAMS } from '../calendar/calendar.ts'
import { writeGroups } from '../club/teams.ts'
import {
  answer,
  blockCards,
  button,
  chooseOption,
  descriptionField,
  leave,
  minutesField,
  save,
  untilEditorShown,
  write,
} from '../editing/editor.ts'
import { keepFilesOnDevice, kill } from '../native-shell.ts'
import { connectToCloud, expect, type Page, phone, test, untilPlannerShown } from '../planner/planner.ts'
import { downloadReport, readReport } from '../report/pdf.ts'
import { addShots, addSquats, addWarmUp, SESSION, startInEmptySlot, THURSDAY } from './thursday.ts'

const PHASES = ['Fase 1', 'Fase 2', 'Fase 3']
const ON_THE_PITCH = 'Bloca abajo y se levanta rápido.'
const NEW_WARM_UP = 'Trote suave y movilidad de hombros.'

async function openThursday(page: Page): Promise<void> {
  await day(page, THURSDAY)
    .getByRole('button', { name: new RegExp(`^${SESSION}`) })
    .click()
  await untilEditorShown(page)
}

async function goThroughInFullScreen(block: Locator): Promise<void> {
  await button(block, 'Ver la imagen a pantalla completa').tap()
  const view = block.page().getByRole('dialog', { name: 'Ejercicio a pantalla completa' })
  await expect(view.locator('h2 small')).toHaveText('Disposición inicial')
  for (const phase of PHASES) {
    await button(view, 'Imagen siguiente').tap()
    await expect(view.locator('h2 small')).toHaveText(phase)
    await expect(view.getByAltText(phase)).toBeInViewport()
  }
  await view.getByRole('textbox', { name: 'Fase 3 · Explicación' }).fill(ON_THE_PITCH)
  await expectAccessible(block.page())
  await button(view, 'Salir de la pantalla completa').tap()
}

/** A desktop has no full-screen view: the card has room for picture and text. */
async function goThroughInCard(block: Locator): Promise<void> {
  for (const phase of PHASES) {
    await button(block, 'Fase siguiente').click()
    await expect(block.getByLabel(`Explicación de la ${phase}`)).toBeVisible()
  }
  await block.getByLabel('Explicación de la Fase 3').fill(ON_THE_PITCH)
  await expectAccessible(block.page())
}

for (const [device, options] of Object.entries({ phone, desktop: {} }))
  test.describe(`on a ${device}`, () => {
    test.use(options)

    test('on the pitch a session is run and changed without a network, and nothing is lost', async ({
      page: firstPage,
      context,
      browser,
      site,
      cloud,
      planner,
      consoleErrors,
    }) => {
      consoleErrors.ignore(/ERR_INTERNET_DISCONNECTED|Could not reach/)
      let page = firstPage
      /** The names and texts of the sessions that have reached the cloud, and of their exercises. */
      const stored = () =>
        JSON.stringify([...cloud.under(`${planner.martaTree}/saved/`).values()], ['name', 'text', 'ph'])

      await test.step('the session is planned at home', async () => {
        writeGroups(cloud, planner.martaTree, TEAMS.slice(0, 1))
        // The planner fetches the code for reports when it has nothing else to do. The coach will need it offline.
        const reportCode = page.waitForResponse(/render-pages/, { timeout: 0 })
        await openCalendar(page, planner)
        await startInEmptySlot(page)
        await addWarmUp(page)
        await addSquats(page)
        await addShots(page)
        await save(page, SESSION)
        await leave(page)
        await expect.poll(stored).toContain('Doble tiro')
        await (await reportCode).finished()
      })

      await test.step('offline, the session opens from the calendar, with its pictures', async () => {
        await context.setOffline(true)
        await openThursday(page)
        await expect(blockCards(page)).toHaveCount(3)
        await expect(page.getByAltText('Lámina del ejercicio')).toBeVisible()
        await expect(page.locator('.phase-thumb img')).toHaveCount(4)
        await expectAccessible(page)
      })

      await test.step("the coach goes through an exercise's phases, and explains the last one", async () => {
        await (device === 'phone' ? goThroughInFullScreen : goThroughInCard)(blockCards(page).last())
      })

      await test.step('minutes are changed, the report has both changes, and the session is saved', async () => {
        await write(blockCards(page).last(), { minutes: 35 })
        await chooseOption(page, 'Generar informe PDF')
        await expect(button(page, 'Descargar PDF')).toBeEnabled({ timeout: 60_000 })
        await expectAccessible(page)
        const { text, pictures } = await readReport(await downloadReport(page))
        expect(text).toContain(ON_THE_PITCH)
        expect(text).toContain('60 min')
        expect(pictures).toBeGreaterThanOrEqual(5)
        await save(page)
        await answer(page, 'Sí, actualizar')
        await expectAccessible(page)
      })

      await test.step('the page is killed in the middle of another edit, which is recovered', async () => {
        await write(blockCards(page).first(), { text: NEW_WARM_UP })
        await page.waitForTimeout(1000)
        await kill(page)

        await keepFilesOnDevice(context, site)
        page = await context.newPage()
        await page.goto('')
        await untilPlannerShown(page)
        await expect(page.getByRole('dialog')).toContainText(`sin guardar del entrenamiento «${SESSION}»`)
        await expectAccessible(page)
        await answer(page, 'Recuperar')
        await expect(descriptionField(blockCards(page).first())).toHaveValue(NEW_WARM_UP)
        await expect(minutesField(page).last()).toHaveValue('35')
        await expect(page.locator('.phase-thumb img')).toHaveCount(4)
        await save(page)
        await answer(page, 'Sí, actualizar')
        await leave(page)
        await expectAccessible(page)
        // Without a network, nothing of this has reached the cloud.
        expect(stored()).not.toContain(ON_THE_PITCH)
      })

      await test.step('back online, a second device shows the same', async () => {
        await context.setOffline(false)
        await expect.poll(stored, { timeout: 60_000 }).toContain(NEW_WARM_UP)

        await using tablet = await browser.newContext()
        await connectToCloud(tablet, cloud.port)
        const other = await tablet.newPage()
        await openCalendar(other, planner)
        await openThursday(other)
        await expect(other.locator('.session-totals')).toContainText('60 min')
        await expect(descriptionField(blockCards(other).first())).toHaveValue(NEW_WARM_UP)
        await expect(other.getByAltText('Lámina del ejercicio')).toBeVisible()
        await expect(other.locator('.phase-thumb img')).toHaveCount(4)
        await button(other.locator('.phase-thumb'), 'Fase 3').click()
        await expect(other.getByLabel('Explicación de la Fase 3')).toHaveValue(ON_THE_PITCH)
      })
    })
  })
