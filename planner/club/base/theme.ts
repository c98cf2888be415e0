import { isHexColour } from '../../../common/text.ts'
import { contrastRatio, fixContrast, inkColor, mixColour } from '../../core/base/colour.ts'
import type { ClubIdentity } from '../../core/teams/club-sections.ts'

type ThemedClub = Pick<ClubIdentity, 'logo' | 'c1' | 'c2'>

/** The page's CSS variables that get the club's colours; without a crest the app keeps its own look. */
const THEME_VARIABLES = [
  ...(['--ko', '--ko-ink', '--kot', '--accent', '--accent-ink', '--main', '--k2'] as const),
  ...(['--bg', '--card', '--line', '--field'] as const),
] as const

type ThemeVariable = (typeof THEME_VARIABLES)[number]

/** The page's colour and, for each surface, its own colour and the share of the club's colour that is mixed into it. */
const SCHEMES = {
  light: {
    page: '#FFFFFF',
    surfaces: { '--bg': ['#F3F3F1', 0.07], '--line': ['#D6D6D2', 0.14], '--field': ['#F8F8F6', 0.04] },
  },
  dark: {
    page: '#141414',
    surfaces: {
      '--bg': ['#101010', 0.09],
      '--card': ['#1A1A1A', 0.08],
      '--line': ['#2E2E2E', 0.16],
      '--field': ['#141414', 0.06],
    },
  },
} as const satisfies Record<
  string,
  { page: string; surfaces: Partial<Record<ThemeVariable, readonly [string, number]>> }
>

export function themeOf(
  club: ThemedClub | null | undefined,
  scheme: keyof typeof SCHEMES,
): ReadonlyMap<ThemeVariable, string> {
  if (!club?.logo || !isHexColour(club.c1)) return new Map()
  const { page, surfaces } = SCHEMES[scheme]
  // The accent stays the club's own colour if that can be seen at all; text needs more contrast.
  const accent = contrastRatio(club.c1, page) >= 3 ? club.c1 : fixContrast(club.c1, page)
  const text = fixContrast(club.c1, page)
  const theme = new Map<ThemeVariable, string>([
    ['--ko', accent],
    ['--ko-ink', inkColor(accent)],
    ['--kot', text],
    ['--accent', accent],
    ['--accent-ink', inkColor(accent)],
    ['--main', text],
  ])
  if (isHexColour(club.c2)) theme.set('--k2', fixContrast(club.c2, page))
  for (const [variable, [base, share]] of Object.entries(surfaces))
    theme.set(variable as ThemeVariable, mixColour(accent, base, share))
  return theme
}

let themedClub: ThemedClub | null | undefined

/** Gives the page the club's colours or, without a club or a crest, the app's own. */
export function applyClubTheme(club: ThemedClub | null | undefined): void {
  const next = club && { logo: club.logo, c1: club.c1, c2: club.c2 }
  if (next?.logo === themedClub?.logo && next?.c1 === themedClub?.c1 && next?.c2 === themedClub?.c2) return
  themedClub = next
  paint()
}

/** Whether the coach has chosen the dark scheme or, if he has chosen none, the device uses it. */
function isDarkScheme(): boolean {
  const { theme } = document.documentElement.dataset
  return theme === 'dark' || (theme !== 'light' && deviceScheme().matches)
}

/** Adapts the colours whenever the page changes between light and dark. To be called once, as the app starts. */
export function watchColourScheme(): void {
  deviceScheme().addEventListener('change', paint)
  new MutationObserver(paint).observe(document.documentElement, { attributeFilter: ['data-theme'] })
}

function deviceScheme(): MediaQueryList {
  return matchMedia('(prefers-color-scheme: dark)')
}

function paint(): void {
  const theme = themeOf(themedClub, isDarkScheme() ? 'dark' : 'light')
  const { style } = document.documentElement
  for (const variable of THEME_VARIABLES) {
    const value = theme.get(variable)
    if (value) style.setProperty(variable, value)
    else style.removeProperty(variable)
  }
}
