import { goBack } from '../history.ts'
import { expect, holdRequests, type Page, phone, test } from './accounts.ts'

test.use(phone)
test.beforeEach(({ consoleErrors }) => consoleErrors.ignore(/status of 400/))

const field = (page: Page, name: string) => page.getByLabel(name, { exact: true })
const button = (page: Page, name: string) => page.getByRole('button', { name })

async function fillAccount(page: Page, email: string, password: string) {
  await field(page, 'Correo electrónico').fill(email)
  await field(page, 'Contraseña').fill(password)
  await field(page, 'Repite la contraseña').fill(password)
  await page.getByRole('checkbox').check()
  await button(page, 'Continuar').first().click()
}

test('a new account is made in three steps', async ({ open, cloud, context }) => {
  const page = await open()
  await button(page, 'Crear cuenta').click()
  await fillAccount(page, 'Ana@Club.es ', 'abcdefgh')
  await expect(page.getByRole('alert')).toContainText('al menos 8 caracteres, una letra y un número')
  await fillAccount(page, 'Ana@Club.es ', 'portero1')
  await expect(page.getByText('Podrás reenviarlo en 1:00')).toBeVisible()
  await button(page, 'Ya lo he verificado').click()
  await expect(page.getByRole('alert')).toContainText('Todavía no está verificado.')

  // A password typed after going back replaces the first, without a second mail.
  await button(page, 'Cambiar correo').click()
  await fillAccount(page, 'ana@club.es', 'guantes22')
  await expect(page.getByRole('heading', { name: 'Verifica tu correo' })).toBeVisible()
  const mails = cloud.mails.filter(mail => mail.email === 'ana@club.es')
  expect(mails).toHaveLength(1)

  const mailbox = await context.newPage()
  await mailbox.goto(mails[0]!.link)
  await mailbox.close()
  await expect(field(page, 'Tu nombre')).toBeFocused({ timeout: 5000 })

  await page.keyboard.type('Ana')
  // The field drops the letter and takes only four digits: 0042.
  await field(page, 'PIN de 4 dígitos').fill('0a0423')
  await field(page, 'Repite el PIN').fill('0042')
  await button(page, 'Personalizar con tu club').click()
  await field(page, 'Nombre del club o equipo').fill('C.D. Robledal')
  await page.locator('input[type=file]').setInputFiles({
    name: 'escudo.svg',
    mimeType: 'image/svg+xml',
    buffer: Buffer.from(
      '<svg xmlns="http://www.w3.org/2000/svg" width="90" height="90"><rect width="90" height="90" fill="#fff"/><circle cx="45" cy="45" r="30" fill="#c8102e"/></svg>',
    ),
  })
  await expect(page.getByAltText('Escudo')).toBeVisible()

  // If the network fails, nothing that was typed is lost.
  await page.evaluate(() => {
    accounts.isOffline = true
  })
  await button(page, 'Crear y entrar').click()
  await expect(page.getByRole('alert')).toHaveText('Sin conexión. Conéctate a Internet para crear la cuenta.')
  await page.evaluate(() => {
    accounts.isOffline = false
  })
  await button(page, 'Crear y entrar').click()
  await page.waitForFunction(() => accounts.signup)
  expect(await page.evaluate(() => accounts.signup)).toMatchObject({
    name: 'Ana',
    pin: '0042',
    club: { name: 'C.D. Robledal', c1: expect.stringMatching(/^#c/i) },
    setup: false,
  })
  await page.evaluate(() => accounts.authService.signIn('ana@club.es', 'guantes22', true))
})

test('a sign-up that was left to read the mail can be continued, in the same tab or another', async ({
  page,
  context,
  cloud,
}) => {
  await page.goto('')
  await button(page, 'Crear cuenta').click()
  await fillAccount(page, 'eva@club.es', 'portero1')
  await expect(page.getByRole('heading', { name: 'Verifica tu correo' })).toBeVisible()
  // Going back does nothing while a request is running.
  const answer = await holdRequests(page, '**/accounts:lookup*')
  await button(page, 'Ya lo he verificado').click()
  for (let back = 0; back < 2; back++) {
    await goBack(page)
    await expect(button(page, 'Comprobando…')).toBeVisible()
  }
  answer()
  await expect(page.getByRole('alert')).toContainText('Todavía no está verificado.')
  await goBack(page)
  await button(page, 'Continuar').first().click()
  await expect(page.getByRole('heading', { name: 'Verifica tu correo' })).toBeVisible()

  const second = await context.newPage()
  await second.goto(page.url())
  await expect(second.getByRole('heading', { name: 'Verifica tu correo' })).toBeVisible()
  await second.goto(cloud.mails.find(mail => mail.email === 'eva@club.es')!.link)
  await second.close()

  // The phone has unloaded the page meanwhile, and the line is slow.
  const hurry = cloud.testControls.addRule({ path: 'accounts:token', delay: 2100 })
  await page.reload()
  await expect(field(page, 'Tu nombre')).toBeFocused()
  hurry()

  // A password other than the account's is refused: it would not work at the next sign-in.
  await goBack(page)
  await fillAccount(page, 'eva@club.es', 'otraclave2')
  await expect(page.getByRole('alert')).toContainText('Ese correo ya tiene cuenta, con otra contraseña.')
})

test('signing in, and what can go wrong', async ({ open, newAccount, cloud }) => {
  await test.step('a wrong e-mail or password is explained, and a forgotten password is reset by mail', async () => {
    const { email } = newAccount()
    const page = await open()
    await field(page, 'Correo electrónico').fill('nadie')
    await page.keyboard.press('Enter')
    await expect(page.getByRole('alert')).toHaveText('Escribe un correo válido.')
    await expect(field(page, 'Correo electrónico')).toBeFocused()

    await field(page, 'Correo electrónico').fill(email)
    await field(page, 'Contraseña').fill('mala')
    await button(page, 'Continuar').first().click()
    await expect(page.getByRole('alert')).toHaveText('Correo o contraseña incorrectos.')
    await expect(field(page, 'Contraseña')).toBeFocused()
    await expect(field(page, 'Contraseña')).toHaveValue('')

    await button(page, '¿Problemas para entrar?').click()
    await button(page, 'Restablecer contraseña').click()
    await expect(page.getByRole('dialog').getByRole('status')).toContainText('te hemos enviado un enlace')
    expect(cloud.mails.at(-1)).toMatchObject({ email, kind: 'PASSWORD_RESET' })
    await button(page, 'Cerrar').click()

    for (let i = 0; i < 5; i++) {
      await field(page, 'Contraseña').fill(`mala${i}`)
      await page.keyboard.press('Enter')
      await expect(field(page, 'Contraseña')).toHaveValue('')
    }
    await expect(page.getByRole('alert')).toHaveText('Demasiados intentos. Vuelve a intentarlo en 0:58.')
    await expect(page.locator('[type=submit]')).toBeDisabled()

    // The wait after too many attempts doesn't hold for another e-mail.
    const other = newAccount()
    await field(page, 'Correo electrónico').fill(other.email)
    await field(page, 'Contraseña').fill(other.password)
    await page.keyboard.press('Enter')
    await page.waitForFunction(() => accounts.state.phase === 'welcome')
    await button(page, 'Cerrar sesión').click()
    await expect(button(page, `Usar la cuenta ${other.email}`)).toBeVisible()
    await button(page, 'Quitar de recientes').click()
    await expect(page.getByText('Cuentas recientes')).toBeHidden()
  })

  await test.step('a sign-up that has begun a second account refuses the e-mail of the first', async () => {
    const page = await open()
    await button(page, 'Crear cuenta').click()
    await fillAccount(page, 'uno@club.es', 'portero1')
    await expect(page.getByText('Podrás reenviarlo')).toBeVisible()
    await page.request.get(cloud.mails.at(-1)!.link)
    await expect(field(page, 'Tu nombre')).toBeVisible()
    await button(page, 'Volver al paso 1').click()
    await fillAccount(page, 'dos@club.es', 'portero1')
    await button(page, 'Cambiar correo').click()
    await fillAccount(page, 'uno@club.es', 'portero1')
    await expect(page.getByRole('alert')).toHaveText('Este correo ya tiene una cuenta. Inicia sesión.')
  })
})

test('signing up with Google works in a popup, and without one', async ({ open, cloud }) => {
  const continueAs = async (page: Page, email: string) => {
    const opened = page.waitForEvent('popup')
    await button(page, 'Continuar con Google').click()
    const popup = await opened
    await popup.getByRole('textbox').fill(email)
    await popup.getByRole('button').click()
  }

  await test.step('an unknown Google user gets an account at sign-up, not on the login screen', async () => {
    const page = await open()
    await continueAs(page, 'eva@gmail.com')
    await expect(page.getByRole('status').first()).toHaveText(
      'Aún no tienes cuenta con este Google (eva@gmail.com). Acepta las condiciones para crearla.',
    )
    expect(await page.evaluate(() => accounts.authService.dk())).toBe('')

    await button(page, 'Continuar con Google').click()
    await expect(page.getByRole('alert')).toContainText('acepta antes los Términos')
    await page.getByRole('checkbox').check()
    await continueAs(page, 'eva@gmail.com')
    await expect(field(page, 'Tu nombre')).toBeFocused()
    await expect(button(page, 'Volver al paso 1: Cuenta')).toBeHidden()
    expect(cloud.mails.filter(mail => mail.email === 'eva@gmail.com')).toEqual([])
  })

  await test.step('without popups, the page goes to Google and back, and the sign-up goes on', async () => {
    const page = await open()
    await page.evaluate(() => {
      window.open = () => null
    })
    await button(page, 'Crear cuenta').click()
    await page.getByRole('checkbox').check()
    await button(page, 'Continuar con Google').click()
    await expect(page.getByRole('heading')).toHaveText('Google (simulado)')
    await page.getByRole('textbox').fill('leo@gmail.com')
    await page.getByRole('button').click()
    await expect(field(page, 'Tu nombre')).toBeFocused()
    await expect(button(page, 'Volver al paso 1: Cuenta')).toBeHidden()
    expect(await page.evaluate(() => accounts.authService.current()?.email)).toBe('leo@gmail.com')
  })

  await test.step("on an iPhone's home screen, a closed window of Google is given up, and a slow answer isn't", async () => {
    const page = await open()
    await page.evaluate(() => Object.assign(navigator, { standalone: true }))
    await page.clock.install()
    const comeBack = async () => {
      await page.clock.runFor(5000)
      await page.getByRole('heading').tap()
      await page.clock.runFor(20_000)
    }
    const googles = page.context().waitForEvent('page')
    await button(page, 'Continuar con Google').click()
    await (await googles).close()
    await comeBack()
    await expect(button(page, 'Continuar con Google')).toBeEnabled()

    cloud.testControls.addRule({ path: 'accounts:signInWithIdp', delay: 3000 })
    await continueAs(page, 'ines@gmail.com')
    await comeBack()
    await expect(page.getByRole('status').first()).toContainText('ines@gmail.com')
  })

  await test.step('inside Instagram, where Google refuses it, the page says so in place of the button', async () => {
    const page = await open()
    await page.evaluate(() =>
      Object.defineProperty(navigator, 'userAgent', { value: 'iPhone Instagram 359.0.0.37.88' }),
    )
    await button(page, 'Crear cuenta').click()
    await expect(page.getByText('Google no permite entrar desde aquí.')).toBeVisible()
    await expect(button(page, 'Continuar con Google')).toBeHidden()
  })
})
