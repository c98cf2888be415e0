import { svg } from '../../common/markup.ts'
import type { ContactSheet } from '../../scripts/contact-sheet.ts'
import { type AppKey, ASSETS, appIcon } from './assets.ts'
import { FIELD_VIEWS, THEMES } from './catalog.ts'
import { GRID_STEPS, gridLabel, renderBannerStripSvg, renderFieldSvg, renderGridSvg } from './field.ts'
import type { Theme } from './types.ts'

const APPS: AppKey[] = ['velmar', 'norba', 'lente', 'dato', 'tesel']

/** `npm run sheet -- tesel/model/field.sheet.ts <file.png>` */
export default {
  title: 'Vistas de campo',
  columns: 3,
  cell: [620, 440],
  background: '#0b1a11',
  ink: '#f1f5f1',
  drawings: [
    ...Object.entries(FIELD_VIEWS).map(([view, { n }]) => ({ name: n, drawing: field(view, THEMES.dark) })),
    { name: 'Área, fondo claro', drawing: field('area', THEMES.light) },
    { name: 'Banda', drawing: field('area', THEMES.dark, [-26, -5.5, 52, 8]) },
    ...GRID_STEPS.slice(1).map(step => ({
      name: gridLabel(step),
      drawing: svg`<svg viewBox="${FIELD_VIEWS.area.vb.join(' ')}">${renderFieldSvg('area', THEMES.dark)}${renderGridSvg('area', step, undefined, true)}</svg>`,
    })),
    {
      name: 'Apps',
      drawing: svg`<svg viewBox="0 0 290 60">${APPS.map((app, i) => svg`<g transform="translate(${i * 58} 6)">${appIcon(app)}</g>`)}</svg>`,
    },
    ...Object.entries(ASSETS).map(([name, address]) => ({
      name,
      drawing: `<img src="${address}" style="height:96px;max-width:100%;padding:16px;background:${name.endsWith('Color') ? '#eef3ef' : '#13291c'}">`,
    })),
  ],
} satisfies ContactSheet

function field(view: string, theme: Theme, box: readonly number[] = FIELD_VIEWS[view as 'area'].vb) {
  return svg`<svg viewBox="${box.join(' ')}">${renderFieldSvg(view, theme, renderBannerStripSvg(view))}</svg>`
}
