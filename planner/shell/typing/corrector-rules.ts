import { capitalize } from '../../core/time/dates.ts'

/** What the corrector knows of Spanish as coaches write it. */

export interface KnownName {
  /** As it is stored: "Juvenil A", "Ana López". */
  readonly n: string
  readonly persona?: boolean
}

export interface Correction {
  readonly texto: string
  readonly cursor: number
  /** Names the correction by its place and word, so that one that was undone does not come back. */
  readonly clave: string
}

// Words and names that the tables hold are compared in lower case.

const ACCENTED = `después también además así todavía día días están balón portería porterías área áreas línea líneas
  córner posición dirección rotación recepción repetición disposición conducción acción situación explicación
  organización colocación finalización formación orientación precisión presión atención reacción decisión rápido
  rápida rápidamente último última mínimo máximo número técnica técnico táctica táctico fácil difícil`

const TYPOS: readonly (readonly [typed: string, written: string])[] = [
  ['toods', 'todos'],
  ['devulve', 'devuelve'],
  ['depsues', 'después'],
  ['valon', 'balón'],
  ['hece', 'hace'],
  ['empeiza', 'empieza'],
  ['ejercico', 'ejercicio'],
  ['ejercicoo', 'ejercicio'],
  ['protero', 'portero'],
]

const ACCENT_FIXES = new Map([
  ...words(ACCENTED).map(word => [word.normalize('NFD').replace(/\u0301/g, ''), word] as const),
  ...TYPOS,
])

// Short names of people on the pitch, such as "RIV3", and of forms of play, such as "F7", are written in capitals.
const UPPER_CODES = new Set(words('pe riv aux lan ep def ext'))
const PLAYER_CODE_RE = /^(?:p|l|pe|riv|aux|def|del|por)\d{1,2}$/i
const FORMAT_CODE_RE = /^f(?:5|7|8|11)$/i

/** Their full stop ends no sentence. */
const ABBREVIATIONS = new Set(words('p ej min aprox etc núm num seg máx max mín sr sra dr dra pág pag ud vs'))

const REPEATABLE_WORDS = new Set(words('muy no si sí ya más bien tan uno que poco casi'))

/** Ordinary words, roles and teams that may also be a known person's first name: they aren't capitalised. */
const COMMON_NAME_WORDS = new Set(
  words(`rosa cruz pilar sol mar luz paz alba blanca rocío rocio victoria gloria esperanza consuelo dolores león leon
    salvador angel ángel admin entrenador portero porteros primer segundo cadete juvenil alevín alevin infantil senior
    equipo campo club formación formacion`),
)

const LETTER = 'A-Za-zÁÉÍÓÚÜÑáéíóúüñ'
const OPENING = '(«"¿¡'
const CLOSING = '.,;:!?)»"'

const SEPARATOR = /[\s.,;:!?)»"]/
const ONLY_WORD = new RegExp(`^[${LETTER}0-9]+$`)
const BEGINS_WORD = new RegExp(`^[${LETTER}0-9]`)
const LAST_WORD = /\S+$/
const WORD_PARTS = new RegExp(`^([${OPENING}]*)(.*?)([${CLOSING}]*)$`, 's')
const END_MARKS = new RegExp(`[${CLOSING}]*$`)
const GLUED_WORDS = new RegExp(`^([${LETTER}]{2,})([.,;:!?])([${LETTER}]{2,})$`)
const GLUED_UNIT = /^(\d+(?:[.,]\d+)?)(min|seg|cm|km|kg|m)$/i
const ADDRESS = new RegExp(`@|/|^www\\.|\\.(?:com|es|net|org|store|app)(?![${LETTER}0-9])`, 'i')
const WORD_BEFORE = new RegExp(`(?:^|\\s)([${LETTER}]+) $`)
const WORD_AND_STOP = new RegExp(`([${LETTER}]+)\\.$`)

/**
 * Corrects the word before the caret, once it is finished: by the space or mark typed after it or, with `atEnd`, because
 * the field is being left.
 */
export function correctAtCaret(
  text: string,
  caret: number,
  names: readonly KnownName[],
  atEnd = false,
): Correction | undefined {
  const before = text.slice(0, caret)
  const after = text.slice(caret)
  const trigger = atEnd ? '' : before.slice(-1)
  if (atEnd ? BEGINS_WORD.test(after) : !SEPARATOR.test(trigger)) return

  const tidied = tidySpaces(before.slice(0, before.length - trigger.length), trigger)
  const corrected = correctLastWord(tidied.part, names)
  const result = corrected.part + tidied.trigger
  if (result === before) return
  return {
    texto: result + after,
    cursor: result.length,
    clave: corrected.key ?? `${caret}:${before.slice(-4)}`,
  }
}

