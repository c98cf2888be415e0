import { groupsOf } from '../../core/base/group-by.ts'
import type { Board, Token } from './boards.ts'

/** The roles, in the order in which texts name them. */
export const rolePlurals = {
  portero: 'porteros',
  'portero rival': 'porteros rivales',
  'portero en espera': 'porteros en espera',
  'portero auxiliar': 'porteros auxiliares',
  lanzador: 'lanzadores',
  'jugador con balón': 'jugadores con balón',
  compañero: 'compañeros',
  rival: 'rivales',
  'entrenador de porteros': 'entrenadores de porteros',
  entrenador: 'entrenadores',
  jugador: 'jugadores',
} as const

type Role = keyof typeof rolePlurals

const roleOrder = Object.keys(rolePlurals)

/** Those whom the exercise trains: an auxiliary keeper only helps. */
const keeperRoles: readonly Role[] = ['portero', 'portero rival', 'portero en espera']

/** One person across all the boards of an exercise. */
export interface BoardPerson {
  /** The step group or token that the person first appeared as. */
  readonly clave: string
  roleBase: Role
  /** What texts call someone without a label: the role, and whatever tells the person from others who have it. */
  nombre: string
  /** The label on the board. */
  readonly sigla: string
  /** The person's tokens, board by board and step by step. */
  readonly pos: Token[]
}

/** The people of an exercise, and which of them the text that is being written has introduced. */
export class PeopleIndex {
  readonly personas: readonly BoardPerson[]
  readonly #byToken: ReadonlyMap<Token, BoardPerson>
  readonly #dicho: Set<string>

  static of(boards: readonly Board[]): PeopleIndex {
    return new PeopleIndex(findPeople(boards), [])
  }

  private constructor(personas: readonly BoardPerson[], introduced: Iterable<string>) {
    this.personas = personas
    this.#byToken = new Map(personas.flatMap(person => person.pos.map(token => [token, person])))
    this.#dicho = new Set(introduced)
  }

  /** The person whom a token shows. */
  de(token: Token | undefined): BoardPerson | undefined {
    return token && this.#byToken.get(token)
  }

  /** Everybody's first position on a board. */
  startsOn(board: Board): Token[] {
    return this.personas.flatMap(person => positionsOn(person, board).slice(0, 1))
  }

  /** An index for another text, which goes on from the introductions made so far. */
  copia(): PeopleIndex {
    return new PeopleIndex(this.personas, this.#dicho)
  }

  presentar(person: BoardPerson): void {
    this.#dicho.add(person.clave + person.nombre)
  }

  isIntroduced(person: BoardPerson): boolean {
    return this.#dicho.has(person.clave + person.nombre)
  }

  /** A sentence as it continues after a comma or a colon: with a small first letter, unless it begins with a label. */
  asClause(sentence: string): string {
    const startsWithLabel = this.personas.some(({ sigla }) => sigla && sentence.startsWith(`${sigla} `))
    return startsWithLabel ? sentence : sentence.charAt(0).toLowerCase() + sentence.slice(1)
  }

  /** "el portero (POR)" the first time, "POR" from then on. */
  men(person: BoardPerson): string {
    const inFull = person.sigla && !this.isIntroduced(person)
    this.presentar(person)
    return inFull ? `el ${person.nombre} (${person.sigla})` : plainMention(person)
  }
}

export function plainMention({ sigla, nombre }: BoardPerson): string {
  return sigla || `el ${nombre}`
}

export function isKeeper(person: BoardPerson | undefined): boolean {
  return person !== undefined && keeperRoles.includes(person.roleBase)
}

/** Whether the person plays in a team: those who help the goalkeepers don't. */
export function isPlayer(person: BoardPerson | undefined): boolean {
  return person !== undefined && ['pl', 'rv'].includes(person.pos[0]!.kind)
}

export function positionsOn(person: BoardPerson, board: Board): Token[] {
  return person.pos.filter(token => board.tokens.includes(token))
}

/** The board app's palette gives each kind of goalkeeper a colour of its own: see its `TOKEN_PRESETS`. */
export function isAuxKeeper({ kind, label, color }: Token): boolean {
  return kind === 'gk' && (/^aux/i.test(label) || color === '#4FC3F0')
}

function roleName(token: Token): Role {
  if (isAuxKeeper(token)) return 'portero auxiliar'
  switch (token.kind) {
    case 'gk':
      if (token.color === '#D8443A') return 'portero rival'
      return token.color === '#9AA3AD' ? 'portero en espera' : 'portero'
    case 'aux':
      return 'lanzador'
    case 'pl':
      return 'compañero'
    case 'rv':
      return 'rival'
    case 'co':
      return token.num === 'EP' ? 'entrenador de porteros' : 'entrenador'
    default:
      return 'jugador'
  }
}

/** Finds the same person on several boards by the label or, without one, by the token's id, which copied boards keep. */
function findPeople(boards: readonly Board[]): BoardPerson[] {
  const people: BoardPerson[] = []
  const shared = new Set(boards.flatMap(sharedLabels))
  for (const steps of boards.flatMap(board => groupsOf(board.tokens, stepsKey))) {
    const [first] = steps.sort((a, b) => a.ps - b.ps)
    const clave = stepsKey(first)
    const roleBase = roleName(first)
    const sigla = shared.has(labelKey(first)) ? '' : first.label
    const samePerson = people.find(
      person =>
        person.roleBase === roleBase &&
        (sigla ? person.sigla === sigla : !person.sigla && person.clave === clave),
    )
    if (samePerson) samePerson.pos.push(...steps)
    else people.push({ clave, roleBase, nombre: roleBase, sigla, pos: steps })
  }
  for (const person of people) {
    // A teammate is called "jugador con balón" only if he has the ball on every board: else his name would change.
    const hasBall = boards.every(board => positionsOn(person, board)[0]?.ball !== false)
    if (person.roleBase === 'compañero' && hasBall) person.roleBase = person.nombre = 'jugador con balón'
  }
  const unlabelled = people.filter(({ sigla }) => !sigla)
  for (const alike of groupsOf(unlabelled, person => person.roleBase))
    if (alike.length > 1) tellApart(alike, boards)
  return people.sort((a, b) => roleOrder.indexOf(a.roleBase) - roleOrder.indexOf(b.roleBase))
}

/**
 * Labels that several people on a board share, so that they identify nobody: in the board app, a copied token keeps its
 * label and gets the next number. Tokens with the same label and number are positions of one person. Lanzadores have no
 * numbers: their tokens belong together only in a step group.
 */
function sharedLabels({ tokens }: Board): string[] {
  const shirtOf = (token: Token) => (token.kind === 'aux' ? stepsKey(token) : token.num)
  return groupsOf(tokens, labelKey)
    .filter(alike => alike[0].label && new Set(alike.map(shirtOf)).size > 1)
    .map(([token]) => labelKey(token))
}

function labelKey(token: Token): string {
  return `${roleName(token)} ${token.label}`
}

function stepsKey({ pg, id, position }: Token): string {
  return pg ? `g${pg}` : `i${id || position}`
}

/** Numbers those without a label: by their shirts, if these differ on each board, or as they were placed. */
function tellApart(alike: readonly BoardPerson[], boards: readonly Board[]): void {
  const areNumbered = boards.every(board => {
    const here = alike.filter(person => positionsOn(person, board).length > 0)
    const shirts = new Set(here.map(({ pos }) => pos[0]!.num))
    return shirts.size === here.length && !shirts.has('')
  })
  for (const [at, person] of alike.entries()) person.nombre += ` ${areNumbered ? person.pos[0]!.num : at + 1}`
}
