import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

/**
 * A single `:has()` rule slows down every page if it names no class or tag in what it looks for, or in what it styles: the
 * browser then restyles much of the page whenever any element is added or removed, which takes some 5 ms.
 */
const LOOKS_FOR_ANYTHING = /:has\([^)]*[*[]/
const STYLES_ANYTHING = /:has\(.*\)( [>+~])? (\*|:[a-z-]+(\([^.]*\))?)(,| \{)$/

test('no :has() rule slows down the pages that it has nothing to do with', () => {
  const sheets = readdirSync('planner', { recursive: true, encoding: 'utf8' }).filter(file =>
    file.endsWith('.css'),
  )
  const selectors = sheets.flatMap(
    sheet => readFileSync(`planner/${sheet}`, 'utf8').match(/^.*:has\(.*[,{]$/gm) ?? [],
  )
  expect(selectors).not.toEqual([])
  expect(selectors.filter(line => LOOKS_FOR_ANYTHING.test(line) || STYLES_ANYTHING.test(line))).toEqual([])
})
