import { clamp } from '../../../common/clamp.ts'
import { openBoard } from '../../editor/commands/open-board.ts'
import { contentOf, newBoard } from '../../model/board.ts'
import { boardContext } from '../../model/context.ts'
import { markDirty } from '../../model/draft.ts'
import { renderBoardImage } from '../../model/export-image.ts'
import { deepClone, makeId } from '../../model/records.ts'
import { renderBoard } from '../../model/render-board.ts'
import { session } from '../../model/session.ts'
import type { Board } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'
import { copyBoard } from '../library/copy-board.ts'
import { normalizeImportedBoard } from '../library/import-board.ts'
import { boardPhases } from '../library/phases.ts'

/**
 * The planner's exercise that is being edited. It has several pictures, each a board or a photo. The boards are in
 * `session.saved`, which inside the planner exists in memory only.
 */
export const embeddedExercise = {
  /** False while a single board is edited. */
  on: false,
  /** How many pictures the exercise may have. It can come with more, if two devices have added some at once. */
  max: 4,
  /** Indices whose picture is a photo. */
  fotos: [] as number[],
  /** Indices whose board was deleted here. The planner may still have it. */
  gone: [] as number[],
}

/** The exercise's id in the `ex` of its boards. There is only one exercise at a time. */
const EXERCISE_ID = 'norba-ejercicio'

/** What `lookOf` returned for the planner's stored boards when they arrived, by the ids that they got in this app. */
const storedLooks = new Map<string, string>()

/** Complex exercises have four pictures: the starting positions, and three phases. */
export function isNormalExercise(): boolean {
  return embeddedExercise.max < 4
}

export function phaseIndexOf({ exN = 1 }: Board): number {
  return exN - 1
}

export function phaseShortLabel(index: number): string {
  if (isNormalExercise()) return String(index + 1)
  return index ? String(index) : 'Ini'
}

export function embeddedPhaseLabel(index: number): string {
  if (isNormalExercise()) return `Pizarra ${index + 1}`
  return index ? `Fase ${index}` : 'Disposición inicial'
}

type PlannerPhase = Partial<Record<'n' | 'board' | 'unsaved', unknown>>

/**
 * Takes over the boards that the planner sends, and opens the one with the index `current`. If that picture has no board
 * yet, it gets a copy of the board before it. Returns false if there is nothing to open.
 */
export function loadEmbeddedPhases(
  list: unknown,
  current: number,
  photos: unknown,
  title: string,
  max = 4,
): boolean {
  if (!Array.isArray(list)) return false
  embeddedExercise.max = clamp(Math.trunc(max), 2, 4)
  embeddedExercise.fotos = Array.isArray(photos) ? photos.filter(Number.isInteger) : []
  embeddedExercise.gone = []
  session.saved.clear()
  storedLooks.clear()

  const phases: Board[] = []
  let isMissing = false
  for (const entry of list as (PlannerPhase | null)[]) {
    if (!Number.isInteger(entry?.n)) continue
    const index = entry!.n as number
    const board = normalizeImportedBoard(entry!.board)
    if (!board) {
      // An unsaved entry without a board stands for a board that was deleted before the page was killed.
      if (entry!.unsaved) embeddedExercise.gone.push(index)
      isMissing ||= index === current
      continue
    }
    const phase = asPhase({ ...board, id: makeId() }, index, title)
    if (!entry!.unsaved) storedLooks.set(phase.id, lookOf(phase))
    phases.push(phase)
  }
  const before = isMissing && phaseBefore(phases, current)
  if (isMissing) phases.push(asPhase(before ? copyBoard(before) : newBoard(title), current, title))
  const open = phases.find(phase => phaseIndexOf(phase) === current) ?? phases[0]
  if (!open) return false

  for (const phase of phases) session.saved.set(phase.id, phase)
  // After the page was killed, the planner sends its unsaved boards again. If another picture has taken the index of such a
  // board since, and no other is free, the planner lists that picture as a photo, and the board replaces it.
  const replacing = phases.map(phaseIndexOf).filter(takePlaceOfPhoto)
  if (replacing.length) tellCreated(replacing[0]!, true)
  embeddedExercise.on = true
  // The phases panel starts folded if a normal exercise has only one board.
  session.pasMini = isNormalExercise() && phases.length < 2
  openBoard(open)
  if (before) markDirty()
  renderBoard()
  return true
}

/** Copies the open board back into `session.saved`, from where the exercise's boards are opened and saved. */
function storeOpenPhase(): void {
  const board = boardContext.board!
  board.ex = EXERCISE_ID
  session.saved.set(board.id, deepClone(board))
}

/** The exercise's boards in order, the open one as it is now. */
export function embeddedPhaseBoards(): readonly Board[] {
  storeOpenPhase()
  return boardPhases(boardContext.board!)
}

