import { expect, type Page, type Planner } from '../planner/planner.ts'

/** A Tuesday in the second half of the season 2025-26. */
export const TODAY = new Date('2026-03-10T10:00:00+01:00')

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

export async function openTeamsPage(page: Page, planner: Planner, who?: 'marta' | 'luis'): Promise<void> {
  await page.clock.setSystemTime(TODAY)
  await planner.enter(page, who)
  await page.getByRole('navigation').getByRole('button', { name: 'Configuración' }).click()
  await page.getByRole('button', { name: /^Equipos y horarios/ }).click()
  await expect(page.getByRole('heading', { name: 'Horario de la semana' })).toBeVisible()
}

export async function openCard(page: Page, team: string, tab = 'Datos'): Promise<void> {
  await page.getByRole('button', { name: `Editar ${team}`, exact: true }).click()
  await page.getByRole('tab', { name: tab }).click()
}
