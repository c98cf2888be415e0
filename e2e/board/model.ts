import { bundlePage, servePage } from '../bundle.ts'
import { test as base, type Page } from '../harness.ts'
import type {} from './model-page.ts'

/** A page that holds the board's model as `model`, without the app around it. */
export const test = base.extend<{ modelPage: Page }>({
  modelPage: async ({ page, context }, use) => {
    await servePage(context, 'board-model.html', await bundlePage(`${import.meta.dirname}/model-page.ts`))
    await page.goto('board-model.html')
    await use(page)
  },
})
