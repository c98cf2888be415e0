import { expect, test } from 'vitest'
import { parseInlineSvg } from './inline-svg.tsx'

test('the attributes of a picture get the names that React uses', () => {
  const markup =
    ' <svg class="pk sm" viewBox="0 0 24 24" stroke-width="1.9" data-x-y="1" style="transform: rotate(180deg); stroke-width:2;"><path d="M0 0"/></svg> '
  expect(parseInlineSvg(markup)).toEqual({
    attributes: {
      className: 'pk sm',
      viewBox: '0 0 24 24',
      strokeWidth: '1.9',
      'data-x-y': '1',
      style: { transform: 'rotate(180deg)', strokeWidth: '2' },
    },
    inner: '<path d="M0 0"/>',
  })
})

test.each(['', 'texto', '<g></g>', '<svg></svg> y más'])('"%s" is no picture', markup => {
  expect(parseInlineSvg(markup)).toBe(null)
})
