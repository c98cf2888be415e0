import { bundlePage, servePage } from '../bundle.ts'
import { test as base, type Page } from '../harness.ts'
import type {} from './model-page.ts'

/** A page that holds the board's model as `model`, without the app around it. */
export const test = base.extend<{ modelPage: Page }, { modelHtml: string }>({
  modelHtml: [
    // biome-ignore lint/correctness/noEmptyPattern: the test tool reads the names from this pattern
    async ({}, use) => use(await bundlePage(`${import.meta.dirname}/model-page.ts`)),
    { scope: 'worker' },
  ],
  modelPage: async ({ page, context, modelHtml }, use) => {
    await servePage(context, 'board-model.html', modelHtml)
    await page.goto('board-model.html')
    await use(page)
  },
})
