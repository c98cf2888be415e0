import { isDataImage } from '../../../common/image.ts'
import { newBlockId } from '../base/ids.ts'
import { stableJson } from '../base/stable-json.ts'
import {
  filled,
  flagOf,
  isRecord,
  listOf,
  maybeNumberOf,
  numberOf,
  recordOf,
  type StoredRecord,
  textOf,
  textsOf,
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
  /** The picture as a data address. */
  img: string
  /** The library exercise it is linked to. */
  xid?: string
  /** The board that `img` was made from. */
  board?: BoardAttachment
  /** Shown beside numbered steps. */
  note?: string
  /** A complex exercise: its own board is the initial setup, `ph` are its phases. */
  cx?: true
  /** Steps are numbered on from one phase to the next. */
  cor?: true
  /** Which boards and texts the last review of the written texts saw. */
  rl?: string
  /** What board 2 is: a continuation of board 1, or a variant. */
  rl2?: 'c' | 'v'
  ph?: BlockPhase[]

  // Only used of physical exercises, and kept for when one that was moved to another part comes back:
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
  const phases = listOf(stored.ph).slice(0, MAX_PHASES).map(normalizePhase)
  return {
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
    ...filled({
      xid: textOf(stored.xid),
      board: unpackBoard(stored.board),
      cx: flagOf(stored.cx),
      cor: flagOf(stored.cor),
      rl: textOf(stored.rl),
      rl2: stored.rl2 === 'c' || stored.rl2 === 'v' ? stored.rl2 : undefined,
    }),
    ...noteOf(stored),
    ...(phases.length > 0 && { ph: phases }),
    ...physicalFields(type, stored),
  }
}

/** The figures of a physical exercise are there even when they say nothing. */
function physicalFields(type: BlockType, stored: StoredRecord | Block) {
  const figures = {
    ser: Math.max(0, numberOf(stored.ser)),
    rep: Math.max(0, numberOf(stored.rep)),
    por: perSideUnits.find(unit => unit.por === stored.por)?.por ?? '',
  }
  return {
    ...(type === 'fisico' ? figures : filled(figures)),
    ...filled({ lam: textOf(stored.lam), imgD: pictureOf(stored.imgD) }),
  }
}

export function normalizePhase(phase: unknown, index: number): BlockPhase {
  const stored = recordOf(phase)
  return {
    id: textOf(stored.id) || `f${index}`,
    img: pictureOf(stored.img),
    text: textOf(stored.text),
    dmode: textModeOf(stored.dmode),
    ...filled({ board: unpackBoard(stored.board) }),
    ...noteOf(stored),
  }
}

/** Earlier versions kept the name alone. */
function normalizeMaterial(stored: unknown): BlockMaterial[] {
  if (typeof stored === 'string') return stored ? [{ name: stored, e: '', n: 1 }] : []
  const { name, e, n } = recordOf(stored)
  if (!textOf(name)) return []
  return [{ name: textOf(name), e: textOf(e), n: maybeNumberOf(n) }]
}

/** The block as it is stored at a position of its session; a library exercise has position 0. */
export function serializeBlock(block: Block, ord: number): StoredRecord {
  const { type, name, dur, cats, text, dmode, vars, setup, gk, aux, mats, img, board, ph } = block
  return {
    ...{ type, name, dur, cats, text, dmode, vars, setup, gk, aux, mats, img, ord },
    ...filled({ xid: block.xid, board: board && packBoard(board) }),
    ...noteOf(block),
    ...filled({ cx: block.cx, cor: block.cor, rl: block.rl, rl2: block.rl2 }),
    ...physicalFields(type, { ...block, imgD: block.lam && block.imgD }),
    ...(ph?.length && { ph: ph.map(serializePhase) }),
  }
}

function serializePhase(phase: BlockPhase): StoredRecord {
  const { id, img, text, dmode, board } = phase
  return { id, img, text, dmode, ...filled({ board: board && packBoard(board) }), ...noteOf(phase) }
}

function packBoard(attachment: BoardAttachment): StoredBoard {
  return { v: 1, json: stableJson(attachment.board) }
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
 * An exercise as its part shows it: a physical one has neither phases nor a second board, setup or repetitions. What it had
 * of them in another part stays stored for when it goes back there.
 */
export function shownBlock(block: Block): Block {
  if (block.type !== 'fisico') return block
  const { cx, ph, note, ...shown } = block
  return { ...shown, setup: '', vars: '' }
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

/** Pictures that carry their own data: an address would be fetched wherever the block is shown. */
function pictureOf(value: unknown): string {
  return isDataImage(value) ? value : ''
}

/** A note may be empty: then the person has opened it and written nothing yet. */
function noteOf({ note }: { readonly note?: unknown }): { note?: string } {
  return typeof note === 'string' ? { note } : {}
}
