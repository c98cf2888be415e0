/** The two counts of people that an exercise keeps, each with its name. */
export const PARTICIPANTS = [
  ['gk', 'Porteros'],
  ['aux', 'Auxiliares'],
] as const

export const MAX_PARTICIPANTS = 20
