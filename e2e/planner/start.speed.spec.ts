import type { Route } from '@playwright/test'
import { expectUnder, expectUsuallyUnder } from '../speed.ts'
import { holdRequests, phone, test, untilPlannerShown } from './planner.ts'

// The browser claims to be a phone: on phones, the sign-in client would first load a foreign script, if the app let it.
test.use({
  ...phone,
  userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) AppleWebKit/605.1.15',
})

test('the login screen waits for no foreign address', async ({ page, context }) => {
  const isForeign = (url: URL) => url.hostname !== 'localhost'
  const start = async (answer: (route: Route) => unknown) => {
    await context.route(isForeign, answer)
    const start = Date.now()
    await page.goto('')
    await page.getByRole('heading', { name: 'Iniciar sesión' }).waitFor()
    await context.unroute(isForeign)
    return Date.now() - start
  }
  const refused = await start(route => route.abort())
  const hanging = await start(() => {})
  // Three seconds, or on a busy machine twice as long as when the foreign addresses refuse at once.
  expectUnder('the login screen', hanging, Math.max(3000, 2 * refused))
})

test('a first visit asks for few scripts', async ({ page }) => {
  for (const [app, address] of [
    ['planner', ''],
    ['board', 'tesel/'],
    ['physical editor', 'fisico/'],
  ] as const) {
    await page.goto(address)
    const scripts = await page.evaluate(
      () => performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('.js')).length,
    )
    // Each costs a slow connection a round trip of its own.
    expectUnder(`scripts of the ${app}`, scripts, 20, '')
  }
})

test("with one bar of signal the planner soon opens with the device's copy of the data", async ({
  page,
  cloud,
  planner,
  consoleErrors,
}) => {
  consoleErrors.ignore(/Failed to load resource|net::ERR|Firestore/)
  await planner.enter(page)
  const start = async (beSilent = async () => () => {}) => {
    const speak = await beSilent()
    const start = Date.now()
    await page.reload()
    await untilPlannerShown(page)
    const ms = Date.now() - start
    speak()
    return ms
  }
  const databaseIsSilent = () => holdRequests(page, /\/google\.firestore/)
  await expectUsuallyUnder(async () => {
    // Five seconds, or on a busy machine two more than a start on a good connection takes.
    const bound = Math.max(5000, 2000 + (await start()))
    return [
      ['the start on a silent connection', await start(async () => cloud.testControls.silence()), bound],
      ['the same where the sign-in service answers', await start(databaseIsSilent), bound],
    ]
  }, 3)
})
