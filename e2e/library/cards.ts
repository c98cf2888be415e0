import type { Locator } from '@playwright/test'
import { expect, type Page } from '../planner/planner.ts'
import { sendTouch } from '../touch.ts'
import { card } from './stock.ts'

/** What a coach does with cards and folders, in the list of sessions or that of exercises. */

/** Presses one of a card's buttons. */
export async function pressOn(page: Page, item: string, button: string): Promise<void> {
  await card(page, item).getByRole('button', { name: button, exact: true }).click()
}

export function menuEntry(page: Page, name: string): Locator {
  const options = { name, exact: true }
  return page.getByRole('menuitem', options).or(page.getByRole('menuitemradio', options))
}

/** Opens a card's menu and chooses these entries, one after the other. */
export async function fromCardMenu(page: Page, item: string, ...entries: string[]): Promise<void> {
  await pressOn(page, item, 'Ajustes')
  for (const entry of entries) await menuEntry(page, entry).click()
}

export function folderNames(page: Page): Locator {
  return page.locator('.folder-card-name')
}

export async function openFolder(page: Page, name: string): Promise<void> {
  await folderNames(page).getByText(name, { exact: true }).click()
  await page.locator('.folder-header').getByRole('heading', { name }).waitFor()
}

/** Makes a folder in the open one, or at the top level. */
export async function createFolder(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: /^Nueva (sub)?carpeta$/ }).click()
  await page.getByPlaceholder('Nombre de la carpeta').fill(name)
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog')).toBeHidden()
}

/** Holds a finger on `target` until `opened` shows. */
export async function touchUntil(target: Locator, opened: Locator): Promise<void> {
  await target.evaluate(element => element.scrollIntoView({ block: 'center' }))
  const { x, y, width, height } = (await target.boundingBox())!
  await sendTouch(target.page(), 'touchStart', [{ x: x + width / 2, y: y + height / 2 }])
  await opened.waitFor()
  await sendTouch(target.page(), 'touchEnd', [])
}

/** Downloads the report from its preview, and returns the file's name. */
export async function downloadedReportName(page: Page): Promise<string> {
  await page.getByRole('button', { name: 'Descargar PDF' }).click({ timeout: 30_000 })
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Descargar', exact: true }).click()
  return (await download).suggestedFilename()
}

/** A long list grows as it is scrolled, so a card near its end takes several goes. */
export async function scrollDownTo(target: Locator): Promise<void> {
  await expect(async () => {
    await target.page().evaluate(() => window.scrollTo(0, document.documentElement.scrollHeight))
    await expect(target).toBeInViewport({ timeout: 200 })
  }).toPass({ intervals: [0] })
}
