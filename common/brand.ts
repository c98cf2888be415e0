import { type Markup, svg } from './markup.ts'

/** The mark in a box of 48: a V, the shooting angle, with the keeper's disc in its mouth. */
export function brandMark(angle: string, disc: string): Markup {
  return svg`<path d="M6.5 9.5 24 40 41.5 9.5" fill="none" stroke="${angle}" stroke-width="8" stroke-linecap="round" stroke-linejoin="round"/><circle cx="24" cy="12.5" r="6.5" fill="${disc}"/>`
}
