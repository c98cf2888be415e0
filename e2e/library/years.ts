import type { LocalCloud } from '../../cloud/server.ts'
import { addDays } from '../../planner/core/time/dates.ts'
import type { Page } from '../planner/planner.ts'
import { stock } from './stock.ts'

const SUBJECTS = ['Blocaje', 'Salidas por alto', 'Caídas laterales', 'Saques', 'Juego de pies']
const PARTS = ['calentamiento', 'fisico', 'principal', 'calma']

/** Stores years of a coach's work, none of it in folders; with a `share` of 0.5, only half as much. */
export async function stockYears(page: Page, cloud: LocalCloud, tree: string, share: number) {
  const library = await stock(page, cloud, tree)
  const pictures = await page.evaluate(noisyPictures)
  const name = (n: number) => `${SUBJECTS[n % SUBJECTS.length]} ${n}`
  for (let n = 0; n < 1000 * share; n++) {
    library.session(`t${n}`, name(n), { count: 6, total: 60, tmin: { calentamiento: 15, principal: 45 } })
    // Puts each session on two days, spread over three seasons and eight teams.
    for (const day of [n, n + 90]) library.place(`t${n}`, addDays('2023-07-01', day), `Equipo ${1 + (n % 8)}`)
  }
  for (let n = 0; n < 600 * share; n++) {
    const th = pictures[n % pictures.length]
    cloud.write(`${tree}/ex/x${n}`, {
      name: name(n),
      type: PARTS[n % 4],
      dur: 10,
      th,
      thv: 3,
      cx: false,
      savedAt: n,
    })
  }
  const folders = Array.from({ length: 50 * share }, (_, n) => ({ id: `f${n}`, name: `Carpeta ${n}` }))
  library.folders({ tr: folders, ex: folders })
  return library
}

/** Thumbnails of 40 to 120 KB. */
function noisyPictures(): string[] {
  return [260, 330, 400].map(width => {
    const canvas = Object.assign(document.createElement('canvas'), { width, height: (width * 5) / 8 })
    const pixels = new ImageData(canvas.width, canvas.height)
    pixels.data.set(pixels.data.map((_, n) => (n % 4 === 3 ? 255 : 256 * Math.random())))
    canvas.getContext('2d')!.putImageData(pixels, 0, 0)
    return canvas.toDataURL('image/jpeg', 0.85)
  })
}
