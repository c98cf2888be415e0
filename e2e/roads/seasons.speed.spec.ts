import type { Locator } from '@playwright/test'
import { button, showView } from '../calendar/calendar.ts'
import { field, fullTeam, goToView, openClub, TODAY, writeClub } from '../club/teams.ts'
import { descriptionField, leave, openItem } from '../editing/editor.ts'
import { stockYears } from '../library/years.ts'
import { expect, type Page, phone, test } from '../planner/planner.ts'
import { expectUsuallyUnder, median } from '../speed.ts'
import { workOf } from '../work.ts'

/** A mid-range phone takes four times as long as the computer that runs the tests. */
const SLOWDOWN = 4
const AT_ONCE_MS = 100
const CHANGE_OF_VIEW_MS = 400
/** For showing another week or month: the browser needs half of it to lay out and paint the days. */
const OTHER_DAYS_MS = 130
/** "Ordenar" waits this long before it opens its menu: a second tap would reset the order instead. */
const SECOND_TAP_MS = 250

const TEAMS = Array.from({ length: 8 }, (_, k) => ({ ...fullTeam(k), of: `t${k}` }))
const BLOCKS = ['calentamiento', 'fisico', 'principal', 'principal', 'principal', 'calma'].map(type => ({
  type,
  name: 'Blocaje y caída',
  dur: 10,
  text: 'El portero bloca el balón, cae de lado y se levanta para el siguiente. '.repeat(6),
}))

/** Moves only the date: `page.clock` would also replace `requestAnimationFrame`, which the measurements wait for. */
function moveDate(by: number) {
  const { now } = Date
  Date.now = () => now() + by
  globalThis.Date = new Proxy(Date, {
    construct: (Real, parts) => Reflect.construct(Real, parts.length ? parts : [Date.now()]),
  })
}

/** Waits until the page rests: work left by one step must not count for the next. */
async function untilIdle(page: Page): Promise<void> {
  const work = () => workOf(page, () => page.waitForTimeout(400))
  await expect.poll(work, { timeout: 90_000, intervals: [0] }).toBeLessThan(8)
}

/** Measures the time from the next key press or click until the page has changed, contains `shown` and is painted. */
function timeNextInput(shown: string) {
  const painted = new Promise<number>(resolve => {
    const begin = ({ timeStamp }: Event) => {
      const changes = new MutationObserver(() => {
        if (!document.querySelector(shown)) return
        changes.disconnect()
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - timeStamp)))
      })
      changes.observe(document.body, {
        childList: true,
        subtree: true,
        characterData: true,
        attributes: true,
      })
    }
    for (const type of ['keydown', 'click'])
      document.addEventListener(type, begin, { capture: true, once: true })
  })
  return { painted }
}

async function waitAfter(page: Page, input: () => Promise<unknown>, shown = 'body'): Promise<number> {
  await untilIdle(page)
  const next = await page.evaluateHandle(timeNextInput, shown)
  const tools = await page.context().newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  await input()
  const wait = await next.evaluate(({ painted }) => painted)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  await tools.detach()
  return wait
}

/** How long the page takes to answer a press. The button is found beforehand: that is the test tool's work. */
async function waitAfterPress(target: Locator, shown: string): Promise<number> {
  const element = await target.elementHandle()
  const click = () => element!.evaluate(pressed => (pressed as HTMLElement).click())
  return waitAfter(target.page(), click, shown)
}

/** The median wait for a key, while a word is typed and deleted again. */
async function waitAfterKey(input: Locator): Promise<number> {
  const page = input.page()
  await input.focus()
  const waits: number[] = []
  for (const key of [...'sal', ...Array(2).fill('Backspace')])
    waits.push(await waitAfter(page, () => page.keyboard.press(key)))
  await page.keyboard.press('Backspace')
  await input.blur()
  return median(waits)
}

