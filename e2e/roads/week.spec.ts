import { expectAccessible } from '../accessibility.ts'
import { day, goToCalendar } from '../calendar/calendar.ts'
import {
  addClubTeam,
  addMesocycle,
  addSlot,
  expectStep,
  finishSetup,
  openCard,
  saveCard,
  showCardTab,
  signUpWithClub,
  TODAY,
} from '../club/teams.ts'
import { blockCards, button, chooseOption, leave, nameField, openItem, save } from '../editing/editor.ts'
import { expect, phone, test } from '../harness.ts'
import { openFolder } from '../library/cards.ts'
import { card, goTo, listedNames } from '../library/stock.ts'
import { downloadReport, readReport } from '../report/pdf.ts'
import { field, openReview } from '../report/review.ts'
import { addShots, addSquats, addWarmUp, SESSION, startInEmptySlot, THURSDAY } from './thursday.ts'

const FOLDERS = ['Juvenil', '2025-26', '2ª vuelta']

for (const [device, options] of Object.entries({ phone, desktop: {} }))
  test.describe(`on a ${device}`, () => {
    test.use(options)

    test('a week’s work, from signing up to the printed sheet', async ({ page, cloud }) => {
      await page.clock.setSystemTime(TODAY)

      await test.step('a coach signs up with her crest, and sets up a field and a team', async () => {
        await signUpWithClub(page, cloud)
        await expectAccessible(page)
        await button(page, 'Siguiente').click()
        await page.getByRole('button', { name: 'Añadir campo' }).click()
        await field(page, 'Nombre').fill('Campo 1')
        await button(page, 'Guardar campo').click()
        await button(page, 'Siguiente').click()
        await expectStep(page, 'Organización')
        await addClubTeam(page, 'Juvenil')
        await finishSetup(page)
        await expect(page.locator('.kd img[src^="data:image"]:visible').first()).toBeVisible()
        await expectAccessible(page)
      })

      await test.step('the team gets mesocycles and a timetable', async () => {
        await goToCalendar(page)
        await button(page, 'Equipos y horarios').click()
        await openCard(page, 'Juvenil', 'Mesociclos')
        await addMesocycle(page, '2ª vuelta')
        await addMesocycle(page, 'Final de temporada')
        await expectAccessible(page)
        await showCardTab(page, 'Horarios')
        await addSlot(page, ['MAR', 'JUE'], '18:00', '19:30', '2ª vuelta')
        await expectAccessible(page)
        await saveCard(page)
        await button(page, '‹ Calendario').click()
        await expect(button(page, '+ Añadir entrenamiento')).toHaveCount(2)
        await expectAccessible(page)
      })

      await test.step('an empty slot starts a session that knows its team, day and mesocycle', async () => {
        await startInEmptySlot(page)
        await expect(page.getByLabel('Nombre del equipo')).toHaveValue('Juvenil')
        await expect(button(page, 'Fecha: 12 mar 2026')).toBeVisible()
        await expect(page.getByRole('combobox', { name: 'Hora' })).toHaveValue('18:00')
        await expect(button(page, 'Mesociclo: 2ª vuelta')).toBeVisible()
        await expectAccessible(page)
      })

      await test.step('a warm-up is written, and a physical exercise gets a ready-made sheet', async () => {
        await addWarmUp(page)
        await expect(nameField(await addSquats(page))).toHaveValue('Sentadilla')
      })

      await test.step('three phases are drawn, and "Auto" writes what they show', async () => {
        const shots = await addShots(page)
        await expect(shots.locator('.phase-thumb img')).toHaveCount(4)
        const review = await openReview(page)
        await expectAccessible(page)
        await button(review, 'Aplicar').click()
        await button(shots.locator('.phase-thumb'), 'Disposición inicial').click()
        await expect(field(shots, 'Disposición inicial')).toHaveValue(/El portero \(P1\).*Dos conos/)
        for (const [at, text] of [
          /L1 dispara a P1/,
          /pasa raso al compañero/,
          /compañero.*dispara/,
        ].entries()) {
          await button(shots.locator('.phase-thumb'), `Fase ${at + 1}`).click()
          await expect(shots.getByLabel(`Explicación de la Fase ${at + 1}`)).toHaveValue(text)
        }
        await expect(page.locator('.session-totals')).toContainText('50 min')
        await expectAccessible(page)
      })

      await test.step('the saved session is on its day, which lists the material needed in total', async () => {
        await save(page, SESSION)
        await leave(page)
        await expect(day(page, THURSDAY)).toContainText(/Preparada.*Tiros y rechaces 3 ejercicios/)
        await expectAccessible(page)
        // A day is opened by a tap on a phone, and by a double click on a desktop.
        await day(page, THURSDAY)
          .locator('.week-day-head')
          .click({ clickCount: device === 'phone' ? 1 : 2 })
        await expectAccessible(page)
        // The warm-up can use one of the two cones that the shots need, so two are enough.
        const material = page.locator('.summary-card', { hasText: 'Material del día' }).getByRole('listitem')
        await expect(material).toHaveText(['Aros 1', 'Balones 1', 'Conos 2'])
      })

      await test.step('its exercises and the session itself are filed in the team’s folders', async () => {
        await goTo(page, 'Ejercicios')
        for (const folder of FOLDERS) await openFolder(page, folder)
        for (const name of ['Movilidad con balón', 'Sentadilla', 'Doble tiro'])
          await expect(card(page, name)).toBeVisible()
        await expectAccessible(page)
        await goTo(page, 'Entrenamientos')
        for (const folder of FOLDERS) await openFolder(page, folder)
        await expect(listedNames(page)).toHaveText([SESSION])
        await expectAccessible(page)
      })

      await test.step('the report shows it all, pictures included', async () => {
        await openItem(page, SESSION)
        await expect(blockCards(page)).toHaveCount(3)
        await chooseOption(page, 'Generar informe PDF')
        await expect(button(page, 'Descargar PDF')).toBeEnabled({ timeout: 60_000 })
        await expectAccessible(page)
        const { text, pictures } = await readReport(await downloadReport(page))
        for (const heading of ['Juvenil', '2ª vuelta', '12/03/2026', '18:00', SESSION, '50 min'])
          expect(text).toContain(heading)
        expect(text).toMatch(
          /Movilidad con balón.*Trote suave.*Sentadilla.*Doble tiro.*L1 dispara a P1.*pasa raso/,
        )
        // The crest, the sheet and four boards.
        expect(pictures).toBeGreaterThanOrEqual(6)
      })
    })
  })
