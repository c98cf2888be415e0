import type { Locator } from '@playwright/test'
import { day, goToCalendar, periodTitle, stockCalendar } from '../calendar/calendar.ts'
import { button, field, goToTeams, openCard, TODAY, teamCard } from '../club/teams.ts'
import { addBlock, answer, openItem, startPick, untilEditorShown } from '../editing/editor.ts'
import { boardApp, openBoard, physicalEditor, placeOnBoard } from '../editing/frames.ts'
import { stepBack } from '../history.ts'
import { createFolder, openFolder, pressOn } from '../library/cards.ts'
import { card, openSettings } from '../library/stock.ts'
import { standInForShell } from '../native-shell.ts'
import { expect, type Page, phone, phoneSideways, test } from '../planner/planner.ts'

const img = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="400" height="200"/>')}`

const WAYS = [
  { name: "a desktop's browser", options: {}, isNative: false },
  { name: "a phone's browser", options: phone, isNative: false },
  { name: 'the hardware key', options: phone, isNative: true },
]

const heading = (page: Page, name: string) => page.getByRole('heading', { name }).first()

for (const { name, options, isNative } of WAYS)
  test.describe(`with ${name}`, () => {
    test.use(options)
    const isPhone = options === phone

    /** Presses "back" once, which must hide `closes` and leave or bring up `shows`. */
    async function back(page: Page, { closes, shows }: { closes?: Locator; shows: Locator }) {
      if (closes) await expect(closes).toBeVisible()
      if (isNative) await page.evaluate(() => shell.pressBack())
      else await stepBack(page)
      if (closes) await expect(closes).toBeHidden()
      await expect(shows).toBeVisible()
    }

    test.afterEach('the history keeps no entry for which "back" would do nothing', async ({ page }) => {
      await expect.poll(() => page.evaluate(() => history.state?.kl ?? 0)).toBe(0)
    })

    test.beforeEach(async ({ page, cloud, planner }) => {
      if (isNative) await standInForShell(page)
      const library = await stockCalendar(page, cloud, planner.martaTree)
      library.session('saques', 'Saques', {}, [{ name: 'Largo', type: 'principal', dur: 10, img }])
      await page.clock.setSystemTime(TODAY)
      await planner.enter(page)
    })

    test('back closes the board, the physical editor, the exercise picker and the calendar one by one', async ({
      page,
    }) => {
      const [editor, frame, dialog] = [
        page.locator('.editor-sheet'),
        page.locator('.embedded-app'),
        page.getByRole('dialog'),
      ]
      await goToCalendar(page)
      // Opens Tuesday: on a phone by the day's number, on a desktop by the alert about unprepared sessions.
      await (isPhone
        ? day(page, '2026-03-10').locator('b').first()
        : button(page, /sin preparar esta semana/)
      ).click()
      await expect(periodTitle(page)).toHaveText('Mar 10 mar')
      await button(page, '+ Próxima sesión').click()
      await answer(page, 'Nuevo entrenamiento')
      await untilEditorShown(page)

      // The board app asks coaches to hold their phones sideways.
      const sizeBefore = page.viewportSize()!
      const block = await addBlock(page, 'Parte principal', { text: 'Sin guardar.' })
      if (sizeBefore.width < sizeBefore.height) await page.setViewportSize(phoneSideways.viewport)
      const board = await openBoard(block.getByRole('button', { name: 'Dibujar pizarra' }))
      await placeOnBoard(page, 'Cono', [0, 8])
      await page.keyboard.press('Escape')
      const boardQuestion = boardApp(page).getByText('Vas a salir sin guardar')
      await board.locator('#bExport').click()
      await back(page, { closes: board.getByRole('dialog'), shows: frame })
      await back(page, { shows: boardQuestion })
      await back(page, { closes: boardQuestion, shows: frame })
      await back(page, { shows: boardQuestion })
      await board.getByRole('button', { name: 'Descartar' }).click()
      await expect(frame).toBeHidden()
      await page.setViewportSize(sizeBefore)

      const physical = await addBlock(page, 'Preparación física')
      await physical.getByRole('button', { name: 'Añadir lámina' }).click()
      await physicalEditor(page)
        .getByRole('tab', { name: /^Predeterminadas/ })
        .waitFor()
      await back(page, { closes: frame, shows: editor })

      await startPick(page)
      await back(page, { closes: page.locator('.kd'), shows: editor })

      const question = heading(page, 'Vas a salir sin guardar')
      await back(page, { shows: question })
      await back(page, { closes: dialog, shows: editor })
      await back(page, { shows: question })
      await answer(page, 'Descartar')
      await expect(periodTitle(page)).toHaveText('Mar 10 mar')
      await back(page, { shows: day(page, '2026-03-12') })
      await back(page, { closes: periodTitle(page), shows: card(page, 'Saques') })
    })

    test('back leads from the full screen, the report, the club and the backup to the list', async ({
      page,
    }) => {
      const list = card(page, 'Saques')
      const settings = button(page, /^Ajustes App/)

      await openItem(page, 'Saques')
      const editor = page.locator('.editor-sheet')
      if (isPhone) {
        await button(page, 'Ver la imagen a pantalla completa').click()
        await back(page, {
          closes: page.getByRole('dialog', { name: 'Ejercicio a pantalla completa' }),
          shows: editor,
        })
      }
      await back(page, { closes: editor, shows: list })

      await pressOn(page, 'Saques', 'Descargar informe')
      await button(page, 'Descargar PDF').click({ timeout: 60_000 })
      const preview = heading(page, 'Informe PDF')
      await back(page, { closes: heading(page, 'Descargar informe'), shows: preview })
      await back(page, { closes: preview, shows: list })

      await createFolder(page, 'Ideas')
      await openFolder(page, 'Ideas')
      await createFolder(page, 'Lluvia')
      await openFolder(page, 'Lluvia')
      await back(page, { closes: heading(page, 'Lluvia'), shows: heading(page, 'Ideas') })
      await back(page, { closes: page.locator('.folder-header'), shows: list })

      await goToTeams(page)
      await openCard(page, 'Juvenil')
      await field(page, 'Nombre').fill('Juvenil A')
      const discard = page.getByRole('dialog').getByRole('button', { name: 'Descartar' })
      await back(page, { shows: discard })
      await back(page, { closes: discard, shows: teamCard(page) })
      await back(page, { shows: discard })
      await discard.click()
      await back(page, { closes: settings, shows: list })

      await openSettings(page, 'Copia de seguridad')
      const exporting = button(page, 'Exportar').last()
      await exporting.click()
      const picked = button(page, /^Exportar \(/)
      await picked.click()
      await back(page, { closes: page.getByRole('dialog'), shows: picked })
      await back(page, { closes: picked, shows: exporting })
      await back(page, { shows: settings })
      await back(page, { closes: settings, shows: list })
    })
  })
