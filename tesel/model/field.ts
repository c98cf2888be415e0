import { type Markup, svg } from '../../common/markup.ts'
import { randomText } from '../../common/text.ts'
import { appIcon, BANNER_PANELS, type BannerPanel } from './assets.ts'
import { FIELD_VIEWS } from './catalog.ts'
import { fieldView } from './context.ts'
import type { Box } from './materials.ts'
import { round2 } from './points.ts'
import { lookUp } from './records.ts'
import type { Theme, ViewKey } from './types.ts'

/** What lies under the pieces: striped grass, the pitch's lines and goal, the advertising boards, the dot grid. */

/** The field of a view; `insert` (the banner strip) lies on the grass and under the lines. */
export function renderFieldSvg(view: string, theme: Theme, insert?: Markup): Markup {
  const { vb, u } = fieldView(view)
  const marks = lookUp(MARKINGS, view) ?? MARKINGS.area
  return svg`${grass(vb, theme)}${insert}${marks(theme, round2(0.13 * u))}`
}

/** Grid steps in metres; 0 = no grid. */
export const GRID_STEPS = [0, 1, 2, 5] as const

export function gridLabel(step: number): string {
  return step ? `Cada ${step} m` : 'Sin cuadrícula'
}

/**
 * A dot on every multiple of the step. The grid reaches far beyond the view, so that panning finds no end; in a
 * thumbnail it fills just the box, with larger dots.
 */
export function renderGridSvg(
  view: string,
  step: number | undefined,
  box: Box = fieldView(view).vb,
  thumbnail = false,
  idSuffix = randomText(4),
): Markup {
  const dot = DOTS.get(step ?? 0)
  if (!step || !dot) return svg``
  const r = dot.radius * fieldView(view).u * (thumbnail ? dot.enlarged : 1)
  // Several boards may be on the page, and each needs its own pattern.
  const id = `gp${step}${view}${idSuffix}`
  const beyond = thumbnail ? 0 : 80
  const [x, y, w, h] = box
  return svg`<pattern id="${id}" patternUnits="userSpaceOnUse" x="${-step / 2}" y="${-step / 2}" width="${step}" height="${step}"><circle cx="${step / 2}" cy="${step / 2}" r="${round2(r)}" fill="#FFFFFF" fill-opacity=".38"/></pattern><rect x="${x - beyond}" y="${y - beyond}" width="${w + 2 * beyond}" height="${h + 2 * beyond}" fill="url(#${id})" pointer-events="none"/>`
}

/** The advertising boards behind the goal, fading out at both ends; nothing where the view has no goal. */
export function renderBannerStripSvg(view: string): Markup {
  if (view === 'libre' || !Object.hasOwn(FIELD_VIEWS, view)) return svg``
  return svg`<g class="velmar-banners" pointer-events="none" style="pointer-events:none"><defs>${BANNER_PANELS.map(
    ({ color: [top, bottom] }, i) =>
      svg`<linearGradient id="vlmV${i}" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient>`,
  )}<linearGradient id="vlmFade">${FADE.map(([offset, opacity]) => svg`<stop offset="${offset}" stop-color="#fff" stop-opacity="${opacity}"/>`)}</linearGradient><mask id="vlmMask" maskUnits="userSpaceOnUse" x="-25.6" y="-4.85" width="51.2" height="4.4"><rect x="-25.6" y="-4.85" width="51.2" height="4.4" fill="url(#vlmFade)"/></mask><filter id="vlmSh" x="-10%" y="-50%" width="120%" height="300%"><feGaussianBlur stdDeviation=".35"/></filter></defs><rect x="-25" y="-1.5" width="50" height=".45" opacity=".45" filter="url(#vlmSh)"/><g opacity=".6" mask="url(#vlmMask)">${BANNER_PANELS.map(bannerPanel)}</g></g>`
}

const DOTS = new Map([
  [1, { radius: 0.07, enlarged: 2.6 }],
  [2, { radius: 0.09, enlarged: 3 }],
  [5, { radius: 0.13, enlarged: 3.4 }],
])

/** Bands of 4 m in two alternating shades. They line up with the goal line in every view. */
function grass([x, y, w, h]: Box, theme: Theme): Markup {
  const bands: Markup[] = []
  for (let top = 8 * Math.floor((y - 4) / 8) + 4; top < y + h; top += 8) {
    const [from, to] = [Math.max(top, y), Math.min(top + 4, y + h)]
    if (to > from)
      bands.push(
        svg`<rect x="${x}" y="${from}" width="${w}" height="${round2(to - from)}" fill="${theme.grassB}"/>`,
      )
  }
  return svg`<rect x="${x}" y="${y}" width="${w}" height="${h}" fill="${theme.grassA}"/>${bands}`
}

