import { touches } from './action-words.ts'
import { addDeed, type Deed } from './deeds.ts'
import type { BoardPerson } from './people.ts'

/** Adds the saves to the words of what they belong to. A ball comes before its save: "pasa a P1, que bloca". */
export function tellSaves(deeds: readonly Deed[]): void {
  const saves = new Map<Deed, string>()
  const endings = new Map<Deed, readonly string[]>()

  for (const [at, deed] of deeds.entries()) {
    if (!deed.ending?.length) continue
    const last = deeds[at - 1]
    const goesForLast = last?.keeper === deed.subject && !last?.object
    const ball = goesForLast ? undefined : nextBall(deeds.slice(at + 1), deed.subject)
    if (ball) saves.set(ball, deed.ending.join(' y ').replace('termina con', 'hace'))
    else endings.set(deed, deed.ending)
  }
  for (const [at, deed] of deeds.entries()) {
    const next = deeds[at + 1]
    if (!deed.badge || saves.has(deed)) continue
    const goesForIt = next?.tipo === 'mueve' && next.subject === deed.keeper
    if (!goesForIt || (next.kind === 'gk' && deed.object)) saves.set(deed, deed.badge)
    else if (!touches.includes(next.kind) && !endings.has(next)) endings.set(next, [deed.badge])
  }

  for (const [{ words, object, keeper }, save] of saves) {
    if (object === keeper) words.push(', que', save)
    else addDeed(words, keeper!, save)
  }
  for (const [{ words }, ending] of endings) for (const verb of ending) addDeed(words, verb)
}

/** The ball that finds the goalkeeper still where he is. */
function nextBall(deeds: readonly Deed[], keeper: BoardPerson | undefined): Deed | undefined {
  const next = deeds.find(
    deed => deed.keeper === keeper || (deed.tipo === 'mueve' && deed.subject === keeper),
  )
  return next?.tipo === 'balon' ? next : undefined
}
