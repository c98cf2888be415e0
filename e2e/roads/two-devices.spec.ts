import type { Locator } from '@playwright/test'
import type { LocalCloud } from '../../cloud/server.ts'
import {
  answer,
  button,
  day,
  goToCalendar,
  jumpTo,
  openCalendar,
  step,
  stockCalendar,
} from '../calendar/calendar.ts'
import { openCard, openClub, saveCard, showCardTab, storedTeams, tab, teamCard } from '../club/teams.ts'
import { placeCaret } from '../controls.ts'
import {
  addBlock,
  blockCards,
  descriptionField,
  expectSaved,
  leave,
  minutesField,
  openItem,
  save,
} from '../editing/editor.ts'
import { goTo, stock } from '../library/stock.ts'
import { expect, type Page, type Planner, phone, test } from '../planner/planner.ts'
import { expectToast } from '../toasts.ts'

/** Laptop and phone are open all day: each shows what the other has done, and undoes none of it. */

const caretOf = (field: Locator) => field.evaluate((field: HTMLInputElement) => field.selectionStart)

/** Opens the same team's calendar on all devices. */
async function planOn(devices: readonly Page[], planner: Planner, cloud: LocalCloud): Promise<void> {
  for (const page of devices) await stockCalendar(page, cloud, planner.martaTree)
  for (const page of devices) {
    await openCalendar(page, planner)
    await jumpTo(page, 'juvenil')
  }
}

test('two devices that stay open show each other’s work, and keep it', async ({
  page: laptop,
  newDevice,
  planner,
  cloud,
}) => {
  const mobile = await newDevice()
  const tree = planner.martaTree
  cloud.write(`${tree}/opts/eqclub`, { v: 1, t: 1, eq: [{ id: 't0', n: 'Alevín', m: '', k: 2 }], igual: {} })
  await planOn([laptop, mobile], planner, cloud)

  await test.step('a session removed on one device disappears on the other, and both objectives are kept', async () => {
    const objective = (page: Page) => page.getByRole('textbox', { name: 'Objetivo de la semana' })
    await objective(laptop).fill('Salidas por al')
    await button(mobile, 'Quitar «Centros y blocaje alto» de este día').click()
    await objective(mobile).fill('Caídas')
    await objective(mobile).blur()
    await expect(button(laptop, 'Quitar «Centros y blocaje alto» de este día')).toHaveCount(0)
    await expect.poll(() => cloud.read(`${tree}/wk/Juvenil|2026-03-09`)?.goal).toBe('Caídas')
    await expect(objective(laptop)).toHaveValue('Salidas por al')
    await objective(laptop).pressSequentially('to')
    await placeCaret(objective(mobile), 0)
    await objective(laptop).blur()
    await expect(objective(mobile)).toHaveValue('Caídas\nSalidas por alto')
    expect(await caretOf(objective(mobile))).toBe(0)
  })

  await test.step('a session that is open on both shows what either has saved', async () => {
    for (const page of [laptop, mobile]) {
      await goTo(page, 'Entrenamientos')
      await openItem(page, 'Juego de pies')
    }
    const name = laptop.getByLabel('Nombre de la sesión')
    await placeCaret(name, 0)
    await addBlock(mobile, 'Vuelta a la calma', { name: 'Estiramientos', minutes: 10 })
    await mobile.getByLabel('Nombre de la sesión').fill('Pies y calma')
    await save(mobile)
    await expect(blockCards(laptop)).toHaveCount(2)
    await expect(name).toHaveValue('Pies y calma')
    expect(await caretOf(name)).toBe(0)
    await expectSaved(laptop)

    await minutesField(blockCards(laptop).first()).fill('25')
    await minutesField(blockCards(mobile).last()).fill('15')
    await save(mobile)
    await expect(minutesField(blockCards(laptop).last())).toHaveValue('15')
    await save(laptop)
    await expect(minutesField(blockCards(mobile).first())).toHaveValue('25')
    expect(cloud.read(`${tree}/saved/pies`)).toMatchObject({ title: 'Pies y calma', count: 2, total: 40 })
    for (const page of [laptop, mobile]) await leave(page)
  })

  await test.step('people added to the staff on either device are kept', async () => {
    for (const page of [laptop, mobile]) {
      await goToCalendar(page)
      await openClub(page, 'Cuerpo técnico')
    }
    const addPerson = async (page: Page, name: string) => {
      await button(page, '+ Añadir persona').click()
      await page.getByRole('textbox', { name: 'Nombre', exact: true }).fill(name)
      await button(page, 'Guardar persona').click()
    }
    await button(laptop, '+ Añadir persona').click()
    const news = laptop.evaluate(
      () =>
        new Promise<void>(heard => addEventListener('velmar-cloud-synced', () => heard(), { once: true })),
    )
    await addPerson(mobile, 'Jon')
    // Until the laptop has heard of Jon, it would add Eva to a list without him.
    await news
    await laptop.getByRole('textbox', { name: 'Nombre', exact: true }).fill('Eva')
    await button(laptop, 'Guardar persona').click()
    for (const page of [laptop, mobile])
      for (const name of ['Eva', 'Jon']) await expect(button(page, `Editar a ${name}`)).toBeVisible()
    // An open card without changes closes when another device deletes its person.
    await button(laptop, 'Editar a Jon').click()
    await button(mobile, 'Quitar a Jon').click()
    await expect(button(laptop, 'Editar a Eva')).toBeVisible()
    await tab(laptop, 'Identidad').click()
  })

  await test.step('the unchanged form of a mesocycle shows what the other device has saved', async () => {
    for (const page of [laptop, mobile]) {
      await tab(page, 'Organización').click()
      await openCard(page, 'Juvenil', 'Mesociclos')
      await button(page, 'Editar 2ª vuelta').click()
    }
    const name = (page: Page) => page.getByRole('textbox', { name: 'Nombre del mesociclo' })
    await name(mobile).fill('Tramo final')
    await button(mobile, 'Guardar mesociclo').click()
    await saveCard(mobile)
    await expect(name(laptop)).toHaveValue('Tramo final')
    await button(laptop, 'Cancelar').click()
    await showCardTab(laptop, 'Datos')
    await button(laptop, 'Más porteros').click()
    await saveCard(laptop)
    await expect
      .poll(() => storedTeams(cloud, tree)[0])
      .toMatchObject({ p: '4', ms: [{ n: '1ª vuelta' }, { n: 'Tramo final' }] })
  })
})

