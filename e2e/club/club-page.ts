import type { LocalCloud } from '../../cloud/server.ts'
import { expect, type Page, type Planner } from '../planner/planner.ts'

export * from '../planner/planner.ts'

const SHIELD = `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="340" viewBox="80 20 440 560">
  <path d="M100 80 300 40 500 80V320C500 440 400 520 300 560 200 520 100 440 100 320Z" fill="#fff"/>
  <path d="M300 40 500 80V320C500 440 400 520 300 560Z" fill="#c8102e"/>
  <path d="M100 80 300 40 500 80V320C500 440 400 520 300 560 200 520 100 440 100 320Z" fill="none" stroke="#7a0a1c" stroke-width="26"/></svg>`

export const ROBLEDAL = {
  name: 'C.D. Robledal',
  logo: `data:image/svg+xml;base64,${btoa(SHIELD)}`,
  c1: '#C8102E',
  c2: '#FFFFFF',
  pal: ['#C8102E', '#FFFFFF', '#7A0A1C'],
  nobg: true,
}

/** A red club with three teams, t0 to t2, all carried by Marta. */
export function writeClub(cloud: LocalCloud, { marta }: Planner, info: object = {}): void {
  const eq = ['Juvenil', 'Cadete', 'Infantil'].map((n, k) => ({ id: `t${k}`, n, m: '', k }))
  const carried = eq.map(team => ({ ...team, id: `own${team.k}`, of: team.id }))
  cloud.write(`${marta}/opts/club`, { v: 3, t: 1, club: ROBLEDAL, info })
  cloud.write(`${marta}/opts/eqclub`, { v: 1, t: 1, eq, igual: {} })
  cloud.write(`${marta}/opts/equipos`, { v: 1, t: 1, eq: carried, gr: [], ap: [] })
}

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
export const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })
export const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })
export const toast = (page: Page) => page.locator('.ktoast')

export const goToView = (page: Page, name: string) =>
  page.locator('.kn').getByRole('button', { name, exact: true }).click()

export async function openClub(page: Page, tabName = 'Identidad'): Promise<void> {
  await goToView(page, 'Configuración')
  await page.getByRole('main').getByRole('button', { name: /^Club/ }).click()
  await tab(page, tabName).click()
}

/** Waits until a document of the cloud holds these values. */
export function expectStored(
  cloud: LocalCloud,
  path: string,
  values: Record<string, unknown>,
): Promise<void> {
  return expect.poll(() => cloud.read(path)).toMatchObject(values)
}
