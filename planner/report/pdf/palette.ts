import { isHexColour } from '../../../common/text.ts'
import { contrastRatio, fixContrast, inkColor, mixColour } from '../../core/base/colour.ts'
import type { BlockType } from '../../core/blocks/catalogues.ts'
import type { ReportOptions } from '../../core/profile/report-options.ts'

export const WHITE = '#FFFFFF'
export const BLACK = '#000000'
/** The text colour of footer and footnotes, in every style. */
export const FAINT = '#828C84'

export interface ReportPalette {
  /** The accent colour, and a second one for the lower of the header's two rules and for the footer. */
  readonly acc: string
  readonly acc2: string
  readonly part: Readonly<Record<BlockType, string>>
  /** Body text, muted text, and the ground of an exercise's title. */
  readonly txt: string
  readonly mut: string
  readonly box: string
  /** Black outlines, for printers without colour. */
  readonly hasOutlines: boolean
  readonly summary: { readonly ground: string; readonly ink: string }
}

/** The colours of a club that has a crest. */
export interface ClubColours {
  readonly c1?: string
  readonly c2?: string
}

const BRAND_ORANGE = '#E8601C'
const TEXTS = { txt: '#16231B', mut: '#5A695F', hasOutlines: false }

const brandPartColours = {
  calentamiento: '#A96A12',
  fisico: '#5E6B7A',
  principal: '#1F6B3F',
  calma: '#2A6A8A',
}

export function reportPalette(style: ReportOptions['style'], club: ClubColours | undefined): ReportPalette {
  if (style === 'sobrio') return SOBER
  if (style === 'alto') return HIGH_CONTRAST
  const acc = legibleOnPaper(isHexColour(club?.c1) ? club.c1 : BRAND_ORANGE)
  const summary = { ground: acc, ink: inkColor(acc) }
  if (style === 'velmar' || (style === 'auto' && !club))
    return { ...TEXTS, acc: BRAND_ORANGE, acc2: '#1F6B3F', part: brandPartColours, box: '#EEF2EB', summary }
  return {
    ...TEXTS,
    acc,
    acc2: isHexColour(club?.c2) ? legibleOnPaper(club.c2) : acc,
    part: {
      calentamiento: acc,
      fisico: mixColour('#5A6473', acc, 0.5),
      principal: mixColour(BLACK, acc, 0.3),
      calma: mixColour('#464646', acc, 0.45),
    },
    box: mixColour(WHITE, acc, 0.9),
    summary,
  }
}

function legibleOnPaper(colour: string): string {
  return contrastRatio(colour, WHITE) < 3 ? fixContrast(colour, WHITE) : colour
}

const SOBER: ReportPalette = {
  acc: '#2B2B2B',
  acc2: '#787878',
  part: { calentamiento: '#555555', fisico: '#646464', principal: '#222222', calma: '#777777' },
  txt: '#1E1E1E',
  mut: '#646464',
  box: '#F2F2F2',
  hasOutlines: false,
  summary: { ground: '#2B2B2B', ink: WHITE },
}

const HIGH_CONTRAST: ReportPalette = {
  acc: BLACK,
  acc2: BLACK,
  part: { calentamiento: BLACK, fisico: BLACK, principal: BLACK, calma: BLACK },
  txt: BLACK,
  mut: '#282828',
  box: WHITE,
  hasOutlines: true,
  summary: { ground: BLACK, ink: WHITE },
}
