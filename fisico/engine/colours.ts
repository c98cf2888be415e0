/** The colours that a picture of the figure is painted in. */
export interface Colours {
  ink: string
  /** The dots on the body's far joints, and those of the grid. */
  far: string
  /** The limbs on the far side of the body; `far` if missing. */
  fd?: string
  /** The head's fill. */
  hd?: string
  /** Accent, tint of fills, muted lines. */
  A: string
  T: string
  G: string
  bg: string
  /** Everything is painted in one grey, without small details; parts that are white otherwise take `bg`. */
  ghost?: true
}

/** The stage: the page's tokens, so that it follows the light and the dark theme. */
export const PAGE: Colours = {
  ink: 'var(--ink)',
  far: 'var(--far)',
  fd: 'var(--fard)',
  hd: 'var(--fh)',
  A: 'var(--acc)',
  T: 'var(--tint)',
  G: 'var(--mute)',
  bg: 'var(--stg)',
}

/** For exported pictures and for those of the library. */
export const FIXED: Colours = {
  ink: '#1b1b1b',
  far: '#a3a3a3',
  fd: '#7B736C',
  hd: '#EFE8DF',
  A: '#ff5a1f',
  T: '#ecebe8',
  G: '#7a7a7a',
  bg: '#ffffff',
}

/** `GHOST`: on the stage, the pose that isn't being edited. `PREG`: in pictures, the start pose behind the end pose. */
export const GHOST = grey('var(--ghost)', 'var(--stg)')
export const PREG = grey('#ddd6ce', '#ffffff')

/** `SNAPC`: a dragged item that touches the floor or would hang on the mannequin. `SELC`: a selected scene. */
export const SNAPC: Colours = {
  ...PAGE,
  A: 'var(--snap)',
  G: 'var(--snap)',
  T: 'color-mix(in srgb, var(--snap) 18%, transparent)',
}
export const SELC: Colours = { ...PAGE, T: 'var(--accs)', G: 'var(--acc)' }

export const GREEN = '#16a34a'

function grey(colour: string, bg: string): Colours {
  return { ink: colour, far: colour, A: colour, T: 'none', G: colour, bg, ghost: true }
}

/** The colour roles of loose material. */
export interface MaterialColours {
  /** Main body and its shade. */
  O: string
  OD: string
  /** Dark parts, metal, white details. */
  D: string
  M: string
  W: string
  /** Leather and its lines. */
  BR: string
  BRL: string
  /** Bands: body, shade, light. */
  GR: string
  GRD: string
  GRL: string
  /** Straps and poles, and their shade. */
  Y: string
  YD: string
  /** A tennis ball's felt. */
  TE: string
  ghost: boolean
}

export function MK(colours: Colours): MaterialColours {
  const { A, bg } = colours
  if (colours.ghost) {
    const grey = { O: A, OD: A, D: A, M: A, BR: A, GR: A, GRD: A, GRL: A, Y: A, YD: A, TE: A }
    return { ...grey, W: bg, BRL: bg, ghost: true }
  }
  return {
    O: A,
    OD: colours === FIXED ? '#b8481a' : `color-mix(in srgb, ${A} 70%, #000)`,
    D: '#3a3a3a',
    M: '#8a8f94',
    W: '#ffffff',
    BR: '#5b4636',
    BRL: '#8a6d55',
    GR: '#2f9e44',
    GRD: '#1f7a32',
    GRL: '#5fc46f',
    Y: '#f2c200',
    YD: '#b89300',
    TE: '#c8d83a',
    ghost: false,
  }
}
