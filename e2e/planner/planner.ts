import { test as base, expect, type Page, type TestAccount } from '../harness.ts'

export * from '../harness.ts'

/**
 * For tests of the whole planner. The account has three profiles: Marta is the administrator, Luis a coach, and Ana a guest
 * who sees Luis's data.
 */

/** Everybody's PIN, 0042, as it is stored. */
const PIN = { salt: 'abcd1234', pin: 'ae4528a576cf4f57345641f6057023b4cd0731eb6ccae6866993ed1792ae2427' }

const MARTA = {
  id: 'marta',
  name: 'Marta Ruiz',
  color: '#2A6A8A',
  admin: true,
  dk: 'root',
  role: 'admin',
  ...PIN,
}
const LUIS = {
  id: 'luis',
  name: 'Luis Vega',
  color: '#8A4FBF',
  admin: false,
  dk: 'pf',
  role: 'coach',
  ...PIN,
}
const ANA = {
  id: 'ana',
  name: 'Ana Gil',
  color: '#1F6B3F',
  admin: false,
  dk: 'pf',
  role: 'viewer',
  views: ['luis'],
  ...PIN,
}

export interface Planner extends TestAccount {
  /** The paths of Marta's and Luis's data in the cloud. */
  martaTree: string
  luisTree: string
  /** Signs in and opens the planner with the profile `who`. */
  enter(page: Page, who?: 'marta' | 'luis' | 'ana'): Promise<void>
}

/** Waits until the planner is shown, and neither splash nor greeting covers it any longer. */
export async function untilPlannerShown(page: Page): Promise<void> {
  await page.locator('.kd').waitFor()
  await expect(page.locator('#spl, .loading-overlay')).toHaveCount(0, { timeout: 45_000 })
}

/** Fills in the login screen, and sends it. */
export async function signIn(
  page: Page,
  { email, password }: Pick<TestAccount, 'email' | 'password'>,
): Promise<void> {
  await page.getByLabel('Correo electrónico').fill(email)
  await page.getByLabel('Contraseña', { exact: true }).fill(password)
  await page.keyboard.press('Enter')
}

export async function fromProfileMenu(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: /^Perfil: / }).click()
  await page.getByRole('menuitem', { name, exact: true }).click()
}

export const test = base.extend<{ planner: Planner }>({
  planner: async ({ newAccount, cloud }, use) => {
    const account = newAccount()
    const { uid, tree } = account
    const martaTree = `${tree}/a_${uid}_plan`
    cloud.write(`${tree}/a_${uid}_profiles`, {
      v: 2,
      json: JSON.stringify({ list: [MARTA, LUIS, ANA], cats: [] }),
    })
    cloud.write(`${tree}/a_${uid}_meta`, { v: 1 })
    await use({
      ...account,
      martaTree,
      luisTree: `${tree}/a_${uid}_pf_luis`,
      async enter(page, who = 'marta') {
        await page.goto('')
        await page.evaluate(
          ([key, pid]) => localStorage.setItem(key!, JSON.stringify({ on: true, pid })),
          [`velmar-norba-keep-${uid}`, who],
        )
        await signIn(page, account)
        await untilPlannerShown(page)
      },
    })
  },
})
