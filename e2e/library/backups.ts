import { readFileSync } from 'node:fs'
import type { Page } from '../harness.ts'

/** A coach's steps with backup files. */

export interface SavedFile {
  name: string
  buffer: Buffer
}

/** The last button with this name. If a dialog is open, that is the dialog's, not the one on the page behind it. */
export const buttonOnTop = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).last()

export async function downloadBy(page: Page, name: string): Promise<SavedFile> {
  const [download] = await Promise.all([page.waitForEvent('download'), buttonOnTop(page, name).click()])
  return { name: download.suggestedFilename(), buffer: readFileSync(await download.path()) }
}

/** Gives the import a file, and waits until it has been read. */
export async function chooseFile(page: Page, file: SavedFile): Promise<void> {
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    buttonOnTop(page, 'Elegir archivo…').click(),
  ])
  await chooser.setFiles({ ...file, mimeType: 'application/json' })
  await page.locator('.backup-file').or(page.getByRole('alert')).waitFor()
}
