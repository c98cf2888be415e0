import type { Board, Token } from './boards.ts'
import { groupBy } from './group-by.ts'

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
  readonly roleBase: Role
  /** The role, numbered where several people without a label share it. */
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

export function positionsOn(person: BoardPerson, board: Board): Token[] {
  return person.pos.filter(token => board.tokens.includes(token))
}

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
      return token.ball ? 'jugador con balón' : 'compañero'
    case 'rv':
      return 'rival'
    case 'co':
      return token.num === 'EP' ? 'entrenador de porteros' : 'entrenador'
    default:
      return 'jugador'
  }
}

/** People are known again by their label or, without one, by their token: copied boards keep their ids. */
function findPeople(boards: readonly Board[]): BoardPerson[] {
  const people: BoardPerson[] = []
  for (const steps of boards.flatMap(board => groupBy(board.tokens, stepsKey))) {
    const [first] = steps.sort((a, b) => a.ps - b.ps)
    const clave = stepsKey(first)
    const sigla = first.label
    const roleBase = roleName(first)
    const known = people.find(
      person => person.roleBase === roleBase && (sigla ? person.sigla === sigla : person.clave === clave),
    )
    if (known) known.pos.push(...steps)
    else people.push({ clave, roleBase, nombre: roleBase, sigla, pos: steps })
  }
  numberUnlabelled(people)
  return people.sort((a, b) => roleOrder.indexOf(a.roleBase) - roleOrder.indexOf(b.roleBase))
}

function stepsKey({ pg, id, position }: Token): string {
  return pg ? `g${pg}` : `i${id || position}`
}

function numberUnlabelled(people: readonly BoardPerson[]): void {
  const unlabelled = people.filter(person => !person.sigla)
  for (const alike of groupBy(unlabelled, person => person.roleBase)) {
    if (alike.length === 1) continue
    for (const [index, person] of alike.entries()) person.nombre += ` ${index + 1}`
  }
}