test('a renamed team keeps what another device has open for it, even if another team takes its old name', async ({
  page: laptop,
  newDevice,
  planner,
  cloud,
}) => {
  const mobile = await newDevice()
  const tree = planner.martaTree
  await planOn([laptop, mobile], planner, cloud)
  await step(mobile, 'Siguiente')
  await button(day(mobile, '2026-03-16'), '+ Añadir entrenamiento').click()
  await answer(mobile, 'Nuevo entrenamiento')
  await addBlock(mobile, 'Parte principal', { minutes: 20 })

  await openClub(laptop, 'Organización')
  for (const [team, next] of [
    ['Juvenil', 'Sénior'],
    ['Cadete', 'Juvenil'],
  ] as const) {
    await openCard(laptop, team)
    await teamCard(laptop).getByLabel('Nombre').fill(next)
    await saveCard(laptop)
  }
  await expect(mobile.getByLabel('Nombre del equipo')).toHaveValue('Sénior')
  await save(mobile, 'Del campo')
  const places = () => [...cloud.under(`${tree}/cal/`).values()]
  await expect.poll(() => places().find(({ date }) => date === '2026-03-16')?.team).toBe('Sénior')

  await goToCalendar(laptop)
  const objective = laptop.getByRole('textbox', { name: 'Objetivo de la semana' })
  await objective.fill('Salidas')
  await objective.blur()
  await expect.poll(() => cloud.read(`${tree}/wk/Sénior|2026-03-09`)?.goal).toBe('Salidas')

  // While the phone chooses a prepared session for a day, the team is renamed.
  await leave(mobile)
  await button(day(mobile, '2026-03-19'), '+ Añadir entrenamiento').click()
  await answer(mobile, 'Uno ya preparado')
  await openClub(laptop, 'Organización')
  await openCard(laptop, 'Sénior')
  await teamCard(laptop).getByLabel('Nombre').fill('Primer equipo')
  await saveCard(laptop)
  await expect(mobile.locator('.pick-banner')).toContainText('Primer equipo')
})

