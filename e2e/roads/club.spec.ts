import { expectAccessible } from '../accessibility.ts'
import { day, goToCalendar, showView, step, TEAMS } from '../calendar/calendar.ts'
import {
  answer,
  button,
  field,
  goToTeams,
  goToView,
  openCard,
  saveCard,
  storedSeasons,
  storedTeams,
  TODAY,
  writeClub,
} from '../club/teams.ts'
import { addBlock, descriptionField, leave, openItem, save, untilEditorShown } from '../editing/editor.ts'
import { folderNames, openFolder, pressOn } from '../library/cards.ts'
import { card, goTo, openSettings } from '../library/stock.ts'
import { expect, fromProfileMenu, type Page, phone, test, untilPlannerShown } from '../planner/planner.ts'

const THURSDAY = '2026-03-12'
const SESSION = 'Tiros y rechaces'

async function enterAs(page: Page, name: string): Promise<void> {
  await fromProfileMenu(page, `Entrar como ${name}`)
  await typePin(page, name)
}

async function typePin(page: Page, name: string): Promise<void> {
  await page.getByRole('dialog').waitFor()
  await page.keyboard.type('0042')
  await expect(page.getByRole('button', { name: new RegExp(`^Perfil: ${name}`) })).toBeVisible()
  await untilPlannerShown(page)
}

async function openMesocycle(page: Page, list: string, team: string): Promise<void> {
  // Leaves the list first: on a phone, pressing the entry of the list that is shown would open its folders instead.
  await goTo(page, 'Configuración')
  await goTo(page, list)
  for (const folder of [team, '2025-26', '2ª vuelta']) await openFolder(page, folder)
}

