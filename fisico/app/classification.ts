/** The types and body zones of the predefined exercises, in the order in which the library shows them. */
export const TIPOS = {
  mov: 'Movilidad',
  est: 'Estiramientos',
  fue: 'Fuerza',
  pot: 'Potencia',
  pli: 'Pliometría',
  equ: 'Equilibrio',
} as const

export const ZONAS = {
  inf: 'Tren inferior',
  core: 'Core',
  sup: 'Tren superior',
  cue: 'Cuerpo completo',
} as const

/** Finer body zones, each with the zone of `ZONAS` that it belongs to. */
export const ZONF = {
  pie: ['Pie y tobillo', 'inf'],
  rod: ['Rodilla y muslo', 'inf'],
  cad: ['Cadera, glúteo e ingle', 'inf'],
  core: ['Core y lumbar', 'core'],
  esp: ['Espalda y columna', 'sup'],
  hom: ['Hombro y pecho', 'sup'],
  bra: ['Brazo, codo y muñeca', 'sup'],
  cue: ['Cuerpo completo', 'cue'],
} as const satisfies Record<string, readonly [string, ZoneKey]>

export type TypeKey = keyof typeof TIPOS
export type ZoneKey = keyof typeof ZONAS
export type FineZoneKey = keyof typeof ZONF
