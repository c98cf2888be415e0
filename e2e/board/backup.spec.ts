import { phoneSideways } from '../harness.ts'
import { expect, onStage, openApp, type Page, placeItems, storedBoards, test } from './app.ts'
import { Coach } from './editor.ts'

const settings = (page: Page) => page.getByRole('dialog', { name: 'Ajustes' })

/** The boards outside the folder of examples, each as its title and its number of items. */
const boards = async (page: Page) =>
  (await storedBoards(page)).flatMap(({ folder, title, items }) =>
    folder ? [] : `${title}: ${items.length}`,
  )

async function openBackups(page: Page): Promise<void> {
  await page.click('#bSettings')
  await settings(page)
    .getByRole('button', { name: /^Copia de seguridad/ })
    .click()
}

async function backUp(page: Page): Promise<string> {
  await openBackups(page)
  await page.getByRole('button', { name: 'Guardar copia…' }).click()
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: /^Guardar copia \(/ }).click()
  const file = await (await download).path()
  await settings(page).getByRole('button', { name: 'Cerrar' }).click()
  return file
}

async function restore(page: Page, file: string): Promise<void> {
  await openBackups(page)
  const choosing = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Restaurar copia' }).click()
  await (await choosing).setFiles(file)
  await expect(page.locator('#toast.show')).toContainText('Copia restaurada')
  await settings(page).getByRole('button', { name: 'Cerrar' }).click()
}

async function drawAndSave(page: Page, ...spots: [number, number][]): Promise<void> {
  await placeItems(new Coach(page), 'tok:pl', spots)
  await page.keyboard.press('Control+s')
  await expect(page.locator('#bSave .dot')).toHaveCount(0)
}

test('backups bring boards from the laptop to the phone and back, and no drawing is lost', async ({
  app,
  page: laptop,
  newDevice,
}) => {
  const mobile = await newDevice(phoneSideways)
  await openApp(mobile)
  await laptop.click('#bBoards')
  await laptop.getByRole('button', { name: 'Nueva pizarra', exact: true }).click()
  await laptop.fill('#title', 'Salidas')
  await placeItems(app, 'tok:pl', [[-12, 4]])
  // A backup contains even a board that was never saved.
  await restore(mobile, await backUp(laptop))
  expect([await boards(mobile), await boards(laptop)]).toEqual([['Salidas: 1'], []])
  await laptop.keyboard.press('Control+s')
  await laptop.getByRole('button', { name: 'Como pizarra' }).click()
  await expect(laptop.locator('#bSave .dot')).toHaveCount(0)

  // Only the phone's board is changed: the phone's backup brings the laptop up to date.
  await mobile.tap('#bBoards')
  await mobile.getByRole('button', { name: 'Abrir Salidas' }).tap()
  await drawAndSave(mobile, [-10, 8])
  const phoneBackup = await backUp(mobile)
  await restore(laptop, phoneBackup)
  await expect(onStage(laptop)).toHaveCount(2)
  expect(await boards(laptop)).toEqual(['Salidas: 2'])

  // Both boards are changed: the one in the file replaces the other, which is kept as a copy. Restoring the same file again
  // adds no further copy.
  await drawAndSave(mobile, [-14, 6], [-14, 8])
  await drawAndSave(laptop, [-14, 6])
  const file = await backUp(laptop)
  await restore(mobile, file)
  await restore(mobile, file)
  await restore(laptop, await backUp(mobile))
  for (const page of [mobile, laptop])
    expect((await boards(page)).sort()).toEqual(['Salidas (copia): 4', 'Salidas: 3'])

  // An old backup brings the old board back, and the newer one is kept as a copy.
  await restore(laptop, phoneBackup)
  await restore(laptop, phoneBackup)
  expect((await boards(laptop)).sort()).toEqual(['Salidas (copia): 3', 'Salidas (copia): 4', 'Salidas: 2'])
})
