import type { Page } from '@playwright/test'

/**
 * Imitates a browser that lets a page share files only while it handles a press. The page's title then has the names of the
 * shared files.
 */
export async function standInForShareSheet(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const press = { isActive: false }
    addEventListener(
      'click',
      () => {
        press.isActive = true
        setTimeout(() => Object.assign(press, { isActive: false }))
      },
      true,
    )
    Object.defineProperty(navigator, 'userActivation', { value: press })
    navigator.canShare = () => true
    navigator.share = async data => {
      if (!press.isActive) throw new DOMException('No press.', 'NotAllowedError')
      document.title = data!.files!.map(({ name }) => name).join()
    }
  })
}
