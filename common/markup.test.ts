import { expect, test } from 'vitest'
import { fixed, svg } from './markup.ts'

test('values are escaped, markup and lists of markup are not', () => {
  const colour = 'red"/><image href="x" onerror="alert(1)'
  const dots = [1, 2].map(x => svg`<circle cx="${x}"/>`)
  expect(String(svg`<g fill="${colour}">${dots}${"<b>&'</b>"}${false}${undefined}</g>`)).toBe(
    '<g fill="red&quot;/&gt;&lt;image href=&quot;x&quot; onerror=&quot;alert(1)"><circle cx="1"/><circle cx="2"/>' +
      '&lt;b&gt;&amp;&#39;&lt;/b&gt;</g>',
  )
})

test('characters that would make the picture unreadable are dropped', () => {
  expect(String(svg`${'a\u0000b\u000bc\td\ud800e⚽'}`)).toBe('abc\tde⚽')
})

test.each([
  [1 / 3, 2, '0.33'],
  [2.5, 0, '3'],
  [1e-9, 3, '0'],
  [-0.0001, 2, '0'],
  [-0.05, 2, '-0.05'],
  [12.3004, 3, '12.3'],
  [100, 0, '100'],
  [1.1, 3, '1.1'],
  [Number.NaN, 2, '0'],
  [Number.POSITIVE_INFINITY, 2, '0'],
])('%f with %i decimals is written %s', (value, decimals, text) => {
  expect(fixed(value, decimals)).toBe(text)
})
