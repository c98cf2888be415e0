import type { Locator } from '@playwright/test'
import type { LocalCloud } from '../../cloud/server.ts'
import { button } from '../controls.ts'
import { expect, type Page, type Planner, untilPlannerShown } from '../planner/planner.ts'

export * from '../planner/planner.ts'

/** Steps on the club's page and through the set-up after a sign-up. */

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

/** Writes a red club with three teams, t0 to t2, all coached by Marta. */
export function writeClub(cloud: LocalCloud, { martaTree }: Planner, info: object = {}): void {
  const eq = ['Juvenil', 'Cadete', 'Infantil'].map((n, k) => ({ id: `t${k}`, n, m: '', k }))
  const coached = eq.map(team => ({ ...team, id: `own${team.k}`, of: team.id }))
  cloud.write(`${martaTree}/opts/club`, { v: 3, t: 1, club: ROBLEDAL, info })
  cloud.write(`${martaTree}/opts/eqclub`, { v: 1, t: 1, eq, igual: {} })
  cloud.write(`${martaTree}/opts/equipos`, { v: 1, t: 1, eq: coached, gr: [], ap: [] })
}

export { button }
export const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })
export const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })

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

/** Presses `opener`, a button that opens the device's file chooser, and chooses the drawing `svg` there. */
export async function pickPicture(opener: Locator, svg = SHIELD): Promise<void> {
  const [chooser] = await Promise.all([opener.page().waitForEvent('filechooser'), opener.click()])
  await chooser.setFiles({ name: 'imagen.svg', mimeType: 'image/svg+xml', buffer: Buffer.from(svg) })
}

/** Sets a colour in the picker that is open. */
export async function applyColour(page: Page, hex: string): Promise<void> {
  await field(page, 'HEX').fill(hex)
  await button(page, 'Aplicar').click()
}

let signUps = 0

/** Ana makes an account for C.D. Robledal, with its crest and the PIN 0042, and gets to the set-up's first step. */
export async function signUpWithClub(page: Page, cloud: LocalCloud) {
  const account = { email: `ana${++signUps}@robledal.es`, password: 'portero1' }
  const fill = (label: string, text: string) => page.getByLabel(label, { exact: true }).fill(text)
  await page.goto('')
  await page.getByRole('button', { name: 'Crear cuenta' }).click()
  await fill('Repite la contraseña', account.password)
  await fill('Contraseña', account.password)
  await fill('Correo electrónico', account.email)
  await page.getByRole('checkbox').check()
  await button(page, 'Continuar').click()
  await expect(page.getByRole('heading', { name: 'Verifica tu correo' })).toBeVisible()

  const mailbox = await page.context().newPage()
  await mailbox.goto(cloud.mails.find(({ email }) => email === account.email)!.link)
  await mailbox.close()
  await fill('Tu nombre', 'Ana')
  await fill('PIN de 4 dígitos', '0042')
  await fill('Repite el PIN', '0042')
  await button(page, /^Personalizar con tu club/).click()
  await fill('Nombre del club o equipo', ROBLEDAL.name)
  await pickPicture(button(page, 'Subir escudo'))
  await expect(page.getByAltText('Escudo')).toBeVisible()
  await page.getByRole('switch', { name: /Completar los datos del club ahora/ }).click()
  await button(page, 'Siguiente').click()
  await expectStep(page, 'Identidad')
  return account
}

export function expectStep(page: Page, title: string): Promise<void> {
  return expect(page.locator('[aria-current=step]')).toHaveAccessibleName(new RegExp(`: ${title}$`))
}

/** Adds a team to the club, as the administrator on "Organización". */
export async function addClubTeam(page: Page, name: string): Promise<void> {
  await button(page, '+ Añadir equipo').click()
  await field(page, 'Nombre del equipo').fill(name)
  await button(page, 'Crear equipo').click()
  await expect(button(page, `Editar ${name}`)).toBeVisible()
}

export async function finishSetup(page: Page): Promise<void> {
  await button(page, 'Terminar y entrar').click()
  await untilPlannerShown(page)
}
