import { brandMark, WEB_ADDRESS, WORDMARK } from '../../common/brand.ts'
import { type Markup, svg } from '../../common/markup.ts'
import { TESEL } from './wordmark.ts'

/** What the board shows of its maker: logos, the icons of all VELMAR apps, and the advertising behind the goal. */

export type AppKey = 'velmar' | 'norba' | 'lente' | 'dato' | 'tesel'

/** An app's icon in a box of 48. */
export function appIcon(app: AppKey): Markup {
  const { ground, drawing } = APP_ICONS[app]
  return svg`<rect width="48" height="48" rx="11" fill="${ground}"/>${drawing}`
}

const WHITE = '#FFFFFF'
const YELLOW = '#F2C230'

const APP_ICONS: Record<AppKey, { ground: string; drawing: Markup }> = {
  velmar: {
    ground: '#1F55B5',
    drawing: svg`<g transform="translate(7.2 6.7) scale(.7)">${brandMark(WHITE, YELLOW)}</g>`,
  },
  norba: {
    ground: '#E8601C',
    drawing: svg`<path d="M14.9 12.8H33.1A4 4 0 0 1 37.1 16.8V31.9A4 4 0 0 1 33.1 35.9H14.9A4 4 0 0 1 10.9 31.9V16.8A4 4 0 0 1 14.9 12.8ZM10.9 20.5H37.1M18 9V16M30 9V16" fill="none" stroke="${WHITE}" stroke-width="4" stroke-linecap="round"/><circle cx="24" cy="28" r="4" fill="${YELLOW}"/>`,
  },
  lente: {
    ground: '#4A5B6C',
    drawing: svg`<circle cx="24" cy="24" r="12" fill="none" stroke="${WHITE}" stroke-width="4.6"/><path d="M20.9 18.4V29.6L29.5 24Z" fill="${YELLOW}"/>`,
  },
  dato: {
    ground: '#1E8A73',
    drawing: svg`<path d="M13 25V35.2M24 13.8V35.2M35 20V35.2" stroke="${WHITE}" stroke-width="6" stroke-linecap="round"/><circle cx="13" cy="15.5" r="3.7" fill="${YELLOW}"/>`,
  },
  tesel: {
    ground: '#1F5A36',
    drawing: svg`<path d="M12 21H36M18 15V24M24 15V19M30 15V24" stroke="${WHITE}" stroke-opacity=".5" stroke-width="1.7"/><path d="M10 30V16A2.6 2.6 0 0 1 12.6 13.4H35.4A2.6 2.6 0 0 1 38 16V30" fill="none" stroke="${WHITE}" stroke-width="4.6" stroke-linecap="round"/><circle cx="24" cy="31" r="7" fill="${YELLOW}"/><path d="M20.7 38.7H27.3L24 43.5Z" fill="${YELLOW}"/>`,
  },
}

/** Pictures as data URLs, for `<img>` and canvas: they also work offline. */
export const ASSETS = {
  /** The brand for the header. Small screens show only the first 48 of its 157 units of width: the mark. */
  logoCabecera: picture(
    157,
    svg`${brandMark(WHITE, YELLOW)}<path transform="translate(8.5 5.9) scale(.82)" d="${WORDMARK}" fill="${WHITE}"/>`,
  ),
  exportacionBlanco: picture(309, appLogo(WHITE, YELLOW)),
  exportacionColor: picture(309, appLogo('#14261B', '#E0A800')),
  iconoCarga: picture(48, appIcon('tesel')),
} as const

export interface BannerPanel {
  icono?: AppKey
  titulo: string
  lema?: string
  /** Top and bottom colour of its ground. */
  color: readonly [string, string]
  /** A large title. */
  grande?: true
  /** Text only. */
  web?: true
}

/** The advertising boards behind the goal, from left to right. The middle one has no slogan: the goal would hide it. */
export const BANNER_PANELS: readonly BannerPanel[] = [
  {
    icono: 'velmar',
    titulo: 'VELMAR',
    lema: 'APPS PARA ENTRENADORES',
    color: ['#2B66C9', '#14336F'],
    grande: true,
  },
  {
    icono: 'norba',
    titulo: 'VELMAR Norba',
    lema: 'Tu semana, planificada',
    color: ['#E8823F', '#A2431B'],
  },
  { icono: 'lente', titulo: 'VELMAR Lente', color: ['#5C6E80', '#2F3B48'] },
  { icono: 'dato', titulo: 'VELMAR Dato', lema: 'Estadística del portero', color: ['#35B095', '#166553'] },
  { titulo: WEB_ADDRESS, color: ['#12321F', '#081A10'], web: true },
]

/** The mark, the brand's name and, behind a thin line, the app's. */
function appLogo(ink: string, disc: string): Markup {
  return svg`${brandMark(ink, disc)}<path d="${WORDMARK}${TESEL}" fill="${ink}"/><path d="M190 8V42" stroke="${ink}" stroke-opacity=".45" stroke-width="1.8"/>`
}

function picture(width: number, drawing: Markup): string {
  const text = svg`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} 48" width="${4 * width}" height="192">${drawing}</svg>`
  return `data:image/svg+xml,${encodeURIComponent(String(text))}`
}
