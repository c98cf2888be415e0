import { topCategories } from '../../core/blocks/catalogues.ts'
import { shownClub } from '../../core/teams/club-services.ts'

/** "45 min", "95 min (1 h 35 min)" */
export function minutesText(minutes: number): string {
  if (minutes < 60) return `${minutes} min`
  const rest = minutes % 60
  return `${minutes} min (${Math.floor(minutes / 60)} h${rest ? ` ${rest} min` : ''})`
}

/** What the button that chooses categories says: "Bajo palos +1" */
export function categoriesLabel(categories: readonly string[]): string {
  const [first, ...others] = topCategories(categories)
  if (!first) return 'Categorías'
  return others.length ? `${first} +${others.length}` : first
}

/** Where a session can take place: the club's practice fields, then its stadium. */
export function clubFieldNames(): string[] {
  const { cp = [], en = '' } = shownClub.getState().info
  const names = [...cp.map(field => field.n), en].map(name => name.trim())
  return [...new Set(names)].filter(Boolean)
}
