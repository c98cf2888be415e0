import { isDataImage } from '../../../common/image.ts'
import { newBlockId } from '../base/ids.ts'
import { stableJson } from '../base/stable-json.ts'
import {
  type Every,
  flagOf,
  isRecord,
  listOf,
  maybeNumberOf,
  numberOf,
  recordOf,
  type StoredRecord,
  textOf,
  textsOf,
  withoutEmpty,
  withoutUndefined,
} from '../base/stored.ts'
import { type BlockType, blockTypeOf, blockTypes, type PerSideUnit, perSideUnits } from './catalogues.ts'

/** One exercise of a session, and the body of a library exercise. */
export interface Block {
  id: string
  type: BlockType
  name: string
  /** Minutes. */
  dur: number
  cats: string[]
  text: string
  /** "steps" shows each line of `text` as a numbered step. */
  dmode: TextMode
  /** Repetitions and variants. */
  vars: string
  /** The initial setup. */
  setup: string
  /** Goalkeepers and helpers. */
  gk: number
  aux: number
  mats: BlockMaterial[]
  /** The picture as a data URL. */
  img: string
  /** The id of the library exercise to which it is linked. */
  xid?: string
  /** The board that `img` was made from. */
  board?: BoardAttachment
  /** Shown beside numbered steps. */
  note?: string
  /** A complex exercise: its own board is the initial setup, `ph` are its phases. */
  cx?: true
  /** Steps are numbered on from one phase to the next. */
  cor?: true
  /** What "Auto" proposed at the last review, as `proposalSignature` writes it. */
  rl?: string
  /** What the second board is to the first one: "c" continues it, "v" is a variant. */
  rl2?: 'c' | 'v'
  ph?: BlockPhase[]

  // Only physical exercises use the fields below. An exercise that is moved to another part keeps them, in case it returns.
  ser?: number
  rep?: number
  por?: PerSideUnit
  /** The sheet of the physical exercise as JSON, and its large picture. */
  lam?: string
  imgD?: string
}

export type TextMode = 'text' | 'steps'

export interface BlockPhase {
  id: string
  img: string
  text: string
  dmode: TextMode
  board?: BoardAttachment
  note?: string
}

export interface BlockMaterial {
  name: string
  /** Not used: kept as it is stored, and empty in new materials. */
  e: string
  /** A missing count counts as one. */
  n?: number
}

/** A document of the board app; the planner doesn't look into it. */
export interface BoardAttachment {
  v: 1
  board: unknown
}

interface StoredBoard {
  v: 1
  json: string
}

interface StoredBlock {
  readonly id: string
  readonly data: unknown
}

/** How many phases a coach can add to an exercise. Stored ones may have more, if two devices have added one each. */
export const MAX_PHASES = 3

/** Stored blocks in the order of their positions. */
export function normalizeBlocks(docs: readonly StoredBlock[]): Block[] {
  return docs
    .map(({ id, data }) => ({ ord: numberOf(recordOf(data).ord), block: normalizeBlock(id, recordOf(data)) }))
    .sort((a, b) => a.ord - b.ord)
    .map(({ block }) => block)
}

function normalizeBlock(id: string, stored: StoredRecord): Block {
  const type = blockTypeOf(stored.type)
  const phases = listOf(stored.ph).map(normalizePhase)
  /** A physical exercise has these fields even when they are empty. */
  const physicalField = <T>(value: T) => (value || type === 'fisico' ? value : undefined)
  return withoutUndefined<Block>({
    id,
    type,
    name: textOf(stored.name),
    dur: numberOf(stored.dur),
    cats: Array.isArray(stored.cats) ? textsOf(stored.cats) : textsOf([stored.cat]).filter(Boolean),
    text: textOf(stored.text),
    dmode: textModeOf(stored.dmode),
    vars: textOf(stored.vars),
    setup: textOf(stored.setup),
    gk: numberOf(stored.gk),
    aux: numberOf(stored.aux),
    mats: listOf(stored.mats).flatMap(normalizeMaterial),
    img: pictureOf(stored.img),
    xid: textOf(stored.xid) || undefined,
    board: unpackBoard(stored.board),
    note: noteOf(stored),
    cx: flagOf(stored.cx),
    cor: flagOf(stored.cor),
    rl: textOf(stored.rl) || undefined,
    rl2: stored.rl2 === 'c' || stored.rl2 === 'v' ? stored.rl2 : undefined,
    ph: phases.length ? phases : undefined,
    ser: physicalField(Math.max(0, numberOf(stored.ser))),
    rep: physicalField(Math.max(0, numberOf(stored.rep))),
    por: physicalField(perSideUnits.find(unit => unit.por === stored.por)?.por ?? ''),
    lam: textOf(stored.lam) || undefined,
    imgD: pictureOf(stored.imgD) || undefined,
  })
}

