import { type FigureSheet, slim, uid } from '../engine/sheet.ts'
import { store } from '../engine/store.ts'

/**
 * "Mis láminas", the sheets that the user keeps on the device, the latest first. They are read anew each time:
 * the planner's frame and other tabs write to the same place. Each change answers whether it could be stored.
 */
const KEY = 'velmar-fisico-lib'

export const DEVICE_FULL = 'No se pudo guardar: no queda espacio en el dispositivo.'

/** What is drawn and written on a sheet, to be compared: saving it, or reading an old one, changes nothing else. */
export function contentOf(sheet: FigureSheet): string {
  return JSON.stringify(slim(sheet), (key, value) => (NO_CONTENT.has(key) ? undefined : value))
}
const NO_CONTENT: ReadonlySet<string> = new Set(['id', 'fecha', 'sample'])

/** Every stored entry, also those that are no sheets any more: they are counted and kept. */
export function lib(): unknown[] {
  return store.get<unknown[]>(KEY, [])
}

export function ownSheet(id: string): FigureSheet | null {
  return slim(lib().find(entry => idOf(entry) === id))
}

/** A sheet that is saved again keeps its place. */
export function putOwnSheet(sheet: FigureSheet): boolean {
  // Without what leads back to an earlier view: it can be half of a sheet's size.
  const entry = slim(sheet)
  const entries = lib()
  const place = entries.findIndex(entry => idOf(entry) === sheet.id)
  if (place < 0) entries.unshift(entry)
  else entries[place] = entry
  return store.set(KEY, entries)
}

export function duplicateOwnSheet(sheet: FigureSheet): boolean {
  return store.set(KEY, [{ ...sheet, id: uid(), nombre: `${sheet.nombre} (copia)` }, ...lib()])
}

export function deleteOwnSheet(id: string): boolean {
  return store.set(
    KEY,
    lib().filter(entry => idOf(entry) !== id),
  )
}

/** A day as the cards show it: 5/3/2025. */
export function dayText(date: Date): string {
  return [date.getDate(), date.getMonth() + 1, date.getFullYear()].join('/')
}

function idOf(entry: unknown): unknown {
  return (entry as Partial<FigureSheet> | null)?.id
}
