/** The planner's built-in parts, units and categories. */

/** The parts of a session, in their order. */
export const blockTypes = ['calentamiento', 'fisico', 'principal', 'calma'] as const
export type BlockType = (typeof blockTypes)[number]

export const blockTypeLabels: Readonly<Record<BlockType, string>> = {
  calentamiento: 'Calentamiento',
  fisico: 'Preparación física',
  principal: 'Parte principal',
  calma: 'Vuelta a la calma',
}

/** An unknown type counts as the main part. */
export function blockTypeOf(value: unknown): BlockType {
  return blockTypes.find(type => type === value) ?? 'principal'
}

/** What the repetitions of a physical exercise are counted by. */
export const perSideUnits = [
  { por: '', label: 'En total' },
  { por: 'lado', label: 'Por lado' },
  { por: 'pierna', label: 'Por pierna' },
  { por: 'brazo', label: 'Por brazo' },
] as const
export type PerSideUnit = (typeof perSideUnits)[number]['por']

export const exerciseSubcategories: ReadonlyMap<string, readonly string[]> = new Map([
  ['Bajo palos', ['Blocaje', 'Desvíos', 'Caídas', 'Reacción', 'Posición base', 'Desplazamientos']],
  ['Juego aéreo', ['Centros', 'Balón parado', 'Salida por alto', 'Despeje de puños']],
  ['Juego con los pies', ['Pase corto', 'Pase largo', 'Control y orientación', 'Salida de balón']],
  ['Duelos y salidas', ['1 contra 1', 'Salida a los pies', 'Mano a mano']],
  ['Preparación física', ['Fuerza', 'Movilidad', 'Velocidad', 'Coordinación', 'Prevención']],
  ['Sesión', ['Calentamiento', 'Vuelta a la calma', 'Juego / cognitivo']],
])

export const exerciseCategories: readonly string[] = [...exerciseSubcategories.keys()]

export const physicalCategories = [
  'Movilidad',
  'Estiramientos',
  'Fuerza',
  'Potencia',
  'Pliometría',
  'Equilibrio',
] as const

/** The subcategories of every physical category. */
export const bodyZones = ['Tren inferior', 'Core', 'Tren superior', 'Cuerpo completo'] as const

/** Stands between a category and its subcategory. */
export const categorySeparator = ' › '

/** The distinct categories of a list of entries, without their subcategories. */
export function topCategories(entries: readonly string[]): string[] {
  const tops = entries.map(entry => entry.split(categorySeparator)[0]!)
  return [...new Set(tops)].filter(Boolean)
}
