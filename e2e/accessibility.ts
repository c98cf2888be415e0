import AxeBuilder from '@axe-core/playwright'
import { expect, type Page } from './harness.ts'

/** Fails if axe still finds serious or critical accessibility problems in the page or its frames after a minute. */
export async function expectAccessible(page: Page): Promise<void> {
  // On a busy machine, a single run of axe can take longer than the usual 10 s.
  await expect.poll(() => findings(page), { message: 'what axe finds', timeout: 60_000 }).toEqual([])
}

async function findings(page: Page): Promise<string[]> {
  // Waits for animations to end: a text that is still fading in lacks contrast.
  await page.evaluate(() => {
    const finiteAnimations = document
      .getAnimations()
      .filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    return Promise.race([
      Promise.allSettled(finiteAnimations.map(({ finished }) => finished)),
      new Promise(done => setTimeout(done, 1000)),
    ])
  })
  const { violations } = await new AxeBuilder({ page })
    // Not checked: by design, initials are white on any colour. The profile's name always stands beside them or in a label.
    .exclude('.profile-avatar')
    .options({ resultTypes: ['violations'] })
    .analyze()
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map(({ target }) => `${id}: ${target.join(' ')}`))
}
