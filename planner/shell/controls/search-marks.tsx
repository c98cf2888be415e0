import type { ReactNode } from 'react'
import './search-marks.css'
import { foldText } from '../../../common/text.ts'

/**
 * Marks the search words wherever they occur in a text, whatever their accents and case. `words` must be folded already
 * (`foldText`).
 */
export function markSearchWords(text: string, words: readonly string[]): ReactNode {
  return piecesByWords(text, words).map((piece, place) =>
    // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text have nothing else to tell them apart
    piece.marked ? <mark key={place}>{piece.text}</mark> : piece.text,
  )
}

interface Piece {
  text: string
  marked: boolean
}

/** The text cut where the search words begin and end. */
export function piecesByWords(text: string, words: readonly string[]): Piece[] {
  // A letter counts as one with the accents that follow it. Folding may turn one letter into two, so `origins` says for each
  // folded letter which one it came from.
  const letters = text.match(/\P{M}\p{M}*|\p{M}+/gu) ?? []
  const folded = letters.map(foldText)
  const origins = folded.flatMap((part, place) => Array.from(part, () => place))
  const marked = new Set<number>()
  for (const [from, to] of findAll(folded.join(''), words))
    for (const place of origins.slice(from, to)) marked.add(place)

  const pieces: Piece[] = []
  letters.forEach((letter, place) => {
    const last = pieces.at(-1)
    if (last && last.marked === marked.has(place)) last.text += letter
    else pieces.push({ text: letter, marked: marked.has(place) })
  })
  return pieces
}

function findAll(text: string, words: readonly string[]): [from: number, to: number][] {
  const found: [number, number][] = []
  for (const word of words)
    for (let at = word ? text.indexOf(word) : -1; at >= 0; at = text.indexOf(word, at + 1))
      found.push([at, at + word.length])
  return found
}