const CORNERS = 'M-33 0A1 1 0 0 1-34 1M33 0A1 1 0 0 0 34 1'
const PENALTY_AREA = 'M-20.16 0V16.5H20.16V0M-9.16 0V5.5H9.16V0M-7.31 16.5A9.15 9.15 0 0 0 7.31 16.5'

/** The lines of each view, `a` being their width. */
const MARKINGS: Record<ViewKey, (theme: Theme, a: number) => Markup> = {
  area: (theme, a) =>
    svg`${lines(`M-26 0H26${PENALTY_AREA}`, theme, a)}${spot(11, theme, a)}${goal(theme, a)}`,
  medio: (theme, a) =>
    svg`${lines(`M-34 0H34V52.5H-34ZM-9.15 52.5A9.15 9.15 0 0 1 9.15 52.5${CORNERS}${PENALTY_AREA}`, theme, a)}${spot(52.5, theme, a)}${spot(11, theme, a)}${goal(theme, a)}`,
  tres: (theme, a) =>
    svg`${lines(`M-34 79.5V0H34V79.5M-34 52.5H34M-9.15 52.5A9.15 9.15 0 1 1 9.15 52.5A9.15 9.15 0 1 1-9.15 52.5Z${CORNERS}${PENALTY_AREA}`, theme, a)}${spot(52.5, theme, a)}${spot(11, theme, a)}${goal(theme, a)}`,
  libre: (theme, a) => {
    const [x, y, w, h] = FIELD_VIEWS.libre.vb
    return svg`<rect x="${x + 1.5}" y="${y + 1.5}" width="${w - 3}" height="${h - 3}" rx=".4" fill="none" stroke="${theme.line}" stroke-width="${a}"/>`
  },
}

/** All lines are one path: where they meet, translucent paint doesn't add up. */
function lines(d: string, theme: Theme, a: number): Markup {
  return svg`<path d="${d}" fill="none" stroke="${theme.line}" stroke-width="${a}"/>`
}

function spot(y: number, theme: Theme, a: number): Markup {
  return svg`<circle cy="${y}" r="${round2(1.8 * a)}" fill="${theme.line}"/>`
}

/** The goal from above: eleven upright lines of net between the posts, two along the bar. */
function goal(theme: Theme, a: number): Markup {
  const upright = Array.from({ length: 11 }, (_, k) => `M${round2(-3.05 + k * 0.61)} 0V-2`).join('')
  return svg`<path d="${upright}M-3.66-.67H3.66M-3.66-1.34H3.66" fill="none" stroke="${theme.net}" stroke-width="${round2(0.5 * a)}"/><path d="M-3.66 0V-2H3.66V0" fill="none" stroke="${theme.line}" stroke-width="${round2(1.6 * a)}"/>`
}

const FADE = [
  [0, 0],
  [0.12, 1],
  [0.88, 1],
  [1, 0],
] as const

const PANEL_WIDTH = 10.24
const BANNER_FONT = 'Montserrat,Barlow,Arial,sans-serif'

function bannerPanel(panel: BannerPanel, i: number): Markup {
  const left = -25.6 + PANEL_WIDTH * i
  return svg`<rect x="${round2(left)}" y="-3.85" width="${PANEL_WIDTH}" height="2.4" fill="url(#vlmV${i})"/>${
    panel.icono &&
    svg`<svg x="${round2(left + 0.45)}" y="-3.6" width="1.9" height="1.9" viewBox="0 0 48 48">${appIcon(panel.icono)}</svg>`
  }${bannerTexts(panel, left)}`
}

function bannerTexts({ titulo, lema, grande, web }: BannerPanel, left: number): Markup {
  if (web) return bannerText(titulo, left + PANEL_WIDTH / 2, -2.25, 1.15, '#3DDC84', 800, 'middle')
  const x = left + 2.7
  if (grande)
    return svg`${bannerText(titulo, x, -2.6, 1.3, '#FFFFFF', 900)}${lema && bannerText(lema, x, -1.9, 0.47, '#CFE0FF', 700)}`
  return svg`${bannerText(titulo, x, -2.7, 0.9, '#FFFFFF', 900)}${lema && bannerText(lema, x, -1.93, 0.56, '#FFFFFF', 600)}`
}

function bannerText(
  text: string,
  x: number,
  y: number,
  size: number,
  fill: string,
  weight: number,
  anchor: 'start' | 'middle' = 'start',
): Markup {
  // A text that is too long for its board gets smaller letters.
  const room = anchor === 'middle' ? 9.6 : 7.3
  const fitting = Math.min(size, room / (0.56 * text.length))
  return svg`<text x="${round2(x)}" y="${y}" font-size="${round2(fitting)}" font-style="italic" font-family="${BANNER_FONT}" font-weight="${weight}" fill="${fill}" text-anchor="${anchor}">${text}</text>`
}