for (const [device, options] of Object.entries({ phone, desktop: {} }))
  test.describe(`on a ${device}`, () => {
    test.use(options)

    test('an administrator gives a coach a team and looks at his work, and a new season begins', async ({
      page,
      planner,
      cloud,
    }) => {
      const { martaTree, luisTree } = planner
      writeClub(cloud, planner)
      cloud.write(`${martaTree}/opts/equipos`, {
        v: 1,
        t: 1,
        eq: [{ ...TEAMS[0], id: 'own0', of: 't0' }],
        gr: [],
        ap: [],
      })
      await page.clock.setSystemTime(TODAY)
      await planner.enter(page)

      await test.step('the administrator gives the coach a team', async () => {
        await openSettings(page, 'Gestión de Usuarios')
        await expectAccessible(page)
        await button(page, /Luis Vega Entrenador/).click()
        await page.getByRole('dialog').getByText('Juvenil', { exact: true }).click()
        await expectAccessible(page)
        await answer(page, 'Guardar')
        await expect(button(page, /Luis Vega.*Juvenil/)).toBeVisible()
      })

      await test.step('the coach finds the team with its timetable, and plans a session', async () => {
        await enterAs(page, 'Luis Vega')
        await goToCalendar(page)
        await expect(day(page, THURSDAY)).toContainText(/18:30–20:00.*Juvenil/)
        await day(page, THURSDAY).getByRole('button', { name: '+ Añadir entrenamiento' }).click()
        await answer(page, 'Nuevo entrenamiento')
        await untilEditorShown(page)
        await addBlock(page, 'Parte principal', { name: 'Rechaces', minutes: 25, text: 'Raso.' })
        await save(page, SESSION)
        await leave(page)
        await expect(day(page, THURSDAY)).toContainText(SESSION)
        await expectAccessible(page)
      })

      await test.step('the administrator sees the coach’s data, which stay apart from her own', async () => {
        await enterAs(page, 'Marta Ruiz')
        await fromProfileMenu(page, 'Ver datos de Luis Vega')
        await expect(page.getByText('Viendo y editando a Luis Vega')).toBeAttached()
        await untilPlannerShown(page)
        await openMesocycle(page, 'Entrenamientos', 'Juvenil')
        await expect(card(page, SESSION)).toBeVisible()
        await expectAccessible(page)
        await fromProfileMenu(page, 'Volver')
        await untilPlannerShown(page)
        await goToCalendar(page)
        await expect(day(page, THURSDAY)).toContainText('Añadir entrenamiento')
        expect(cloud.under(`${martaTree}/saved/`).size).toBe(0)
      })

      await test.step('a guest can see the coach’s work, and change nothing', async () => {
        await enterAs(page, 'Ana Gil')
        const before = structuredClone([cloud.under(`${luisTree}/`), cloud.under(`${martaTree}/`)])
        const expectReadOnly = async () => {
          await expect(
            page.getByRole('button', {
              name: /Nuevo E|Nueva (sub)?carpeta|Añadir|Próxima sesión|Guardar|Eliminar|Quitar de este/,
              disabled: false,
            }),
          ).toHaveCount(0)
          await expect(page.locator(':is(input:not([type=search]), textarea):read-write')).toHaveCount(0)
        }
        for (const [list, item] of [
          ['Entrenamientos', SESSION],
          ['Ejercicios', 'Rechaces'],
        ] as const) {
          await openMesocycle(page, list, 'Juvenil')
          await expectReadOnly()
          await pressOn(page, item, 'Marcar como favorito')
          await openItem(page, item)
          await expect(descriptionField(page)).toHaveValue('Raso.')
          await expectReadOnly()
          await expectAccessible(page)
          await leave(page)
        }
        await goToView(page, 'Favoritos')
        await pressOn(page, SESSION, 'Descargar informe')
        await expect(page.getByRole('img', { name: 'Página 1' })).toBeVisible({ timeout: 60_000 })
        await answer(page, 'Volver')
        await expectReadOnly()
        await goToCalendar(page)
        await expect(day(page, THURSDAY)).toContainText(SESSION)
        for (const view of ['Día', 'Mes', 'Semana'] as const) {
          await showView(page, view)
          await expectReadOnly()
        }
        await goToView(page, 'Configuración')
        await expect(button(page, /^Mi perfil/)).toBeVisible()
        await expect(button(page, /^(Club|Gestión de Usuarios|Copia de seguridad|Papelera)/)).toHaveCount(0)
        await expectAccessible(page)
        for (const section of ['Mi perfil', 'Ajustes App', 'Ayuda']) await openSettings(page, section)
        // Changing the profile sends all writes that still wait.
        await fromProfileMenu(page, 'Salir')
        await button(page, /Luis Vega/).waitFor()
        expect([cloud.under(`${luisTree}/`), cloud.under(`${martaTree}/`)]).toEqual(before)
      })

      await test.step('a renamed team keeps its folders, days, notes and archive', async () => {
        cloud.write(`${luisTree}/wk/dn|Juvenil|${THURSDAY}`, { goal: 'Llevar petos' })
        cloud.write(`${luisTree}/opts/temporadas`, {
          v: 1,
          t: 1,
          eq: { Juvenil: [{ t: '2024-25' }] },
          av: {},
        })
        await button(page, /Luis Vega/).click()
        await typePin(page, 'Luis Vega')
        await goToTeams(page)
        await openCard(page, 'Juvenil')
        await field(page, 'Nombre').fill('Juvenil A')
        await expectAccessible(page)
        await saveCard(page)
        await expect.poll(() => storedSeasons(cloud, luisTree)).toEqual({ 'Juvenil A': ['2024-25'] })
        await expect
          .poll(() => cloud.read(`${luisTree}/wk/dn|Juvenil A|${THURSDAY}`)?.goal)
          .toBe('Llevar petos')
        await goTo(page, 'Entrenamientos')
        await expect(folderNames(page)).toHaveText(['Juvenil A'])
        await goToCalendar(page)
        await expect(day(page, THURSDAY)).toContainText(new RegExp(`Juvenil A.*${SESSION}`))
        expect(storedTeams(cloud, martaTree)[0]).toMatchObject({ n: 'Juvenil' })
      })

      await test.step('the next season begins, and the last one stays in the archive and in its folders', async () => {
        await goTo(page, 'Entrenamientos')
        await page.clock.setSystemTime(new Date('2026-09-08T10:00:00+02:00'))
        await goToView(page, 'Calendario')
        await expectAccessible(page)
        await answer(page, 'Empezar nueva temporada')
        await answer(page, 'Crear temporada')
        await expect
          .poll(() => storedSeasons(cloud, luisTree)['Juvenil A']?.toSorted())
          .toEqual(['2024-25', '2025-26'])
        await goToCalendar(page)
        await step(page, 'Siguiente')
        await expect(day(page, '2026-09-17')).toContainText(/18:30–20:00.*Juvenil A/)
        await openMesocycle(page, 'Entrenamientos', 'Juvenil A')
        await expect(card(page, SESSION)).toBeVisible()
      })
    })
  })