test('answering a question that stood open overwrites nothing that another device has saved meanwhile', async ({
  page: laptop,
  newDevice,
  planner,
  cloud,
}) => {
  const mobile = await newDevice(phone)
  const rondo = { name: 'Rondo', type: 'principal', dur: 20, text: 'Dos toques.' }
  for (const page of [laptop, mobile]) {
    const library = await stock(page, cloud, planner.martaTree)
    library.exercise('x1', 'Rondo', rondo)
    for (const [id, date] of [
      ['Martes', '2026-03-10'],
      ['Jueves', '2026-03-12'],
    ] as const) {
      library.session(id, id, {}, [{ ...rondo, xid: 'x1' }])
      library.place(id, date, 'Juvenil')
    }
    await planner.enter(page)
  }
  const textOf = (path: string) => cloud.read(`${planner.martaTree}/${path}`)?.text
  const rewrite = async (page: Page, text: string) => {
    await descriptionField(page).fill(text)
    await button(page.locator('.keb'), 'Guardar').click()
  }

  await goTo(laptop, 'Ejercicios')
  await openItem(laptop, 'Rondo')
  await rewrite(laptop, 'Tres toques.')
  await expect(laptop.getByRole('checkbox', { name: 'Juvenil, 12/03/2026' })).toBeChecked()
  await openItem(mobile, 'Jueves')
  await rewrite(mobile, 'Con dos porteros.')
  await answer(mobile, 'No, solo esta sesión')
  await answer(laptop, 'Actualizar')
  await expectToast(laptop, '⚠ Sin tocar, porque ha cambiado mientras tanto: Jueves.')
  expect(textOf('saved/Martes/blocks/b0')).toBe('Tres toques.')
  expect(textOf('saved/Jueves/blocks/b0')).toBe('Con dos porteros.')
  await leave(laptop)

  await goTo(laptop, 'Entrenamientos')
  await openItem(laptop, 'Martes')
  await rewrite(laptop, 'Solo el martes.')
  await laptop.getByRole('checkbox', { name: 'Rondo' }).waitFor()
  await leave(mobile)
  await goTo(mobile, 'Ejercicios')
  await openItem(mobile, 'Rondo')
  await rewrite(mobile, 'Mejorado.')
  await answer(mobile, 'Ahora no')
  await answer(laptop, 'Sí, actualizar')
  await expectToast(laptop, '⚠ Sin tocar, porque ha cambiado mientras tanto: Rondo.')
  expect(textOf('exb/x1')).toBe('Mejorado.')
})

test('what is read and written on the phone stays in its place while the laptop changes what is above', async ({
  page: laptop,
  newDevice,
  planner,
  cloud,
  consoleErrors,
}) => {
  // Both devices correct the session's totals at once: the later write is refused, and tried again.
  consoleErrors.ignore(/status of 400/)
  const mobile = await newDevice(phone)
  for (const page of [laptop, mobile]) {
    const library = await stock(page, cloud, planner.martaTree)
    library.session('lunes', 'Lunes', {}, [
      { name: 'Fuerza', type: 'fisico', dur: 10 },
      { name: 'Blocaje', type: 'principal', dur: 10, dmode: 'steps', text: 'Sale.\nBloca.\nSaca.' },
    ])
    await planner.enter(page)
    await openItem(page, 'Lunes')
  }
  // Makes the browser behave like Safari, which doesn't keep the page in its place when something above grows.
  await mobile.addStyleTag({ content: '* { overflow-anchor: none !important }' })
  const session = `${planner.martaTree}/saved/lunes`
  function addElsewhere(id: string, block: object) {
    cloud.write(`${session}/blocks/${id}`, { type: 'calentamiento', dur: 5, ...block })
    cloud.write(session, { ...cloud.read(session), savedAt: Date.now() })
  }
  // The session's heading is in sight, and stays there.
  addElsewhere('trote', { name: 'Trote', ord: -2 })
  await expect(blockCards(mobile)).toHaveCount(3)
  expect(await mobile.evaluate(() => scrollY)).toBe(0)

  const last = blockCards(mobile).last()
  const top = async (thing: Locator) => Math.round((await thing.boundingBox())!.y)
  await last.evaluate(card => card.scrollIntoView())
  const read = await top(last)
  // This exercise has a picture, which has no height until it is loaded.
  const img = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="400" height="300"/>')}`
  addElsewhere('nuevo', { name: 'Movilidad', img, ord: -3 })
  await expect(blockCards(mobile)).toHaveCount(4)
  await expect
    .poll(() =>
      blockCards(mobile)
        .first()
        .locator('img')
        .evaluate(img => img.clientHeight),
    )
    .toBeGreaterThan(50)
  expect(await top(last)).toBe(read)

  const step = (number: number) => mobile.getByRole('textbox', { name: `Paso ${number}` })
  await step(2).tap()
  await placeCaret(step(2))
  const written = await top(step(2))
  await button(laptop, 'Quitar paso 1').click()
  await save(laptop)
  await expect(step(3)).toHaveCount(0)
  await mobile.keyboard.type(' Cae.')
  await expect(step(1)).toHaveValue('Bloca. Cae.')
  expect(await top(step(1))).toBe(written)
})
