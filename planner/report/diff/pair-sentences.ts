import { withoutConnector } from '../text/action-sentences.ts'
import { bare, unitSimilarity } from './diff-texts.ts'
import { equalPairs, lcsPairs, type Pair } from './lcs.ts'
import { type SpacedWord, wordsOf } from './words.ts'

/** Which sentences of a text and of what the boards now tell belong together. */
interface PairedSentences {
  /** Indices in the text and in the proposal, rising in both. */
  readonly pairs: readonly Pair[]
  /** Sentences of the boards that the coach has taken out before. */
  readonly refused: ReadonlySet<SpacedWord>
  /** The sentences that he has written or changed. */
  readonly own: ReadonlySet<SpacedWord>
  /** What the boards once told in the place of a sentence. */
  readonly origins: ReadonlyMap<SpacedWord, SpacedWord>
  /** Sentences of his own that the boards tell at another place, with theirs. */
  readonly moved: ReadonlyMap<SpacedWord, SpacedWord>
  /** What need not be told again, since he says it somewhere. */
  readonly said: ReadonlySet<SpacedWord>
}

/** `base` is what the boards told before. */
export function pairSentences(
  base: SpacedWord[],
  current: SpacedWord[],
  proposal: SpacedWord[],
): PairedSentences {
  const origins = originsOf(current, base)
  const told = originsOf(proposal, base)
  const kept = base.filter(unit => current.some(({ w }) => w === unit.w))
  const stillThere = new Set([undefined, ...origins.values(), ...kept])
  const refused = new Set(proposal.filter(unit => !stillThere.has(told.get(unit))))
  const wanted = proposal.filter(unit => !refused.has(unit))
  const own = new Set(current.filter(({ w }) => !base.some(unit => unit.w === w)))
  const said = new Set(wanted.filter(unit => [...own].some(written => contains(written, unit))))

  const pairs = lcsPairs(current, proposal, (mine, theirs) => {
    if (refused.has(theirs)) return 0
    // In the place of another sentence it would stand there twice.
    if (said.has(theirs) && !contains(mine, theirs)) return 0
    const isElsewhere = wanted.some(({ w }) => w === mine.w) || current.some(({ w }) => w === theirs.w)
    if (isElsewhere && mine.w !== theirs.w) return 0
    const isSame = (origins.has(mine) && origins.get(mine) === told.get(theirs)) || contains(theirs, mine)
    return Math.max(unitSimilarity(mine, theirs), Number(isSame))
  })

  const paired = new Set(pairs.flatMap(([from, to]) => [current[from]!, proposal[to]!]))
  const moved = new Map<SpacedWord, SpacedWord>()
  // A sentence of the boards that he has put elsewhere is his own there.
  for (const unit of current) {
    const told = !paired.has(unit) && wanted.find(({ w }) => w === unit.w)
    if (!told) continue
    own.add(unit)
    moved.set(unit, told)
    said.add(told)
  }
  for (const unit of wanted.filter(unit => !paired.has(unit) && !said.has(unit))) {
    const written = [...own].find(mine => !paired.has(mine) && !moved.has(mine) && unitSimilarity(mine, unit))
    if (!written) continue
    moved.set(written, unit)
    said.add(unit)
  }
  return { pairs, refused, own, origins, moved, said }
}

/** Which sentence of `base` each of the others was made of. */
function originsOf(units: SpacedWord[], base: SpacedWord[]): Map<SpacedWord, SpacedWord> {
  return new Map(lcsPairs(base, units, unitSimilarity).map(([from, to]) => [units[to]!, base[from]!]))
}

/** The one says all that the other does, and maybe more. */
export function contains(written: SpacedWord, unit: SpacedWord): boolean {
  const words = bare(wordsOf(withoutConnector(unit.w)))
  return equalPairs(bare(wordsOf(written.w)), words).length === words.length
}
