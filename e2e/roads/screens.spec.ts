import type { LocalCloud } from '../../cloud/server.ts'
import { expectAccessible } from '../accessibility.ts'
import { goToCalendar, showView, stockCalendar, TEAMS } from '../calendar/calendar.ts'
import { ROBLEDAL, tab } from '../club/club-page.ts'
import { TODAY } from '../club/teams.ts'
import { button, leave, newExercise, newSession, openItem } from '../editing/editor.ts'
import { goTo, openSettings } from '../library/stock.ts'
import { expect, type Page, type Planner, phone, phoneSideways, test } from '../planner/planner.ts'

/** Every view of the planner fits the screen's width and can be read by everybody. */

const RED = ROBLEDAL
const YELLOW = { ...ROBLEDAL, c1: '#FFD500', c2: '#14337A', pal: ['#FFD500', '#14337A'] }
const smallPhone = { ...phone, viewport: { width: 360, height: 640 } }
const zoomedPhone = { ...phone, viewport: { width: 260, height: 563 } }

/** These looks cover each theme with each club, and each theme and club both with long names and without data. */
const LOOKS = [
  { name: 'a small phone', device: smallPhone, colorScheme: 'light', club: YELLOW, isFull: true },
  { name: "a phone's browser at 150 %", device: zoomedPhone, colorScheme: 'light', club: RED, isFull: true },
  { name: 'a phone', device: phone, colorScheme: 'dark', club: YELLOW, isFull: false },
  { name: 'a phone held sideways', device: phoneSideways, colorScheme: 'dark', club: RED, isFull: true },
  { name: 'a desktop', device: {}, colorScheme: 'light', club: RED, isFull: false },
] as const

const SESSION = 'Centros laterales, blocaje alto y salida rápida en superioridad tras recuperación'
const EXERCISE = 'Desplazamientolateralconcaídaysegundaacción sobre balón raso al palo largo'
const CLUB = 'Club Deportivo Recreativo y Cultural Robledal de la Sierra'

const CLUB_TABS = ['Identidad', 'Instalaciones', 'Equipación', 'Cuerpo técnico', 'Organización']
const SETTINGS = [
  'Gestión de Usuarios',
  'Mi perfil',
  'Copia de seguridad',
  'Papelera',
  'Ayuda',
  'Ajustes App',
]

for (const { name, device, colorScheme, club, isFull } of LOOKS) {
  test.describe(() => {
    test.use({ ...device, colorScheme, actionTimeout: 15_000 })

    test(`every view fits and is accessible on ${name}, ${isFull ? 'with long names' : 'empty'}`, async ({
      page,
      cloud,
      planner,
    }) => {
      const namedClub = isFull ? { ...club, name: CLUB } : club
      cloud.write(`${planner.martaTree}/opts/club`, { v: 3, t: 1, club: namedClub, info: {} })
      if (isFull) await stockLongNames(page, cloud, planner)
      await page.clock.setSystemTime(TODAY)
      await planner.enter(page)
      await check(page, 'sessions')

      await (isFull ? openItem(page, SESSION) : newSession(page))
      await check(page, 'session editor')
      await button(page, 'Ajustes de la cabecera y del informe').click()
      await page.getByRole('main', { name: 'Ajustes del editor' }).waitFor()
      await check(page, 'settings of the editor')

      await goTo(page, 'Ejercicios')
      await check(page, 'exercises')
      await (isFull ? openItem(page, EXERCISE) : newExercise(page))
      await check(page, 'exercise editor')
      await leave(page)

      await goTo(page, 'Favoritos')
      await check(page, 'favourite sessions')
      await page.getByRole('tab', { name: /^Ejercicios/ }).click()
      await check(page, 'favourite exercises')

      await goToCalendar(page)
      for (const view of ['Día', 'Mes', 'Semana'] as const) {
        await showView(page, view)
        await check(page, `calendar ${view}`)
      }
      await button(page, 'Equipos y horarios').first().click()
      await page.getByRole('heading', { name: 'Equipos y horarios' }).waitFor()
      await check(page, 'teams')

      await goTo(page, 'Configuración')
      await check(page, 'settings')
      await openSettings(page, 'Club')
      for (const name of CLUB_TABS) {
        await tab(page, name).click()
        await expect(tab(page, name)).toBeInViewport({ ratio: 0.99 })
        await check(page, `club ${name}`)
      }
      // Scrolled down, the tabs stick to the top, and the crest beside them leaves them less room.
      await page.evaluate(() => scrollTo(0, document.body.scrollHeight))
      await check(page, 'club, scrolled')
      await expect(tab(page, 'Organización')).toBeInViewport({ ratio: 0.99 })
      for (const section of SETTINGS) {
        await openSettings(page, section)
        await page.getByRole('main', { name: section }).waitFor()
        await check(page, section)
      }
    })
  })
}

function check(page: Page, view: string): Promise<void> {
  return test.step(view, async () => {
    await expect(page.locator('.loading-placeholder, .spinner')).toHaveCount(0)
    await expectAccessible(page)
    await expect.poll(() => page.evaluate(overflowing), 'what reaches beyond the screen').toEqual([])
  })
}

/**
 * Runs in the page. Returns the texts and controls that the screen's edge cuts off and nobody can scroll to, and the
 * page's width if it is too wide.
 */
function overflowing(): string[] {
  const { clientWidth, scrollWidth } = document.documentElement
  const isInScroller = ({ parentElement: parent }: Element): boolean =>
    !!parent &&
    !parent.matches('body, main') &&
    (getComputedStyle(parent).overflowX !== 'visible' || isInScroller(parent))
  const cut = [...document.querySelectorAll('button, input, h1, h2, h3, p, b, label')].filter(element => {
    const { left, right } = element.getBoundingClientRect()
    const isShown = element.checkVisibility({ opacityProperty: true, visibilityProperty: true })
    return isShown && (left < -1 || right > clientWidth + 1) && !isInScroller(element)
  })
  return [
    ...(scrollWidth > clientWidth ? [`the page, ${scrollWidth} px wide`] : []),
    ...cut.map(element => element.outerHTML.slice(0, 120)),
  ]
}

async function stockLongNames(page: Page, cloud: LocalCloud, { martaTree }: Planner) {
  const teams = [TEAMS[0]!, { ...TEAMS[1], n: 'Cadete Femenino Autonómico B' }]
  const library = await stockCalendar(page, cloud, martaTree, teams)
  const mats = [{ name: 'Miniporterías plegables de aluminio', n: 12 }]
  const block = { name: EXERCISE, type: 'principal', dur: 25, mats }
  const figures = { total: 35, cats: ['Técnica', 'Táctica', 'Físico'], tmin: { principal: 35 } }
  library.session('long', SESSION, { ...figures, fav: true }, [block, { ...block, dur: 10 }])
  library.session('deleted', `${SESSION} (copia)`, { delAt: TODAY.getTime() })
  library.exercise('long', EXERCISE, { mats, fav: true })
  library.exercise('short', 'Rondo')
  library.place('today', 'long', '2026-03-10', 'Cadete Femenino Autonómico B', { sj: 0 })
  const folder = { id: 'f', name: 'Pretemporada de porteros de la cantera' }
  library.folders({ tr: [folder], ex: [{ ...folder, id: 'g' }] })
}
