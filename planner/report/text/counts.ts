import type { Block } from '../../core/blocks/block.ts'
import { type Board, exerciseBoards, type Token } from './boards.ts'
import { materialKindToCatalogue } from './material-words.ts'
import { isAuxKeeper } from './people.ts'

/** What boards need: goalkeepers, other participants, and materials by their name in the catalogue. */
export interface BoardCounts {
  readonly gk: number
  readonly aux: number
  readonly mats: ReadonlyMap<string, number>
}

/** Boards are played one after the other: of each thing, an exercise needs as much as the board that has most of it. */
export function countExerciseBoards(block: Block): BoardCounts | undefined {
  const counts = exerciseBoards(block).map(countBoard)
  if (counts.length === 0) return undefined
  const mats = new Map<string, number>()
  for (const [name, units] of counts.flatMap(count => [...count.mats])) {
    mats.set(name, Math.max(units, mats.get(name) ?? 0))
  }
  return {
    gk: Math.max(...counts.map(count => count.gk)),
    aux: Math.max(...counts.map(count => count.aux)),
    mats,
  }
}

function countBoard({ tokens, materials }: Board): BoardCounts {
  const mats = new Map<string, number>()
  const add = (name: string, units: number) => mats.set(name, units + (mats.get(name) ?? 0))
  for (const { kind } of materials) {
    const entry = materialKindToCatalogue.get(kind)
    if (entry) add(entry.name, entry.units)
  }
  const carriers = countPeople(tokens.filter(token => token.ball))
  if (carriers > 0) add('Balones', carriers)

  const keepsGoal = (token: Token) => token.kind === 'gk' && !isAuxKeeper(token)
  return {
    gk: countPeople(tokens.filter(keepsGoal)),
    aux: countPeople(tokens.filter(token => token.kind !== 'co' && !keepsGoal(token))),
    mats,
  }
}

/** A person who is drawn at several positions counts once. */
function countPeople(tokens: readonly Token[]): number {
  return new Set(tokens.map(token => token.pg || token.position)).size
}
