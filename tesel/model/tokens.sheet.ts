import { svg } from '../../common/markup.ts'
import type { ContactSheet } from '../../scripts/contact-sheet.ts'
import { KEEPER_ACTIONS, THEMES, TOKEN_KINDS, TOKEN_PRESETS, tokenKindInfo } from './catalog.ts'
import { withBoard } from './context.ts'
import { keeperActionIconSvg } from './keeper-actions.ts'
import { renderItemSvg } from './render.ts'
import type { Board, BoardItem, LineItem, Theme, TokenItem, TokenKind } from './types.ts'

/** `npm run sheet -- tesel/model/tokens.sheet.ts <file.png>` */
export default {
  title: 'Fichas e insignias',
  columns: 5,
  cell: [290, 131],
  background: '#0b1a11',
  ink: '#f1f5f1',
  drawings: [
    ...Object.entries(TOKEN_KINDS).map(([kind, { n }]) => scene(n, [person(kind as TokenKind)])),
    ...Object.values(TOKEN_PRESETS).map(({ n, kind, set }) => scene(n, [person(kind, set)])),
    scene('Insignias', [person('gk', { rot: 0, act: 'catch', pn: 1, ball: true })]),
    scene('Pasos', [
      person('gk', { id: '1', x: -2.6, rot: 0, pg: 'p', ps: 1, label: '' }),
      person('gk', { id: '2', x: 0, rot: 0, pg: 'p', ps: 2, label: '' }),
      person('gk', { id: '3', x: 2.6, rot: 0, pg: 'p', ps: 3, act: 'catch' }),
    ]),
    scene('Pasos en el mismo sitio', [
      person('gk', { id: '1', pg: 'p', ps: 1 }),
      person('gk', { id: '2', pg: 'p', ps: 2 }),
      person('gk', { id: '3', pg: 'p', ps: 3 }),
    ]),
    scene('Tres cifras y un rol largo', [person('rv', { num: '1234', label: 'delantero centro' })]),
    scene('Lados del rol', [
      person('pl', { x: -2.4, label: 'IZQ', lp: 'l' }),
      person('pl', { x: 0, label: 'ARR', lp: 't' }),
      person('pl', { x: 2.4, label: 'ESQ', lp: 'tr' }),
    ]),
    ...Object.entries(KEEPER_ACTIONS).map(([key, { n }]) => ({
      name: n,
      drawing: svg`<svg viewBox="-12 -12 72 72"><circle cx="24" cy="24" r="33" fill="#F28A2E"/>${keeperActionIconSvg(key, 48, '#fff')}</svg>`,
    })),
    ...Object.entries(TOKEN_KINDS).map(([kind, { n }]) =>
      scene(`${n}, fondo claro`, [person(kind as TokenKind)], THEMES.light),
    ),
  ],
} satisfies ContactSheet

function person(kind: TokenKind, fields: Partial<TokenItem> = {}): TokenItem {
  const { c: color, label, rot } = tokenKindInfo(kind)
  const num = { gk: 1, pl: 2, aux: undefined, rv: 1, co: 'E' }[kind]
  return { id: kind, t: 'tok', kind, x: 0, y: 0, color, label, rot, num, ...fields }
}

function scene(name: string, items: (TokenItem | LineItem)[], theme: Theme = THEMES.dark) {
  const board = { id: '', view: 'area', items: items as BoardItem[] } as Board
  return {
    name,
    drawing: withBoard(
      board,
      () =>
        svg`<svg viewBox="-4 -1.7 8 3.6"><rect x="-4" y="-1.7" width="8" height="3.6" rx=".25" fill="${theme.grassA}"/>${items.map(item => renderItemSvg(item, theme, 1))}</svg>`,
    ),
  }
}
