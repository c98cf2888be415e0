import { newBlockId, newId } from '../../../core/base/ids.ts'
import { sameJson } from '../../../core/base/same-json.ts'
import { listOf, recordOf, textOf } from '../../../core/base/stored.ts'
import { type Block, normalizeBlocks, sortBlocksByPart } from '../../../core/blocks/block.ts'
import type { CalendarPlace } from '../../../core/sessions/session-store.ts'
import { exerciseChangeLabel, exerciseLabel } from '../../editor/change-labels.ts'
import type { Versions } from '../../editor/working-copy.ts'

/** When and for whom a session is, stored in its calendar place only. An empty field has its automatic value. */
export interface SessionHeader {
  readonly team: string
  /** YYYY-MM-DD */
  readonly date: string
  /** Season and mesocycle. */
  readonly ses: string
  readonly mes: string
  /** Which slot of the team's timetable on that day, as text. */
  readonly sj: string
  /** Start and end, HH:MM. */
  readonly ts: string
  readonly te: string
  /** Practice field. */
  readonly fc: string
  /** The calendar place that it is written into; empty for none yet. */
  readonly pid: string
}

/** What a session says on each of its days, and in its copies. */
export interface SessionContent {
  /** Empty: the default name. */
  readonly title: string
  /** Always in the order of their parts. */
  readonly blocks: readonly Block[]
}

export interface SessionEditorState extends SessionHeader, SessionContent {
  /** Whether the editor was opened from a day of the calendar: it edits that day, even if this gets another session. */
  readonly onDay: boolean
  /** The saved session; empty until the first save. */
  readonly cur: string
  /**
   * The id for the session that the next save may create, a new one or a copy. It is kept until a save has succeeded, in the
   * recovery snapshot too, so that repeating an interrupted save creates no second session. It also tells apart the sessions
   * of one undo history, between which "Nuevo" was pressed.
   */
  readonly next: string
}

/** No slot, time or field of its own: the session has those of the day's first slot. */
export const noOwnSlot = { sj: '', ts: '', te: '', fc: '' } as const

export const noHeader: SessionHeader = { ...noOwnSlot, team: '', date: '', ses: '', mes: '', pid: '' }

export function emptySession(): SessionEditorState {
  return { ...noHeader, onDay: false, title: '', blocks: [], cur: '', next: newId('t') }
}

/** Reads the state in a recovery snapshot, which may be incomplete or damaged. */
export function normalizeSessionState(stored: unknown, cur: string): SessionEditorState {
  const state = recordOf(stored)
  const { onDay, blocks, ...texts } = emptySession()
  const kept = Object.entries<string>(texts).map(([field, text]) => [field, textOf(state[field]) || text])
  const docs = listOf(state.blocks).map(data => ({ id: textOf(recordOf(data).id) || newBlockId(), data }))
  return {
    ...texts,
    ...Object.fromEntries(kept),
    onDay: state.onDay === true,
    blocks: sortBlocksByPart(normalizeBlocks(docs)),
    cur,
  }
}

export function headerOfPlace(place: CalendarPlace): SessionHeader {
  const { id, team, date, ses = '', mes = '', sj, ts = '', te = '', fc = '' } = place
  return { pid: id, team, date, ses, mes, sj: textOf(sj), ts, te, fc }
}

export function headerOf(session: SessionHeader): SessionHeader {
  const { pid, team, date, ses, mes, sj, ts, te, fc } = session
  return { pid, team, date, ses, mes, sj, ts, te, fc }
}

export function isSessionDirty({ state, clean }: Versions<SessionEditorState>): boolean {
  return state.cur ? !sameJson(state, clean) : hasSessionContent(state)
}

/** A session with nothing but repetitions and participants isn't worth keeping. */
function hasSessionContent({ title, blocks }: SessionEditorState): boolean {
  const hasContent = ({ dur, text, name, img, ph, setup, cats, mats }: Block) =>
    dur || text || name || img || ph?.length || setup || cats.length || mats.length
  return !!title || blocks.some(hasContent)
}

const FIELD_LABELS = [
  ['title', 'Nombre de la sesión'],
  ['team', 'Equipo'],
  ['date', 'Fecha'],
  ['ses', 'Temporada'],
  ['mes', 'Mesociclo'],
  ['sj', 'Sesión'],
] as const

/** Names a step of the undo history. */
export function sessionChangeLabel(before: SessionEditorState, after: SessionEditorState): string {
  const field = FIELD_LABELS.find(([field]) => before[field] !== after[field])
  if (field) return field[1]
  if (after.blocks.length > before.blocks.length) return `Añadido ${onlyIn(after, before)}`
  if (after.blocks.length < before.blocks.length) return `Quitado ${onlyIn(before, after)}`

  const pairs = before.blocks.map((block, index) => [block, after.blocks[index]!] as const)
  if (pairs.some(([one, other]) => one.id !== other.id)) return 'Movido un ejercicio'
  const changed = pairs.find(pair => !sameJson(...pair))
  return changed ? exerciseChangeLabel(...changed) : 'Cambio'
}

function onlyIn(state: SessionEditorState, other: SessionEditorState): string {
  const block = state.blocks.find(({ id }) => !other.blocks.some(known => known.id === id))
  return block ? exerciseLabel(block) : 'un ejercicio'
}