/** Drops surplus spaces and marks before `trigger`, the character just typed; also `trigger` if it is surplus itself. */
function tidySpaces(part: string, trigger: string): { part: string; trigger: string } {
  if (/[.,;:!?)»]/.test(trigger)) part = part.replace(/(?<=[^\s(«])[ \t]+$/, '')
  if (trigger === ',' && part.endsWith(',')) return { part, trigger: '' }
  if (trigger !== ' ') return { part, trigger }
  part = part.replace(/(?<=[^.])\.\.$/, '.')
  return { part, trigger: /\S $/.test(part) ? '' : trigger }
}

function correctLastWord(part: string, names: readonly KnownName[]): { part: string; key?: string } {
  const word = LAST_WORD.exec(part)?.[0]
  if (!word) return { part }
  const [, opening = '', bare = '', closing = ''] = WORD_PARTS.exec(word)!
  const start = part.length - word.length
  const key = `${start}:${bare.toLowerCase()}`
  if (!bare || ADDRESS.test(bare)) return { part, key }

  let preceding = part.slice(0, start)
  // "( hola" becomes "(hola".
  if (!opening && /[(«] $/.test(preceding)) preceding = preceding.slice(0, -1)

  const repeats = !opening && WORD_BEFORE.exec(preceding)?.[1]?.toLowerCase() === bare.toLowerCase()
  const rewritten =
    repeats && !REPEATABLE_WORDS.has(bare.toLowerCase())
      ? preceding.slice(0, -1) + closing
      : preceding + opening + rewrite(bare, closing, preceding, names) + closing
  return writeKnownName(rewritten, names) ?? { part: rewritten, key }
}

function rewrite(bare: string, closing: string, preceding: string, names: readonly KnownName[]): string {
  const startsSentence = isSentenceStart(preceding)
  const [, first, mark, second] = GLUED_WORDS.exec(bare) ?? []
  if (first && mark && second && !ABBREVIATIONS.has(first.toLowerCase()))
    return `${fixWord(first, startsSentence, names)}${mark} ${fixWord(second, /[.!?]/.test(mark), names)}`
  const [, number, unit] = GLUED_UNIT.exec(bare) ?? []
  if (number) return `${number} ${unit}`
  if (!ONLY_WORD.test(bare)) return bare
  // "a." begins a list or an abbreviation, not a sentence.
  return fixWord(bare, startsSentence && !(bare.length === 1 && closing === '.'), names)
}

/** A name of several words is written as it is stored once its last word is there. */
function writeKnownName(
  part: string,
  names: readonly KnownName[],
): { part: string; key: string } | undefined {
  const closing = END_MARKS.exec(part)![0]
  const text = part.slice(0, part.length - closing.length)
  const lower = text.toLowerCase()
  const name = names
    .map(({ n }) => n.trim().replace(/\s+/g, ' '))
    .filter(n => n.includes(' '))
    .sort((a, b) => b.length - a.length)
    .find(n => lower.endsWith(n.toLowerCase()) && /^$|[\s(«"¿¡]$/.test(text.slice(0, text.length - n.length)))
  if (!name) return
  const preceding = text.slice(0, text.length - name.length)
  const written = isSentenceStart(preceding) ? capitalize(name) : name
  return { part: preceding + written + closing, key: `${preceding.length}:${name.toLowerCase()}` }
}

function fixWord(word: string, startsSentence: boolean, names: readonly KnownName[]): string {
  const lower = word.toLowerCase()
  if (PLAYER_CODE_RE.test(word) || FORMAT_CODE_RE.test(word) || UPPER_CODES.has(lower))
    return word.toUpperCase()
  const fix = ACCENT_FIXES.get(lower)
  const fixed = fix ? matchCase(word, fix) : word
  const named = firstName(fixed, names) ?? fixed
  const isPlain = !/\d/.test(named) && named === named.toLowerCase()
  return startsSentence && isPlain ? capitalize(named) : named
}

/** The first name of a known person, as it is stored. */
function firstName(word: string, names: readonly KnownName[]): string | undefined {
  const lower = word.toLowerCase()
  if (word.length < 3 || COMMON_NAME_WORDS.has(lower) || ACCENT_FIXES.has(lower)) return
  for (const { n, persona } of names) {
    if (!persona) continue
    const first = n.trim().split(/\s/, 1)[0]!
    if (first.toLowerCase() === lower && first[0] !== first[0]!.toLowerCase()) return first
  }
}

/** Whether a word after this text opens a sentence. */
function isSentenceStart(preceding: string): boolean {
  const text = preceding.replace(/[ \t]+$/, '')
  if (!text || /[\r\n]$/.test(text)) return true
  if (text === preceding || !/[.!?]$/.test(text) || text.endsWith('..')) return false
  const wordBefore = WORD_AND_STOP.exec(text)?.[1]
  return !wordBefore || !ABBREVIATIONS.has(wordBefore.toLowerCase())
}

function matchCase(typed: string, replacement: string): string {
  if (typed.length > 1 && typed === typed.toUpperCase()) return replacement.toUpperCase()
  return typed[0] === typed[0]?.toLowerCase() ? replacement : capitalize(replacement)
}

function words(list: string): string[] {
  return list.trim().split(/\s+/)
}
