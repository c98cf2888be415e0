import type { MaterialKind } from '../../../tesel/model/types.ts'

export interface MaterialWords {
  readonly singular: string
  readonly plural: string
}

type Row = readonly [singular: string, plural: string, catalogueName?: string, units?: number]

const MATERIALS = Object.entries<Row>({
  cone: ['cono', 'conos', 'Conos'],
  flatcone: ['platillo', 'platillos', 'Platillos'],
  pole: ['pica vertical', 'picas verticales', 'Pica vertical'],
  hurdle: ['valla', 'vallas', 'Vallas'],
  ring: ['aro', 'aros', 'Aros'],
  ladder: ['escalera de coordinación', 'escaleras de coordinación', 'Escalera de coordinación'],
  ball: ['balón', 'balones', 'Balones'],
  balls: ['bolsa de balones', 'bolsas de balones', 'Balones'],
  minigoal: ['mini portería', 'mini porterías', 'Mini portería'],
  goal: ['portería', 'porterías'],
  rebounder: ['red de rebote', 'redes de rebote', 'Red de rebote'],
  cannon: ['lanzador de balones', 'lanzadores de balones', 'Lanzador de balones'],
  dummy: ['maniquí', 'maniquíes', 'Maniquí'],
  wall: ['barrera', 'barreras', 'Maniquí', 3],
  chinos: ['chino', 'chinos', 'Chinos'],
  pica_h: ['pica horizontal', 'picas horizontales', 'Pica horizontal'],
  pared: ['pared de rebote', 'paredes de rebote', 'Pared de rebote'],
  medball: ['balón medicinal', 'balones medicinales', 'Balón medicinal'],
  fitball: ['fitball', 'fitballs', 'Fitball'],
  bosu: ['bosu', 'bosus', 'Bosu'],
  steps: ['step', 'steps', 'Steps'],
  tenis: ['pelota de tenis', 'pelotas de tenis', 'Pelota de tenis'],
  reac: ['pelota de reacción', 'pelotas de reacción', 'Pelota de reacción'],
  luces: ['luz de reacción', 'luces de reacción', 'Luces de reacción'],
  plato: ['plato de equilibrio', 'platos de equilibrio', 'Plato de equilibrio'],
  cuerda: ['cuerda', 'cuerdas', 'Cuerda / comba'],
  paracaidas: ['paracaídas', 'paracaídas', 'Paracaídas de resistencia'],
  banda: ['banda elástica', 'bandas elásticas', 'Banda elástica'],
  miniband: ['miniband', 'minibands', 'Minibands'],
  mat: ['colchoneta', 'colchonetas', 'Colchonetas'],
} satisfies Record<MaterialKind, Row>)

/** How sentences name each kind of the board app's materials. */
export const materialWords: ReadonlyMap<string, MaterialWords> = new Map(
  MATERIALS.map(([kind, [singular, plural]]) => [kind, { singular, plural }]),
)

/** What one item takes from the kit room; a goal stands there already. */
export const materialKindToCatalogue: ReadonlyMap<string, { name: string; units: number }> = new Map(
  MATERIALS.flatMap(([kind, [, , name, units = 1]]) => (name ? [[kind, { name, units }]] : [])),
)
