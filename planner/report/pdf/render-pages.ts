import { GlobalWorkerOptions, getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
// Imports the worker's code as text, not its address: it loads with this module, and reports need no network for it.
import workerCode from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?raw'
import { canvasJpeg, newCanvas } from '../../../common/image.ts'

GlobalWorkerOptions.workerSrc = URL.createObjectURL(new Blob([workerCode], { type: 'text/javascript' }))

/** Pixels for each point of the page. */
const SCALE = 1.6

/** The pages of a PDF file as JPEG data URLs. */
export async function renderPdfPages(file: Blob): Promise<string[]> {
  const loading = getDocument({ data: await file.arrayBuffer(), isEvalSupported: false })
  try {
    const pdf = await loading.promise
    const pages: string[] = []
    for (let number = 1; number <= pdf.numPages; number++) {
      const page = await pdf.getPage(number)
      const viewport = page.getViewport({ scale: SCALE })
      const [canvas] = newCanvas(viewport.width, viewport.height)
      await page.render({ canvas, viewport }).promise
      pages.push(canvasJpeg(canvas, 0.85))
    }
    return pages
  } finally {
    // Ends the worker: each call starts one of its own.
    await loading.destroy()
  }
}
