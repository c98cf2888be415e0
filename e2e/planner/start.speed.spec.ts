import { expect, phone, test } from './planner.ts'

// A browser that calls itself a phone: there the sign-in client would load a foreign script first, if it were let.
test.use({
  ...phone,
  userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) AppleWebKit/605.1.15',
})

test('the login screen is there within 3 s while every foreign address hangs', async ({ page, context }) => {
  await context.route(
    url => url.hostname !== 'localhost',
    () => {},
  )
  const start = Date.now()
  await page.goto('')
  await page.getByRole('heading', { name: 'Iniciar sesión' }).waitFor()
  expect(Date.now() - start).toBeLessThan(3000)
})
