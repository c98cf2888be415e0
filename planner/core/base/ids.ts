import { randomText } from '../../../common/text.ts'

/** An id says its kind and when it was made: "t" sessions, "p" places, "x" exercises, "f" folders, … */
export function newId(kind: string, randomLength = 3): string {
  return kind + Date.now().toString(36) + randomText(randomLength)
}

export function newPlaceId(): string {
  return newId('p')
}

export function newExerciseId(): string {
  return newId('x')
}

/** A block's id doesn't say its kind. */
export function newBlockId(): string {
  return Date.now() + randomText(4)
}

/** "q" for a profile's own teams and groups, "e" for the club's: one tree may hold documents of both, named by these ids. */
export function newTeamId(kind: 'q' | 'e'): string {
  return newId(kind, 5)
}

/** For imports from a backup: many ids are made in the same millisecond, so they need one more random character. */
export function newImportId(kind: string): string {
  return newId(kind, 4)
}