/** The boards that differ from what the planner has stored, by index. `board` is null for those that were deleted here. */
export function unsavedPhases(): { n: number; board: Board | null; unsaved: true }[] {
  const phases = embeddedPhaseBoards()
  const gone = embeddedExercise.gone.filter(n => !phases.some(phase => phaseIndexOf(phase) === n))
  return [
    ...phases
      .filter(board => storedLooks.get(board.id) !== lookOf(board))
      .map(({ thumb, ...board }) => ({ n: phaseIndexOf(board), board, unsaved: true as const })),
    ...gone.map(n => ({ n, board: null, unsaved: true as const })),
  ]
}

/** What is on a board, and what was chosen for its picture. */
function lookOf(board: Board): string {
  return JSON.stringify([contentOf(board), board.expo, board.sk?.exp])
}

export function switchEmbeddedPhase({ id }: Board): void {
  if (id === boardContext.board!.id) return
  storeOpenPhase()
  const board = session.saved.get(id)
  if (board) openPhaseKeepingTitle(board)
}

/** The index for a new board: after the last picture if there is room, else the first free one; null if there is none. */
export function nextFreePhaseIndex(): number | null {
  const used = [...session.saved.values()].map(phaseIndexOf)
  if (used.length >= embeddedExercise.max) return null
  const free: number[] = []
  for (let index = 1; index < embeddedExercise.max; index++) if (!used.includes(index)) free.push(index)
  const { fotos } = embeddedExercise
  const last = Math.max(...used, ...fotos)
  // A photo gives way only where nothing else is free.
  return free.find(index => index > last) ?? free.find(index => !fotos.includes(index)) ?? free[0] ?? null
}

export function addEmbeddedPhase(): void {
  const index = nextFreePhaseIndex()
  if (index === null) {
    const kind = isNormalExercise() ? 'normal' : 'complejo'
    showToast(`Un ejercicio ${kind} puede tener ${embeddedExercise.max} imágenes como máximo`)
    return
  }
  storeOpenPhase()
  const replacesPhoto = takePlaceOfPhoto(index)
  const phase = asPhase(copyBoard(boardContext.board!, { sinMiniatura: true }), index)
  session.saved.set(phase.id, phase)
  openPhaseKeepingTitle(phase)
  markDirty()
  renderBoard()
  tellCreated(index, replacesPhoto)
}

/** Removes the photo at an index, where a board takes its place. Returns whether there was one. */
function takePlaceOfPhoto(index: number): boolean {
  const { fotos } = embeddedExercise
  embeddedExercise.fotos = fotos.filter(photo => photo !== index)
  return fotos.includes(index)
}

function tellCreated(index: number, replacesPhoto: boolean): void {
  const news = replacesPhoto
    ? 'al guardar sustituirá a la foto que tenía en Norba'
    : 'es una copia de la anterior, mueve lo que cambia'
  showToast(`${embeddedPhaseLabel(index)} creada: ${news}`)
}

/** Deletes the open board and opens the one before it, or else the one after. */
export function deleteOpenPhase(): void {
  const open = boardContext.board!
  const phases = embeddedPhaseBoards()
  const place = phases.findIndex(({ id }) => id === open.id)
  const neighbour = phases[place - 1] ?? phases[place + 1]
  if (!neighbour) return
  session.saved.delete(open.id)
  embeddedExercise.gone.push(phaseIndexOf(open))
  openPhaseKeepingTitle(neighbour)
  markDirty()
  renderBoard()
  showToast(`${embeddedPhaseLabel(phaseIndexOf(open))} borrada`)
}

/** Gives each board a small picture; one that can't be painted goes without. */
export async function renderPhaseThumbs(boards: readonly Board[]): Promise<void> {
  for (const board of boards)
    try {
      const canvas = await renderBoardImage(board, { bg: 'dark', clean: true, width: 320 }, session.profile)
      board.thumb = canvas.toDataURL('image/jpeg', 0.75)
    } catch {}
}

/** Opens another board of the exercise. Title and unsaved changes belong to the whole exercise, and are kept. */
function openPhaseKeepingTitle(board: Board): void {
  const { dirty } = session
  const { title } = boardContext.board!
  openBoard(board)
  boardContext.board!.title = title
  if (dirty) markDirty()
  renderBoard()
}

function asPhase(board: Board, index: number, title = ''): Board {
  const phase: Board = { ...board, ex: EXERCISE_ID, exN: index + 1 }
  delete phase.tpl
  if (title) phase.title = title
  return phase
}

function phaseBefore(phases: readonly Board[], index: number): Board | undefined {
  return phases
    .filter(phase => phaseIndexOf(phase) < index)
    .sort((a, b) => phaseIndexOf(b) - phaseIndexOf(a))[0]
}