async function waitBeforeMenu(opener: Locator): Promise<number> {
  const menu = opener.page().getByRole('menu')
  const wait = await waitAfterPress(opener, '[role=menu]')
  await opener.page().keyboard.press('Escape')
  await expect(menu).toBeHidden()
  return wait
}

function expectQuick(what: string, wait: () => Promise<number>, bound = AT_ONCE_MS): Promise<void> {
  return expectUsuallyUnder(async () => [[what, await wait(), bound]])
}

test.use(phone)

test('three seasons of work slow nothing down on a mid-range phone', async ({ page, planner, cloud }) => {
  test.setTimeout(600_000)
  const library = await stockYears(page, cloud, planner.martaTree, 1)
  library.session('today', 'La de hoy', { savedAt: TODAY.getTime() }, BLOCKS)
  writeClub(cloud, planner)
  const eq = TEAMS.map(({ of, n, k }) => ({ id: of, n, k }))
  cloud.write(`${planner.martaTree}/opts/eqclub`, { v: 1, t: 1, eq, igual: {} })
  cloud.write(`${planner.martaTree}/opts/equipos`, { v: 1, t: 1, eq: TEAMS, gr: [], ap: [] })
  await page.addInitScript(moveDate, TODAY.getTime() - Date.now())
  await planner.enter(page)
  await expect(page.locator('#khn')).toHaveText('1001', { timeout: 90_000 })

  const search = page.locator('.ksearch input')
  const change = (from: string, to: string, shown: string) => async () => {
    await goToView(page, from)
    return waitAfterPress(button(page.locator('.kn'), to), shown)
  }
  for (const [from, to, shown] of [
    ['Entrenamientos', 'Ejercicios', '.exercise-card .card-name'],
    ['Ejercicios', 'Entrenamientos', '.session-row .card-name'],
  ] as const) {
    await expectQuick(`from ${from} to ${to}`, change(from, to, shown), CHANGE_OF_VIEW_MS)
    await expectQuick(`${to}: a key in the search`, () => waitAfterKey(search))
    await expectQuick(`${to}: a card's menu`, () => waitBeforeMenu(page.locator('.card-settings').first()))
    await expectQuick(
      `${to}: the order's menu`,
      () => waitBeforeMenu(page.locator('.kt [aria-haspopup]').first()),
      SECOND_TAP_MS + AT_ONCE_MS,
    )
    await expectQuick(`${to}: the profile's menu`, () =>
      waitBeforeMenu(page.locator('.kt [aria-haspopup]').last()),
    )
  }

  await search.fill('la de hoy')
  await openItem(page, 'La de hoy')
  await expectQuick('the editor: a key in a description', () => waitAfterKey(descriptionField(page).first()))
  await expectQuick('the editor: its menu', () => waitBeforeMenu(button(page, 'Más opciones')))
  await descriptionField(page).first().fill('Otra cosa')
  await leave(page, 'Descartar')
  await search.fill('')

  await expectQuick('to Calendario', change('Entrenamientos', 'Calendario', '.week-grid'), CHANGE_OF_VIEW_MS)
  for (const [view, bound] of [
    ['Día', AT_ONCE_MS],
    ['Semana', OTHER_DAYS_MS],
    ['Mes', OTHER_DAYS_MS],
  ] as const) {
    await showView(page, view)
    const stepBack = () =>
      waitAfterPress(page.locator('.period-header [aria-label=Anterior]'), '.period-title')
    await expectQuick(`${view}: a step back`, stepBack, bound)
  }
  await expectQuick('Calendario: a key in the search', () => waitAfterKey(search))

  await expectQuick(
    'to Configuración',
    change('Entrenamientos', 'Configuración', '.km > .kceja'),
    CHANGE_OF_VIEW_MS,
  )
  await expectQuick('Configuración: a key in the search', () => waitAfterKey(search))
  await openClub(page)
  await expectQuick("the club's page: a key in a field", () => waitAfterKey(field(page, 'Siglas')))
})
