import type { Page } from '../planner/planner.ts'

interface Cloud {
  write(path: string, document: object): void
}

/**
 * Fills a profile's library before the planner opens. Marks the device as one that has already put the sessions of earlier
 * versions of the app into folders: otherwise the planner would begin by doing so.
 */
export async function stock(page: Page, cloud: Cloud, tree: string) {
  // This runs in frames, too. One that has failed to load has no storage.
  await page.addInitScript(key => window === top && localStorage.setItem(key, '1'), `velmar-fijos-v1-${tree}`)
  let saves = 0
  // Each item is older than the one before. As lists begin with the newest, they show the items in the order of the calls.
  const savedAt = () => Date.now() - 3_600_000 * ++saves
  return {
    session(id: string, name: string, fields: object = {}, blocks: object[] = []) {
      const figures = { count: blocks.length, cx: 0, tmin: {}, savedAt: savedAt() }
      cloud.write(`${tree}/saved/${id}`, { name, title: name, ...figures, ...fields })
      for (const [ord, block] of blocks.entries())
        cloud.write(`${tree}/saved/${id}/blocks/b${ord}`, { ...block, ord })
    },
    exercise(id: string, name: string, fields: object = {}) {
      const exercise = { name, type: 'principal', dur: 10, ...fields }
      // If the thumbnail's version (`thv`) or `cx` were missing, the planner would begin by adding them.
      cloud.write(`${tree}/ex/${id}`, { thv: 3, cx: false, savedAt: savedAt(), ...exercise })
      cloud.write(`${tree}/exb/${id}`, { ...exercise, th: '' })
    },
    place(tid: string, date: string, team: string) {
      cloud.write(`${tree}/cal/${tid}-${date}`, { tid, date, team })
    },
    folders(fold: { tr?: object[]; ex?: object[] }, fmap: Record<string, string> = {}) {
      cloud.write(`${tree}/opts/lists`, { fold, fmap })
    },
  }
}

export function card(page: Page, name: string) {
  return page.getByRole('article', { name, exact: true })
}

/** The names of the listed items, in their order. */
export function listedNames(page: Page) {
  return page.locator('.item-card .card-name')
}

export function folderCard(page: Page, name: string) {
  return page.locator('.folder-card').filter({ has: page.getByRole('button', { name, exact: true }) })
}

export async function goTo(page: Page, place: string): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: place, exact: true }).click()
  await page.getByRole('heading', { level: 2, name: place }).waitFor()
}

export async function openSettings(page: Page, section: string): Promise<void> {
  await page.getByRole('button', { name: /^Perfil: / }).click()
  await page.getByRole('menuitem', { name: 'Configuración', exact: true }).click()
  await page.getByRole('button', { name: new RegExp(`^${section}`) }).click()
}