export function normalizePhase(phase: unknown, index: number): BlockPhase {
  const stored = recordOf(phase)
  return withoutUndefined<BlockPhase>({
    id: textOf(stored.id) || `f${index}`,
    img: pictureOf(stored.img),
    text: textOf(stored.text),
    dmode: textModeOf(stored.dmode),
    board: unpackBoard(stored.board),
    note: noteOf(stored),
  })
}

/** Earlier versions stored only the material's name. */
function normalizeMaterial(stored: unknown): Every<BlockMaterial>[] {
  if (typeof stored === 'string') return stored ? [{ name: stored, e: '', n: 1 }] : []
  const { name, e, n } = recordOf(stored)
  if (!textOf(name)) return []
  return [{ name: textOf(name), e: textOf(e), n: maybeNumberOf(n) }]
}

/**
 * The block as it is stored at a position of its session; a library exercise has position 0. Normalised first, so that
 * it is the same when it is read again.
 */
export function serializeBlock(block: Block, ord: number): StoredRecord {
  const { id, board, ph, imgD, ...fields } = normalizeBlock(block.id, recordOf(block))
  return {
    ...{ ...fields, ord },
    ...withoutEmpty({ board: packBoard(board), imgD: fields.lam && imgD }),
    ...(ph && { ph: ph.map(phase => ({ ...phase, board: packBoard(phase.board) })) }),
  }
}

function packBoard(attachment: BoardAttachment | undefined): StoredBoard | undefined {
  return attachment && { v: 1, json: stableJson(attachment.board) }
}

/** Reads both forms, the stored and the one in memory. */
export function unpackBoard(value: unknown): BoardAttachment | undefined {
  if (!isRecord(value)) return undefined
  if (typeof value.json !== 'string') return 'board' in value ? { v: 1, board: value.board } : undefined
  try {
    return { v: 1, board: JSON.parse(value.json) }
  } catch {
    return undefined
  }
}

/**
 * An exercise as its part shows it: a physical one has neither phases nor a second board, setup, steps, repetitions or
 * participants. What it had of them in another part stays stored, in case it is moved back.
 */
export function shownBlock(block: Block): Block {
  if (block.type !== 'fisico') return block
  const { cx, ph, note, ...shown } = block
  return { ...shown, dmode: 'text', setup: '', vars: '', gk: 0, aux: 0 }
}

export function sortBlocksByPart(blocks: readonly Block[]): Block[] {
  return blocks.toSorted((a, b) => blockTypes.indexOf(a.type) - blockTypes.indexOf(b.type))
}

export function newBlock(type: BlockType, minutes = 0): Block {
  return { ...normalizeBlock(newBlockId(), { type }), dur: minutes }
}

function textModeOf(value: unknown): TextMode {
  return value === 'steps' ? 'steps' : 'text'
}

/** Drops pictures with a web address: they would be fetched wherever the block is shown. */
function pictureOf(value: unknown): string {
  return isDataImage(value) ? value : ''
}

/** A note may be empty: then the coach has added it and written nothing yet. */
function noteOf({ note }: StoredRecord): string | undefined {
  return typeof note === 'string' ? note : undefined
}
