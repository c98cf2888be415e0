import type { Locator } from '@playwright/test'
import type { LocalCloud } from '../../cloud/server.ts'
import { CADETE, JUVENIL, slot, TODAY, writeGroups } from '../club/teams.ts'
import { button } from '../controls.ts'
import { goTo, stock } from '../library/stock.ts'
import { expect, type Page, type Planner } from '../planner/planner.ts'
import { sendTouch } from '../touch.ts'

/** Steps that the tests of the calendar share. For them, today is Tuesday, 10 March 2026. */

export const TEAMS = [
  { ...JUVENIL, k: 0, s: [slot([0, 3], '18:30', '20:00', 'Campo 2')] },
  { ...CADETE, k: 1, s: [slot([1, 3], '17:30', '18:45', 'Campo 1')] },
]

/**
 * Stores four sessions, and two teams with two slots a week each. This week, two of the slots have a session, and Saturday
 * has one outside the timetable.
 */
export async function stockCalendar(page: Page, cloud: LocalCloud, tree: string, teams: object[] = TEAMS) {
  writeGroups(cloud, tree, teams)
  const library = await stock(page, cloud, tree)
  const figures = (count: number, total: number, cats: string[], matl: object) => ({
    count,
    total,
    cats,
    matl,
  })
  library.session('centros', 'Centros y blocaje alto', figures(6, 75, ['Técnica'], { Conos: 8, Balones: 10 }))
  library.session(
    'caidas',
    'Caídas laterales',
    figures(5, 70, ['Técnica', 'Físico'], { Conos: 4, Vallas: 6 }),
  )
  library.session('partido', 'Activación de partido', figures(3, 25, ['Táctica'], { Petos: 3 }))
  // An earlier version of the app has saved this session: its material is only in its blocks, not in its summary.
  library.session('pies', 'Juego de pies', { total: 40 }, [
    { name: 'Rondo de salida', type: 'principal', dur: 40, mats: [{ name: 'Picas', n: 5 }] },
  ])
  const place = (id: string, tid: string, date: string, team: string, more: object = {}) =>
    cloud.write(`${tree}/cal/${id}`, { tid, date, team, ...more })
  place('monday', 'centros', '2026-03-09', 'Juvenil', { sj: 0, ses: '2025-26', mes: '2ª vuelta' })
  place('thursday', 'caidas', '2026-03-12', 'Juvenil', { sj: 0 })
  place('saturday', 'partido', '2026-03-14', 'Juvenil', { extra: true })
  return { ...library, place }
}

export async function openCalendar(
  page: Page,
  planner: Planner,
  who?: 'marta' | 'luis' | 'ana',
): Promise<void> {
  await page.clock.setSystemTime(TODAY)
  await planner.enter(page, who)
  await goToCalendar(page)
}

export async function goToCalendar(page: Page): Promise<void> {
  await goTo(page, 'Calendario')
  await expect(page.getByRole('status', { name: 'Cargando datos del calendario' })).toHaveCount(0)
}

export { button }

export function day(page: Page, date: string): Locator {
  return page.locator(`[data-dd="${date}"]`)
}

export function periodTitle(page: Page): Locator {
  return page.locator('.period-header .period-title')
}

export async function showView(page: Page, view: 'Día' | 'Semana' | 'Mes'): Promise<void> {
  await button(page.getByRole('group', { name: 'Vista' }), view).click()
}

export async function step(page: Page, to: 'Anterior' | 'Siguiente' | 'Hoy'): Promise<void> {
  await button(page.locator('.period-header'), to).click()
}

/** Searches for a team, a session or a date, and goes to the first suggestion. */
export async function jumpTo(page: Page, query: string): Promise<void> {
  await page.getByRole('searchbox').fill(query)
  await page.keyboard.press('Enter')
  await untilUncovered(page)
}

export async function answer(page: Page, name: string | RegExp): Promise<void> {
  await button(page.getByRole('dialog'), name).click()
}

/** Waits until no dialog or menu is open any longer: only then does the page take gestures. */
export async function untilUncovered(page: Page): Promise<void> {
  await expect(page.locator('.menu-abierto')).toHaveCount(0)
}

/** Waits until the month's page has scrolled to its grid: before that, a pressed day would move away from the pointer. */
async function untilAtRest(page: Page): Promise<void> {
  const isMoving = () =>
    page.evaluate(async () => {
      const before = scrollY
      await new Promise(resolve => setTimeout(resolve, 300))
      return scrollY !== before
    })
  await expect.poll(isMoving).toBe(false)
}

/** Holds the mouse down on a day's number until the day's menu opens. */
export async function openDayMenu(page: Page, date: string): Promise<Locator> {
  await untilUncovered(page)
  const heading = day(page, date).locator('b').first()
  await heading.scrollIntoViewIfNeeded()
  await untilAtRest(page)
  await heading.hover()
  await page.mouse.down()
  const menu = page.locator('.day-menu')
  await menu.waitFor()
  await page.mouse.up()
  return menu
}

/** Moves a finger across the screen and lifts it. */
export async function drag(
  page: Page,
  from: { x: number; y: number },
  dx: number,
  dy: number,
): Promise<void> {
  await sendTouch(page, 'touchStart', [from])
  for (const part of [0.5, 1])
    await sendTouch(page, 'touchMove', [{ x: from.x + part * dx, y: from.y + part * dy }])
  await sendTouch(page, 'touchEnd', [])
}

/** The sessions that the cloud has on calendar days, each as its date and id, sorted. */
export function storedPlaces(cloud: LocalCloud, tree: string): string[] {
  return [...cloud.under(`${tree}/cal/`).values()].map(({ date, tid }) => `${date} ${tid}`).sort()
}
