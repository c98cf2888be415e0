import type { Page } from './harness.ts'

/**
 * How long the page's main thread works on a task, in milliseconds. It is processor time, which other programs don't
 * lengthen.
 */
export async function workOf(page: Page, task: () => Promise<unknown>): Promise<number> {
  const tools = await page.context().newCDPSession(page)
  await tools.send('Performance.enable', { timeDomain: 'threadTicks' })
  const workSoFar = async () => {
    const { metrics } = await tools.send('Performance.getMetrics')
    // Not "ScriptDuration": that leaves out what a test evaluates, and much of what follows an `await`.
    return 1000 * metrics.find(({ name }) => name === 'TaskDuration')!.value
  }
  const before = await workSoFar()
  await task()
  const work = (await workSoFar()) - before
  await tools.detach()
  return work
}

/**
 * Like `workOf`, but measures until the page has shown the result. Otherwise, painting would count only if a frame happened
 * to be due.
 */
export function workUntilShown(page: Page, task: () => Promise<unknown>): Promise<number> {
  return workOf(page, async () => {
    await task()
    await page.evaluate(() => new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve))))
  })
}

/** The page's work plus that of the local cloud, which runs in the test's own process. */
export async function workWithCloud(page: Page, task: () => Promise<unknown>): Promise<number> {
  const before = process.cpuUsage()
  const work = await workOf(page, task)
  const { user, system } = process.cpuUsage(before)
  return work + (user + system) / 1000
}
