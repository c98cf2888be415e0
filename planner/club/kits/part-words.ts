/** How sentences name a team's kits and its staff. */
export const PART_WORDS = {
  kits: { noun: 'equipación', article: 'la', withArticle: 'la equipación' },
  ct: { noun: 'cuerpo técnico', article: 'el', withArticle: 'el cuerpo técnico' },
} as const

/** One team by its name («Juvenil»), several by their number (3 equipos). */
export function teamsInWords(teams: readonly { readonly n: string }[]): string {
  return teams.length === 1 ? `«${teams[0]!.n}»` : `${teams.length} equipos`
}
