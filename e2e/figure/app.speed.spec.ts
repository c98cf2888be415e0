import type { Locator } from '@playwright/test'
import { blank } from '../../fisico/engine/sheet.ts'
import { phone } from '../harness.ts'
import { expectUnder, expectUsuallyUnder, medianOfTries } from '../speed.ts'
import { workUntilShown } from '../work.ts'
import { type App, expect, test } from './app.ts'
import { test as planned } from './planner.ts'

/** Presses a tab. Returns how many milliseconds the page works on that. */
function workOfPress(app: App, tab: Locator): Promise<number> {
  return workUntilShown(app.page, () => tab.evaluate((it: HTMLElement) => it.click()))
}

/** Types into the search field. Returns how many milliseconds the page works on that. */
function workOfTyping(app: App, text: string): Promise<number> {
  const search = app.page.getByRole('searchbox', { name: 'Buscar', exact: true })
  return workUntilShown(app.page, () =>
    search.evaluate((it, text) => {
      ;(it as HTMLInputElement).value = text
      it.dispatchEvent(new Event('input'))
    }, text),
  )
}

/** As many sheets as a coach makes in years, each with a movement, equipment and notes. */
const sheets = Array.from({ length: 300 }, (_, i) => {
  const sheet = blank()
  sheet.frames.fin = structuredClone(sheet.frames.ini)
  for (const point of Object.values(sheet.frames.fin)) point[0] += i % 40
  return {
    ...sheet,
    nombre: `Ejercicio ${i}`,
    items: ['kettlebell', 'cono', 'e_cajon'].map((t, j) => ({
      id: `i${j}`,
      t,
      x: 60 * j,
      y: 270,
      esc: j === 2,
    })),
    texts: [{ id: 't', s: 'Baja en 3 s', x: 300, y: 100 }],
    trails: ['manoD'],
    arcs: [{ id: 'a', g: 'rodilla', s: 'D', m: '' }],
  }
})

test.describe('with 300 own sheets', () => {
  test.use({ ...phone, stored: { 'velmar-fisico-lib': sheets } })

  test('the library opens and searches quickly', async ({ app, page }) => {
    const open = await medianOfTries(async () => {
      // Another window renames all sheets, so that the library has to make every card anew.
      await app.tab(/^Predeterminadas/).click()
      await page.evaluate(
        () =>
          new Promise<void>(resolve => {
            const opening = indexedDB.open('velmar-fisico')
            opening.onsuccess = () => {
              const kept = opening.result.transaction('kept', 'readwrite').objectStore('kept')
              const reading = kept.get('library')
              reading.onsuccess = () => {
                for (const sheet of reading.result) sheet.nombre += ' nuevo'
                kept.put(reading.result, 'library').onsuccess = () => resolve()
              }
            }
          }),
      )
      await page.evaluate(() => new BroadcastChannel('velmar-fisico').postMessage('library'))
      await page.waitForTimeout(500)
      return workOfPress(app, app.tab('Mis láminas · 300'))
    })
    const key = await medianOfTries(async () => {
      await workOfTyping(app, '')
      return workOfTyping(app, '1')
    })
    expectUnder('opening 300 sheets', open, 400)
    expectUnder('a key in their search', key, open / 3)
  })
})

test('predefined exercises open quickly, and quicker the second time', async ({ app, page }) => {
  const [ownTab, predefinedTab] = [app.tab(/Mis láminas/), app.tab(/Predeterminadas/)]
  const visitFirst = async () => {
    await page.reload()
    return workOfPress(app, predefinedTab)
  }
  await expectUsuallyUnder(async () => [['the first visit', await visitFirst(), 300]])
  const visitAgain = async () => {
    await workOfPress(app, ownTab)
    return workOfPress(app, predefinedTab)
  }
  // A tenth of what the first visit may take.
  await expectUsuallyUnder(async () => [['a later visit', await visitAgain(), 30]])
  const search = async () => {
    await workOfTyping(app, '')
    return workOfTyping(app, 's')
  }
  await expectUsuallyUnder(async () => [['a search', await search(), 60]])
})

// The planner gets two pictures of each sheet: the drawing alone, and the drawing on a branded card.
planned('a predefined exercise reaches the planner, with both pictures, in a moment', async ({ planner }) => {
  await planner.editor.getByRole('tab', { name: /Predeterminadas/ }).click()
  await planner.editorButton(/^Fuerza/).click()
  const card = planner.editorButton(/^Sentadilla goblet/)
  const send = async () => {
    const sent = (await planner.sentTypes()).length
    const begun = Date.now()
    await card.evaluate((it: HTMLElement) => it.click())
    await expect.poll(() => planner.sentTypes(), { intervals: [20] }).toHaveLength(sent + 1)
    return Date.now() - begun
  }
  await expectUsuallyUnder(async () => [['both pictures', await send(), 1500]])
})
