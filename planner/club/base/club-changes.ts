import type { ClubIdentity, ClubOverrides } from '../../core/teams/club-sections.ts'
import { infoSections } from '../../core/teams/club-sections.ts'
import { mergeFields } from '../../core/trees/list-changes.ts'

/** Applies this device's changes of the club to what another device has stored meanwhile; see `list-changes.ts`. */

/** The palette belongs to the crest: unless this device has changed the crest, the stored palette stays. */
export function withIdentity<T extends ClubIdentity | null>(stored: T, seen: T, made: T): T {
  if (!stored || !seen || !made) return made
  return { ...mergeFields(stored, seen, made), pal: made.logo === seen.logo ? stored.pal : made.pal }
}

type Sections = ClubOverrides['sec']

/**
 * Merges a coach's own values. A section that is new or was removed counts as a whole; one that all three versions have is
 * merged field by field.
 */
export function withSections(stored: Sections, seen: Sections, made: Sections): Sections {
  const sections = mergeFields(stored, seen, made)
  for (const section of infoSections) {
    const [storedSection, seenSection, madeSection] = [stored[section], seen[section], made[section]]
    if (storedSection && seenSection && madeSection)
      sections[section] = mergeFields(storedSection, seenSection, madeSection)
  }
  if (stored.esc && seen.esc && made.esc)
    sections.esc = { club: withIdentity(stored.esc.club, seen.esc.club, made.esc.club) }
  return Object.fromEntries(Object.entries(sections).filter(([, section]) => section))
}
