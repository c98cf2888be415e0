import { join } from 'node:path'
import { bundlePage, servePage } from '../bundle.ts'
import { expect, test } from '../harness.ts'
import { expectUnder } from '../speed.ts'
import { workOf } from '../work.ts'
import type {} from './large-export-page.ts'

test('300 MB are exported while the page goes on answering', async ({ page, context }) => {
  await servePage(context, 'export.html', await bundlePage(join(import.meta.dirname, 'large-export-page.ts')))
  await page.goto('export.html')
  let answers = 0
  const work = await workOf(page, async () => {
    const file = await page.evaluate(() => largeExport())
    expect(file.bytes).toBeGreaterThan(300e6)
    expect(file.end).toContain('"folders":{"tr":[],"ex":[]}}')
    answers = file.answers
  })
  expectUnder('work between two answers, on average', work / answers, 100)
})
