import { readFileSync } from 'node:fs'
import { Markup, type MarkupValue, svg } from '../../common/markup.ts'

/**
 * One drawing of a contact sheet, on the stage's background. With `grid` it has lines that many units apart, and a cross at
 * the origin.
 */
export function contactCell(
  [x, y, w, h]: readonly [number, number, number, number],
  picture: MarkupValue,
  { theme = 'light', grid = 0 }: { theme?: 'light' | 'dark'; grid?: number } = {},
): Markup {
  const lines = []
  for (let at = Math.ceil(x / (grid || 1e9)) * grid; grid && at < x + w; at += grid)
    lines.push(svg`<path d="M${at} ${y}v${h}" />`)
  for (let at = Math.ceil(y / (grid || 1e9)) * grid; grid && at < y + h; at += grid)
    lines.push(svg`<path d="M${x} ${at}h${w}" />`)
  const thin = Math.max(w, h) / 400
  return svg`<svg viewBox="${x} ${y} ${w} ${h}" style="color-scheme:${theme};background:var(--stg);border-radius:8px">
<style>${TOKENS}</style><g stroke="#888" stroke-width="${thin}" opacity=".35">${lines}</g>${picture}
${grid > 0 && svg`<path d="M${-thin * 10} 0h${thin * 20}M0 ${-thin * 10}v${thin * 20}" stroke="#2f7fd8" stroke-width="${thin * 2.4}"/>`}</svg>`
}

const TOKENS = new Markup(readFileSync(new URL('./stage.css', import.meta.url), 'utf8'))
