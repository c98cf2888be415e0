import type { LocalCloud } from '../../cloud/server.ts'
import type { Team } from '../../planner/core/teams/team-model.ts'
import { button, expect, goToView, openClub, type Page, type Planner } from './club-page.ts'

export * from './club-page.ts'

/** Teams that tests start with, and a coach's steps to change them. */

/** A Tuesday in the second half of the season 2025-26. */
export const TODAY = new Date('2026-03-10T10:00:00+01:00')

/** A weekly session: weekdays (0 is Monday), start, end, practice field, ids of its mesocycles (none: the whole season). */
export const slot = (d: number[], a: string, b: string, c = '', m: string[] = []) => ({ d, a, b, c, m })

export const JUVENIL = {
  id: 'q1',
  n: 'Juvenil',
  m: 'Fútbol 11',
  p: '3',
  k: 1,
  t: '2025-26',
  off: ['2025-12-08', '2026-01-06'],
  s: [slot([0], '18:00', '19:30', 'Campo 1')],
  ms: [
    { id: 'm1', n: '1ª vuelta', a: '2025-09-01', b: '2025-12-22', c: '#bfd9f2', gen: true },
    { id: 'm2', n: '2ª vuelta', a: '2026-01-07', b: '2026-05-31', c: '#cbe7c4', gen: true },
  ],
}

export const CADETE = {
  id: 'q2',
  n: 'Cadete',
  k: 2,
  t: '2025-26',
  s: [slot([0, 1], '19:00', '20:00', 'Campo 1')],
}

const MONTHS = ['2025-09', '2025-10', '2025-11', '2025-12', '2026-01', '2026-02', '2026-03', '2026-04']

/** A team with as much as the app allows: 8 mesocycles with 7 sessions each, and 4 for the rest of the season. */
export function fullTeam(k: number) {
  const ms = MONTHS.map((month, i) => ({
    id: `m${i}`,
    n: `Bloque ${i + 1}`,
    a: `${month}-01`,
    b: `${month}-28`,
  }))
  const s = Array.from({ length: 60 }, (_, i) => {
    const hour = 10 + ((i + k) % 11)
    return slot([i % 7], `${hour}:00`, `${hour + 1}:30`, `Campo ${1 + (k % 3)}`, i < 56 ? [`m${i % 8}`] : [])
  })
  return { id: `q${k}`, n: `Equipo ${k + 1}`, k: k % 8, t: '2025-26', s, ms }
}

/** Stores a profile's groups: teams of its own, not the club's. */
export function writeGroups(cloud: LocalCloud, tree: string, gr: object[]): void {
  cloud.write(`${tree}/opts/equipos`, { v: 1, t: 1, eq: [], gr, ap: [] })
}

export function writePracticeFields(cloud: LocalCloud, { martaTree }: Planner, ...names: string[]): void {
  cloud.write(`${martaTree}/opts/club`, { v: 3, t: 1, club: null, info: { cp: names.map(n => ({ n })) } })
}

/** A profile's teams and groups as the cloud has them. */
export function storedTeams(cloud: LocalCloud, tree: string): Team[] {
  const { eq = [], gr = [] } = (cloud.read(`${tree}/opts/equipos`) ?? {}) as Record<string, Team[]>
  return [...eq, ...gr]
}

/** The labels of the archived seasons in the cloud, by team. */
export function storedSeasons(cloud: LocalCloud, tree: string): Record<string, string[]> {
  const teams = (cloud.read(`${tree}/opts/temporadas`)?.eq ?? {}) as Record<string, { t: string }[]>
  return Object.fromEntries(Object.entries(teams).map(([name, seasons]) => [name, seasons.map(({ t }) => t)]))
}

/** Signs in on `TODAY`, and opens the teams on the club's page. */
export async function openTeams(page: Page, planner: Planner, who?: 'marta' | 'luis'): Promise<void> {
  await page.clock.setSystemTime(TODAY)
  await planner.enter(page, who)
  await goToTeams(page)
}

export async function goToTeams(page: Page): Promise<void> {
  await openClub(page, 'Organización')
  await expect(page.getByRole('heading', { name: 'Horario de la semana' })).toBeVisible()
}

/** Opens the teams on their own page, through the calendar. */
export async function goToTeamsPage(page: Page): Promise<void> {
  await goToView(page, 'Calendario')
  await button(page, 'Equipos y horarios').click()
  await expect(page.getByRole('heading', { name: 'Equipos y horarios' })).toBeVisible()
}

export async function openCard(page: Page, team: string, tab = 'Datos'): Promise<void> {
  await button(page, `Editar ${team}`).click()
  await showCardTab(page, tab)
}

export const teamCard = (page: Page) => page.locator('.team-card')
export const showCardTab = (page: Page, name: string) => teamCard(page).getByRole('tab', { name }).click()
export const teamSwitch = (page: Page, team: string) =>
  page.getByRole('switch', { name: `Llevar el equipo ${team}`, exact: true })

/** Presses a button of the topmost dialog. */
export const answer = (page: Page, name: string) =>
  page.getByRole('dialog').last().getByRole('button', { name, exact: true }).click()

export async function saveCard(page: Page): Promise<void> {
  await button(page, /^(Guardar|Crear) equipo$/).click()
  await expect(teamCard(page)).toHaveCount(0)
}

export const timetableGroup = (page: Page, name = 'Toda la temporada') =>
  page.getByRole('region', { name, exact: true })

/** Adds a session to an open group of the tab "Horarios"; the days are "LUN" to "DOM". */
export async function addSlot(page: Page, days: string[], start: string, end: string, group?: string) {
  await timetableGroup(page, group).getByRole('button', { name: '+ Añadir sesión' }).click()
  const row = timetableGroup(page, group).locator('.slot-editor').last()
  for (const name of days) await row.getByRole('button', { name, exact: true }).click()
  await row.getByRole('textbox', { name: /^Inicio/ }).fill(start)
  await row.getByRole('textbox', { name: /^Fin/ }).fill(end)
  await page.keyboard.press('Enter')
  return row
}

/** Adds a mesocycle with a proposed name in the tab "Mesociclos". The first one also gets that name's usual dates. */
export async function addMesocycle(page: Page, phase: string): Promise<void> {
  await button(page, '+ Añadir mesociclo').click()
  await button(page, phase).click()
  await button(page, 'Guardar mesociclo').click()
}

/** Begins the proposed season in the tab "Temporada", as a copy of the current one. */
export async function startNextSeason(page: Page): Promise<void> {
  await button(page, '+ Empezar nueva temporada').click()
  await answer(page, 'Crear temporada')
  await expect(page.getByRole('dialog')).toHaveCount(0)
}
