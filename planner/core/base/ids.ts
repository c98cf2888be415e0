import { randomText } from '../../../common/text.ts'

/** An id says its kind and when it was made: "t" sessions, "p" places, "x" exercises, "f" folders, … */
export function newId(kind: string, randomLength = 3): string {
  return kind + Date.now().toString(36) + randomText(randomLength)
}

/** A place is a session on a calendar day. */
export function newPlaceId(): string {
  return newId('p')
}

export function newExerciseId(): string {
  return newId('x')
}

/** A block is an exercise within a session. Its id has no letter for the kind in front. */
export function newBlockId(): string {
  return Date.now() + randomText(4)
}

/**
 * "q" is for a coach's own teams and groups, "e" for the club's teams. The letter keeps them apart where documents named by
 * these ids lie side by side, as the kits of both do in the administrator's data.
 */
export function newTeamId(kind: 'q' | 'e'): string {
  return newId(kind, 5)
}

/** For imports from a backup: many ids are made in the same millisecond, so they need one more random character. */
export function newImportId(kind: string): string {
  return newId(kind, 4)
}
