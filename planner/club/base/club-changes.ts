import type { ClubIdentity, ClubOverrides } from '../../core/teams/club-sections.ts'
import { infoSections } from '../../core/teams/club-sections.ts'
import { withFields } from '../../core/trees/list-changes.ts'

/** Changes of the club, repeated on what another device has stored meanwhile; see `list-changes.ts`. */

/** The palette stays with its crest. */
export function withIdentity<T extends ClubIdentity | null>(stored: T, seen: T, made: T): T {
  if (!stored || !seen || !made) return made
  return { ...withFields(stored, seen, made), pal: made.logo === seen.logo ? stored.pal : made.pal }
}

type Sections = ClubOverrides['sec']

/** A coach's own values: whole sections come and go, and of those that stay each field counts by itself. */
export function withSections(stored: Sections, seen: Sections, made: Sections): Sections {
  const sections = withFields(stored, seen, made)
  for (const section of infoSections) {
    const [there, was, is] = [stored[section], seen[section], made[section]]
    if (there && was && is) sections[section] = withFields(there, was, is)
  }
  if (stored.esc && seen.esc && made.esc)
    sections.esc = { club: withIdentity(stored.esc.club, seen.esc.club, made.esc.club) }
  return Object.fromEntries(Object.entries(sections).filter(([, section]) => section))
}
