import { readFile } from 'node:fs/promises'
import type { Download } from '@playwright/test'
import { getDocument, OPS } from 'pdfjs-dist/legacy/build/pdf.mjs'
import { answer } from '../editing/editor.ts'
import type { Page } from '../harness.ts'

/** Downloads the report whose preview is open; `name` takes the place of the proposed one. */
export async function downloadReport(page: Page, name?: string): Promise<Download> {
  await answer(page, 'Descargar PDF')
  if (name !== undefined) await page.getByLabel('Nombre del informe').fill(name)
  const download = page.waitForEvent('download')
  await answer(page, 'Descargar')
  return download
}

/** What a downloaded report shows. */
export async function readReport(download: Download) {
  const data = new Uint8Array(await readFile(await download.path()))
  const report = { bytes: data.length, text: '', pictures: 0, pages: 0 }
  const loading = getDocument({ data, verbosity: 0 })
  const pdf = await loading.promise
  for (; report.pages < pdf.numPages; report.pages++) {
    const sheet = await pdf.getPage(report.pages + 1)
    const [{ items }, { fnArray }] = await Promise.all([sheet.getTextContent(), sheet.getOperatorList()])
    report.text += items.map(item => ('str' in item ? `${item.str} ` : '')).join('')
    report.pictures += fnArray.filter(step => step === OPS.paintImageXObject).length
  }
  await loading.destroy()
  return { ...report, text: report.text.replace(/\s+/g, ' ') }
}

/** Pictures as large and as busy as a board's, each a different one. */
export function boardPictures(page: Page, count: number): Promise<string[]> {
  return page.evaluate(count => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1600, height: 1016 })
    const pen = canvas.getContext('2d')!
    return Array.from({ length: count }, (_, picture) => {
      pen.fillStyle = '#2f6b43'
      pen.fillRect(0, 0, 1600, 1016)
      for (let i = 0; i < 60; i++) {
        pen.strokeStyle = `hsl(${i * 47} 80% 75%)`
        pen.lineWidth = 4
        pen.strokeRect((i * 211 + picture * 37) % 1500, (i * 137) % 900, 90, 90)
      }
      return canvas.toDataURL('image/jpeg', 0.85)
    })
  }, count)
}
