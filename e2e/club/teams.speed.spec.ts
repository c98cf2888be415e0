import { expectUsuallyUnder } from '../speed.ts'
import { workOf, workUntilShown } from '../work.ts'
import {
  button,
  field,
  fullTeam,
  goToTeamsPage,
  goToView,
  openCard,
  openTeams,
  type Page,
  showCardTab,
  test,
  writePracticeFields,
} from './teams.ts'

/** How many milliseconds the page works on each move of a drag. Each move reaches another day. */
async function drag(page: Page, name: string): Promise<number> {
  const moves = 20
  const handle = page.getByRole('slider', { name, exact: true })
  await handle.hover()
  const { x, y, width, height } = (await handle.boundingBox())!
  const moveBy = (pixels: number, steps: number) =>
    page.mouse.move(x + width / 2 + pixels, y + height / 2, { steps })
  await page.mouse.down()
  const work = await workOf(page, async () => {
    await moveBy(-60, moves / 2)
    await moveBy(0, moves / 2)
  })
  await page.mouse.up()
  return work / moves
}

test('with sixteen full teams, opening their page, typing and dragging stay quick', async ({
  page,
  cloud,
  planner,
}) => {
  test.setTimeout(180_000)
  const teams = Array.from({ length: 16 }, (_, k) => fullTeam(k))
  const eq = teams.slice(0, 8).map(team => ({ ...team, of: `t${team.k}` }))
  const club = eq.map(({ of, n, k }) => ({ id: of, n, k }))
  cloud.write(`${planner.martaTree}/opts/eqclub`, { v: 1, t: 1, eq: club, igual: {} })
  cloud.write(`${planner.martaTree}/opts/equipos`, { v: 1, t: 1, eq, gr: teams.slice(8), ap: [] })
  writePracticeFields(cloud, planner, 'Campo 1', 'Campo 2', 'Campo 3')
  await openTeams(page, planner)
  await goToTeamsPage(page)

  async function workOfOpening() {
    await goToView(page, 'Calendario')
    const entry = await button(page, 'Equipos y horarios').elementHandle()
    const work = await workUntilShown(page, () => entry!.evaluate(row => (row as HTMLElement).click()))
    await button(page, 'Editar Equipo 16').waitFor()
    return work
  }
  await expectUsuallyUnder(async () => [['opening the teams page', await workOfOpening(), 300]])

  const key = (name: string) => workUntilShown(page, () => page.keyboard.press(name))
  await openCard(page, 'Equipo 1')
  await field(page, 'Nombre').focus()
  await expectUsuallyUnder(async () => [['a key in the name', await key('x'), 50]])

  await showCardTab(page, 'Horarios')
  const closedGroups = page.getByTitle('Abrir', { exact: true }).and(page.locator('.timetable-head'))
  while (await closedGroups.count()) await closedGroups.first().click()
  await button(page, 'DOM').first().focus()
  await expectUsuallyUnder(async () => [
    ['a key on a weekday, with 60 sessions shown', await key('Space'), 50],
  ])

  await showCardTab(page, 'Temporada')
  await expectUsuallyUnder(async () => [
    ["a move of the season's end", await drag(page, 'Fin de la temporada'), 8],
  ])

  await showCardTab(page, 'Mesociclos')
  await button(page, 'Editar Bloque 4').click()
  await expectUsuallyUnder(async () => [['a move of a mesocycle', await drag(page, 'Mover Bloque 4'), 8]])
})
