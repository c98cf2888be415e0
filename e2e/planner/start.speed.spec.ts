import type { Route } from '@playwright/test'
import { expectUnder } from '../speed.ts'
import { phone, test } from './planner.ts'

// A browser that calls itself a phone: there the sign-in client would load a foreign script first, if it were let.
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
  // Three seconds on a machine with nothing else to do; on a busy one as long as without such addresses.
  expectUnder('the login screen', hanging, Math.max(3000, 2 * refused))
})
