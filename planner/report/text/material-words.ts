import type { MaterialKind } from '../../../tesel/model/types.ts'
import type { FieldMaterial } from '../../core/blocks/materials.ts'
import type { Countable, Noun } from './grammar.ts'

type Row = readonly [singular: Noun, plural: string, countedAs: Counted | null, units?: number]

/** The catalogue has no ball launcher: in an exercise it is like a material of the coach's own. */
type Counted = FieldMaterial | 'Lanzador de balones'

const MATERIALS = Object.entries<Row>({
  cone: ['un cono', 'conos', 'Conos'],
  flatcone: ['un platillo', 'platillos', 'Platillos'],
  pole: ['una pica vertical', 'picas verticales', 'Pica vertical'],
  hurdle: ['una valla', 'vallas', 'Vallas'],
  ring: ['un aro', 'aros', 'Aros'],
  ladder: ['una escalera de coordinación', 'escaleras de coordinación', 'Escalera de coordinación'],
  ball: ['un balón', 'balones', 'Balones'],
  balls: ['una bolsa de balones', 'bolsas de balones', 'Balones'],
  minigoal: ['una mini portería', 'mini porterías', 'Mini portería'],
  goal: ['una portería', 'porterías', null],
  rebounder: ['una red de rebote', 'redes de rebote', 'Red de rebote'],
  cannon: ['un lanzador de balones', 'lanzadores de balones', 'Lanzador de balones'],
  dummy: ['un maniquí', 'maniquíes', 'Maniquí'],
  wall: ['una barrera', 'barreras', 'Maniquí', 3],
  chinos: ['un chino', 'chinos', 'Chinos'],
  pica_h: ['una pica horizontal', 'picas horizontales', 'Pica horizontal'],
  pared: ['una pared de rebote', 'paredes de rebote', 'Pared de rebote'],
  medball: ['un balón medicinal', 'balones medicinales', 'Balón medicinal'],
  fitball: ['un fitball', 'fitballs', 'Fitball'],
  bosu: ['un bosu', 'bosus', 'Bosu'],
  steps: ['un step', 'steps', 'Steps'],
  tenis: ['una pelota de tenis', 'pelotas de tenis', 'Pelota de tenis'],
  reac: ['una pelota de reacción', 'pelotas de reacción', 'Pelota de reacción'],
  luces: ['una luz de reacción', 'luces de reacción', 'Luces de reacción'],
  plato: ['un plato de equilibrio', 'platos de equilibrio', 'Plato de equilibrio'],
  cuerda: ['una cuerda', 'cuerdas', 'Cuerda / comba'],
  paracaidas: ['un paracaídas', 'paracaídas', 'Paracaídas de resistencia'],
  banda: ['una banda elástica', 'bandas elásticas', 'Banda elástica'],
  miniband: ['una miniband', 'minibands', 'Minibands'],
  mat: ['una colchoneta', 'colchonetas', 'Colchonetas'],
} satisfies Record<MaterialKind, Row>)

/** How sentences name each kind of the board app's materials. */
export const materialWords: ReadonlyMap<string, Countable> = new Map(
  MATERIALS.map(([kind, [singular, plural]]) => [kind, { singular, plural }]),
)

/** What one item counts as in an exercise's materials. Goals don't count: they stand on the field already. */
export const materialKindToCatalogue: ReadonlyMap<string, { name: string; units: number }> = new Map(
  MATERIALS.flatMap(([kind, [, , name, units = 1]]) => (name ? [[kind, { name, units }]] : [])),
)
