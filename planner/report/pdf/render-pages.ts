import { GlobalWorkerOptions, getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
// Imported as text, the worker's code loads with this module. By its address, every report would need the network for it.
import workerCode from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?raw'
import { newCanvas } from '../../../common/image.ts'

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
      pages.push(canvas.toDataURL('image/jpeg', 0.85))
    }
    return pages
  } finally {
    // Each rendering has a worker of its own.
    await loading.destroy()
  }
}
