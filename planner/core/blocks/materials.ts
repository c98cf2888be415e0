import type { IconNode } from 'lucide'
import * as icons from './material-icons.ts'

/** The materials that pickers offer, by group. */

export interface CatalogueMaterial {
  readonly name: string
  /** Index into the catalogue's groups. */
  readonly group: number
  readonly icon: IconNode
}

type Group = readonly [name: string, materials: Readonly<Record<string, IconNode>>]
type NamesOf<G extends Group> = G extends Group ? keyof G[1] : never

export type FieldMaterial = NamesOf<(typeof FIELD)[number]>

const FIELD = [
  [
    'Delimitar y marcar',
    {
      Chinos: icons.flatCone,
      Conos: icons.tallCone,
      Platillos: icons.markerDisc,
      'Pica vertical': icons.uprightPole,
      'Pica horizontal': icons.crossPole,
      Aros: icons.hoops,
      Vallas: icons.hurdle,
    },
  ],
  [
    'Coordinación y agilidad',
    {
      'Escalera de coordinación': icons.agilityLadder,
      'Cuerda / comba': icons.skippingRope,
      'Paracaídas de resistencia': icons.parachute,
    },
  ],
  [
    'Equilibrio y fuerza',
    {
      Steps: icons.stepPlatform,
      Bosu: icons.halfBall,
      'Plato de equilibrio': icons.balanceBoard,
      'Banda elástica': icons.longBand,
      Minibands: icons.miniBandsOnLegs,
      Fitball: icons.gymBall,
      Colchonetas: icons.gymMat,
    },
  ],
  [
    'Balones y pelotas',
    {
      Balones: icons.ball,
      'Balón medicinal': icons.medicineBall,
      'Pelota de tenis': icons.tennisBall,
      'Pelota de reacción': icons.reactionBall,
    },
  ],
  [
    'Porterías y rebote',
    {
      'Mini portería': icons.smallGoal,
      'Pared de rebote': icons.reboundWall,
      'Red de rebote': icons.reboundNet,
      Maniquí: icons.mannequin,
    },
  ],
  [
    'Reacción y control',
    {
      'Luces de reacción': icons.reactionLight,
      Cronómetro: icons.stopwatch,
      Silbato: icons.whistle,
      Petos: icons.bib,
    },
  ],
] as const satisfies readonly Group[]

const PHYSICAL: readonly Group[] = [
  [
    'Pesos y lastre',
    {
      Barra: icons.barbell,
      Disco: icons.weightPlate,
      Mancuerna: icons.dumbbell,
      Kettlebell: icons.kettlebell,
      'Saco búlgaro': icons.bulgarianBag,
      'Chaleco lastrado': icons.weightedVest,
      'Balón medicinal': icons.medicineBall,
    },
  ],
  [
    'Gomas y suspensión',
    {
      'Goma larga': icons.longBand,
      Minibanda: icons.miniBand,
      TRX: icons.suspensionTrainer,
      Arnés: icons.harness,
    },
  ],
  [
    'Balones y pelotas',
    {
      'Balón de fútbol': icons.ball,
      'Pelota de reacción': icons.reactionBall,
      'Pelota de tenis': icons.tennisBall,
    },
  ],
  [
    'Equilibrio y suelo',
    {
      Bosu: icons.halfBall,
      Fitball: icons.gymBall,
      'Foam roller': icons.foamRoller,
      Deslizador: icons.slider,
      Esterilla: icons.rolledMat,
    },
  ],
  [
    'Gimnasio',
    {
      Banco: icons.bench,
      Rack: icons.squatRack,
      'Barra de dominadas': icons.pullUpBar,
      Espaldera: icons.wallBars,
      Cajón: icons.jumpBox,
      Escalón: icons.stairStep,
    },
  ],
  [
    'Campo',
    {
      Cono: icons.tallCone,
      Pica: icons.uprightPole,
      Vallas: icons.hurdle,
      'Escalera de coordinación': icons.agilityLadder,
      Comba: icons.skippingRope,
    },
  ],
]

export const fieldMaterialGroups = FIELD.map(([name]) => name)
export const fieldMaterials = FIELD.flatMap(catalogued)

export const physicalMaterialGroups = PHYSICAL.map(([name]) => name)
export const physicalMaterials = PHYSICAL.flatMap(catalogued)

/** Offered for a physical exercise until some materials have been used. */
export const defaultPhysicalMaterials = [
  'Mancuerna',
  'Kettlebell',
  'Goma larga',
  'Minibanda',
  'Esterilla',
  'Banco',
] as const

/** Both catalogues, each name once. */
export const allMaterials: readonly CatalogueMaterial[] = [
  ...fieldMaterials,
  ...physicalMaterials.filter(({ name }) => !fieldMaterials.some(other => other.name === name)),
]

/** Names that earlier versions gave to materials, in lower case. */
const legacyMaterialNames: ReadonlyMap<string, string> = new Map([
  ['picas verticales', 'Pica vertical'],
  ['picas vértices', 'Pica vertical'],
  ['picas horizontales', 'Pica horizontal'],
  ['balones medicinales', 'Balón medicinal'],
  ['pelotas de tenis', 'Pelota de tenis'],
  ['pelotas de reacción', 'Pelota de reacción'],
  ['mini porterías', 'Mini portería'],
  ['bandas elásticas', 'Banda elástica'],
  ['cuerdas', 'Cuerda / comba'],
])

export function materialKey(name: string): string {
  const key = name.trim().toLowerCase()
  return (legacyMaterialNames.get(key) ?? key).toLowerCase()
}

const byKey = new Map(allMaterials.map(material => [materialKey(material.name), material]))

/** The catalogue's entry for a material of a block. The coach's own materials have none. */
export function findMaterial(name: string): CatalogueMaterial | undefined {
  return byKey.get(materialKey(name))
}

function catalogued([, materials]: Group, group: number): CatalogueMaterial[] {
  return Object.entries(materials).map(([name, icon]) => ({ name, group, icon }))
}
