import { readLocal } from '../../common/local-storage.ts'
import { type FigureSheet, normalizeSheet, uid } from '../engine/sheet.ts'
import { device, entriesOf, type KeptStore, takeEarlier } from './device.ts'

/**
 * "Mis láminas", the sheets that the user keeps on the device, the latest first. All windows share them, also the
 * planner, which shows this page in a frame. Every function that changes them answers whether the change was stored.
 */
let entries: readonly unknown[] | undefined

const EARLIER = 'velmar-fisico-lib'

export const NOT_KEPT = 'No se pudo guardar: no hay espacio o el navegador no lo permite.'

/** Reads the user's sheets, now and whenever another window has changed them, and then calls `changed`. */
export async function openOwnSheets(changed: () => void): Promise<void> {
  const read = async () => {
    // Changes nothing, but reads the entries and takes over those that an earlier version of the app has stored.
    await change(entries => entries)
    changed()
  }
  device.follow(read)
  globalThis.addEventListener?.('storage', ({ key }) => key === EARLIER && void read())
  await read()
}

/**
 * What is drawn and written on a sheet, as text that can be compared. It leaves out what a save changes: the id, the
 * date, and `sample`, which marks the example.
 */
export function contentOf(sheet: FigureSheet): string {
  return JSON.stringify(normalizeSheet(sheet), (key, value) => (NO_CONTENT.has(key) ? undefined : value))
}
const NO_CONTENT: ReadonlySet<string> = new Set(['id', 'fecha', 'sample'])

/** Every stored entry, also damaged ones that can't be read as sheets: they are counted and kept. */
export function lib(): readonly unknown[] {
  return entries ?? []
}

/** A new sheet each time, so that edits never reach the stored one. */
export function ownSheet(id: string): FigureSheet | null {
  return normalizeSheet(lib().find(entry => idOf(entry) === id))
}

/** Whether the library has the same sheet, under another id. */
export function hasTwin(sheet: FigureSheet): boolean {
  const content = contentOf(sheet)
  return !ownSheet(sheet.id) && lib().some(entry => contentOf(entry as FigureSheet) === content)
}

/** Adds a new sheet at the top of the list. One that is in the list already is replaced where it stands. */
export function putOwnSheet(sheet: FigureSheet): Promise<boolean> {
  // `normalizeSheet` drops `vcache`, the memory of the view shown before, which can be half of a sheet's size.
  const entry = normalizeSheet(sheet)!
  return change(entries => {
    const place = entries.findIndex(entry => idOf(entry) === sheet.id)
    return place < 0 ? [entry, ...entries] : entries.with(place, entry)
  })
}

export function duplicateOwnSheet(sheet: FigureSheet): Promise<boolean> {
  return change(entries => [copyOf(sheet), ...entries])
}

export function deleteOwnSheet(id: string): Promise<boolean> {
  return change(entries => entries.filter(entry => idOf(entry) !== id))
}

type Entries = readonly unknown[]

/** Changes the entries as they are stored at that moment, not as this window has read them. */
async function change(edit: (entries: Entries) => Entries): Promise<boolean> {
  let before: Entries | undefined
  let after: Entries = []
  let isNews = false
  const isStored = await device.change('kept', async kept => {
    const stored = ((await kept.get('library')) ?? []) as Entries
    before = await withEarlier(kept, stored)
    after = edit(before)
    isNews = after !== stored
    if (isNews) await kept.put(after, 'library')
  })
  // If the change can't be stored, the list shows what it had or, if it wasn't read yet, the sheets of earlier versions.
  entries = isStored ? after : (before ?? entries ?? entriesOf(readLocal(EARLIER)))
  if (isStored && isNews) device.tell('library')
  return isStored
}

/**
 * Adds the sheets that an earlier version of the app has newly stored, perhaps in another tab. If `stored` has a sheet
 * with the same id, the new one is added as a copy.
 */
async function withEarlier(kept: KeptStore, stored: Entries): Promise<Entries> {
  const fresh = await takeEarlier(kept, EARLIER)
  if (!fresh.length) return stored
  const ids = new Set(stored.map(idOf).filter(Boolean))
  return [...fresh.map(entry => (ids.has(idOf(entry)) ? copyOf(entry as FigureSheet) : entry)), ...stored]
}

function copyOf(sheet: FigureSheet): FigureSheet {
  return { ...sheet, id: uid(), nombre: `${sheet.nombre} (copia)` }
}

/** A day as the cards show it: 5/3/2025. */
export function dayText(date: Date): string {
  return [date.getDate(), date.getMonth() + 1, date.getFullYear()].join('/')
}

function idOf(entry: unknown): unknown {
  return (entry as Partial<FigureSheet> | null)?.id
}
