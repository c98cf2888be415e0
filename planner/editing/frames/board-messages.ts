import { isRecord, recordOf, type StoredRecord } from '../../core/base/stored.ts'

/** A board with its picture, as the board app hands it back. */
export interface SavedBoard {
  readonly board: StoredRecord
  /** A PNG data URL. */
  readonly image: string
}

export interface SavedSlot extends SavedBoard {
  /** 0 is the exercise's own picture, the others are its phases. */
  readonly n: number
}

/** Resolves to nothing once the Block has what was drawn, else to a sentence that tells the coach why not. */
export type SaveOutcome = Promise<string | undefined>

/** All boards of an exercise, to be edited at once. */
export interface PhaseBridge {
  /** The boards and their slots. The opened slot is always listed: if it has no board, `board` is null. */
  readonly list: readonly { readonly n: number; readonly board: unknown }[]
  /** The slot that was opened. */
  readonly cur: number
  /** The largest number of boards. There may be more if two devices have each added one. */
  readonly max: number
  /** The ids of the phases, which are the slots after the first. */
  readonly phases: readonly string[]
  /** The slots that hold a photo, except the opened one. */
  readonly fotos: readonly number[]
  onSave(slots: readonly SavedSlot[], title: string): SaveOutcome
}

const MAX_PREFS = 20
const MAX_PREF_LENGTH = 20

export function readSavedBoard({ board, image }: StoredRecord): SavedBoard | undefined {
  return isRecord(board) && typeof image === 'string' ? { board, image } : undefined
}

export function readSavedSlots(entries: readonly unknown[]): SavedSlot[] {
  return entries.map(recordOf).flatMap(({ n, ...entry }) => {
    const saved = readSavedBoard(entry)
    return saved && typeof n === 'number' && Number.isInteger(n) && n >= 0 ? [{ n, ...saved }] : []
  })
}

/** What is kept of the board's preferences: a few small values, whatever they mean. */
export function readBoardPrefs(prefs: StoredRecord): StoredRecord {
  const isSmall = (value: unknown) =>
    typeof value === 'boolean' ||
    typeof value === 'number' ||
    (typeof value === 'string' && value.length <= MAX_PREF_LENGTH)
  const entries = Object.entries(prefs).filter(([, value]) => isSmall(value))
  return Object.fromEntries(entries.slice(0, MAX_PREFS))
}
