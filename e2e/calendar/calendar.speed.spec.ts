import type { Locator } from '@playwright/test'
import type { LocalCloud } from '../../cloud/server.ts'
import { addDays } from '../../planner/core/time/dates.ts'
import { fullTeam } from '../club/teams.ts'
import { stock } from '../library/stock.ts'
import { expect, type Page, type Planner, test } from '../planner/planner.ts'
import { expectUnder, expectUsuallyUnder } from '../speed.ts'
import { expectToast } from '../toasts.ts'
import { workOf, workUntilShown } from '../work.ts'
import { button, openCalendar, showView } from './calendar.ts'

const TEAMS = Array.from({ length: 16 }, (_, k) => fullTeam(k))

/** Stores sixteen full teams and 2,000 sessions. Returns a function that puts sessions on days of the season. */
async function stockToTheLimits(page: Page, cloud: LocalCloud, { martaTree }: Planner, teams = TEAMS) {
  const eq = teams.slice(0, 8).map(team => ({ ...team, of: `t${team.k}` }))
  cloud.write(`${martaTree}/opts/eqclub`, {
    v: 1,
    t: 1,
    eq: eq.map(({ of, n, k }) => ({ id: of, n, k })),
    igual: {},
  })
  cloud.write(`${martaTree}/opts/equipos`, { v: 1, t: 1, eq, gr: teams.slice(8), ap: [] })
  const library = await stock(page, cloud, martaTree)
  for (let i = 0; i < 2000; i++)
    library.session(`s${i}`, `Sesión ${i}`, {
      total: 60,
      cats: [`Tema ${i % 12}`],
      matl: { [`Material ${i % 20}`]: 4 },
    })
  return (from: number, to: number) => {
    for (let i = from; i < to; i++)
      library.place(`s${i % 2000}`, addDays('2025-07-01', i % 365), TEAMS[i % 16]!.n)
  }
}

/**
 * Opens the calendar again and waits until the page has nothing left to do. After reading thousands of documents, the
 * database's client compares them for some seconds, which must not be measured as work of the next step.
 */
async function reopen(page: Page): Promise<void> {
  await page.reload()
  await button(page.getByRole('navigation'), 'Calendario').click()
  await page.locator('.week-grid').waitFor()
  await page.locator('.period-loading').waitFor({ state: 'detached' })
  const workInASecond = () => workOf(page, () => page.waitForTimeout(1000))
  await expect.poll(workInASecond, { timeout: 60_000 }).toBeLessThan(30)
}

/** How many milliseconds the page works on a press. The button is found beforehand: that is the test tool's work. */
async function workOfPress(target: Locator): Promise<number> {
  const element = await target.elementHandle()
  return workUntilShown(target.page(), () => element!.evaluate(pressed => (pressed as HTMLElement).click()))
}

/** The average work of a step back by a month, with the summary open. Each month is shown for the first time. */
async function workPerMonth(page: Page): Promise<number> {
  await showView(page, 'Mes')
  await button(page, 'Mostrar u ocultar el resumen').click()
  await page.locator('.hero-card').waitFor()
  const back = page.locator('.period-header [aria-label=Anterior]')
  // The open summary rests 8 pixels below the window's top.
  await expect.poll(async () => Math.round((await page.locator('.summary-sheet').boundingBox())!.y)).toBe(8)
  let work = 0
  for (let month = 0; month < 6; month++) work += await workOfPress(back)
  return work / 6
}

test('with 5,000 placed sessions, changing the month and typing in the search stay quick', async ({
  page,
  cloud,
  planner,
}) => {
  test.setTimeout(400_000)
  await openCalendar(page, planner)
  const place = await stockToTheLimits(page, cloud, planner)
  place(0, 500)
  await reopen(page)
  const withFew = await workPerMonth(page)

  place(500, 5000)
  await reopen(page)
  await page.locator('.placed-session').nth(60).waitFor()
  const withAll = await workPerMonth(page)
  expectUnder('stepping the month', withAll, 300)
  expectUnder('5,000 placements against 500', withAll / withFew, 1.5, 'times')

  await page.getByRole('searchbox').fill('sesion 19')
  await page.locator('.calendar-search').waitFor()
  await expectUsuallyUnder(async () => {
    const work = await workUntilShown(page, () => page.keyboard.press('x'))
    await page.keyboard.press('Backspace')
    return [['a key in the search', work, 50]]
  })
})

test('searching two hundred days without a free slot is quick', async ({ page, cloud, planner }) => {
  test.setTimeout(400_000)
  // No slot may be free on the days that are searched, which lie in the season (its end is `tb`). On these days, each team
  // has at most one slot a week, on Mondays: its others belong to a past mesocycle. The sessions below fill the Mondays.
  const teams = TEAMS.map(team => ({
    ...team,
    tb: '2026-12-31',
    s: team.s.map((slot, j) => (j === 56 ? { ...slot, d: [0] } : { ...slot, m: ['m0'] })),
  }))
  await openCalendar(page, planner)
  await stockToTheLimits(page, cloud, planner, teams)
  for (let i = 0; i < 5000; i++) {
    const date = addDays('2026-03-16', 7 * (i % 31))
    cloud.write(`${planner.martaTree}/cal/p${i}`, { tid: `s${i % 2000}`, date, team: teams[i % 16]!.n })
  }
  await reopen(page)
  expectUnder(
    '"+ Próxima sesión" with nothing free',
    await workOfPress(button(page, '+ Próxima sesión')),
    200,
  )
  await expectToast(page, 'No hay sesiones sin preparar en los próximos meses')
})
