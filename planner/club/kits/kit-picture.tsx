import { type ReactNode, useId } from 'react'
import type { Kit } from '../../core/teams/team-model.ts'

/** These outlines and the patterns lie in a box 120 wide. */
const SHIRT_PATH = 'M30 8 45 4Q60 14 75 4L90 8 112 30 98 46 88 38V100H32V38L22 46 8 30Z'
const SHORTS_PATH = 'M34 106H86L90 160H64L60 130 56 160H30Z'
const SOCKS_PATH = 'M34 168H54L52 236H34ZM66 168H86V236H68Z'

const box = (x: number, y: number, width: number, height: number) =>
  `M${x} ${y}h${width}v${height}h${-width}Z`
const zigzag = (y: number, thickness: number) =>
  `M0 ${y}${'l20 20 20-20'.repeat(3)}v${thickness}${'l-20 20-20-20'.repeat(3)}Z`

/** Each pattern is clipped to the shirt. */
const PATTERN_PATHS: ReadonlyMap<string, string> = new Map([
  ['v', [32, 44, 56, 68, 80, 92].map(x => box(x, 0, 6, 110)).join('')],
  ['h', [12, 28, 44, 60, 76, 92].map(y => box(0, y, 120, 8)).join('')],
  ['b', box(0, 42, 120, 18)],
  ['vc', box(46, 0, 28, 110)],
  ['m', 'M30 8 45 4 32 38 22 46 8 30ZM90 8 75 4 88 38 98 46 112 30Z'],
  ['half', box(60, 0, 60, 110)],
  ['d', 'M0 90 120 20V50L0 120Z'],
  ['z', zigzag(30, 14) + zigzag(70, 10)],
])

type ShirtColours = Pick<Kit, 'c1' | 'p' | 'c2'>

/** The shirt alone, `w` pixels wide; outlines take the colour of the text. */
export function KitShirt({ w, ...colours }: ShirtColours & { w: number }) {
  return (
    <Drawing width={w} viewHeight={110}>
      <Shirt {...colours} />
    </Drawing>
  )
}

export function KitFigure({ k, w }: { k: Kit; w: number }) {
  return (
    <Drawing width={w} viewHeight={250}>
      <Shirt c1={k.c1} p={k.p} c2={k.c2} />
      <Outlined d={SHORTS_PATH} fill={k.sh} />
      <Outlined d={SOCKS_PATH} fill={k.so} />
    </Drawing>
  )
}

function Drawing({
  width,
  viewHeight,
  children,
}: {
  width: number
  viewHeight: number
  children: ReactNode
}) {
  return (
    <svg
      className="kit-picture"
      width={width}
      height={Math.round((width * viewHeight) / 120)}
      viewBox={`-2 -2 124 ${viewHeight + 4}`}
      aria-hidden="true"
    >
      {children}
    </svg>
  )
}

function Shirt({ c1, p, c2 }: ShirtColours) {
  const clip = useId()
  const pattern = PATTERN_PATHS.get(p)
  return (
    <>
      <clipPath id={clip}>
        <path d={SHIRT_PATH} />
      </clipPath>
      <path d={SHIRT_PATH} fill={c1} />
      {pattern && <path d={pattern} fill={c2} clipPath={`url(#${clip})`} />}
      <Outlined d={SHIRT_PATH} fill="none" />
    </>
  )
}

function Outlined({ d, fill }: { d: string; fill: string }) {
  return (
    <path
      d={d}
      fill={fill}
      stroke="currentColor"
      strokeWidth={1.9}
      strokeLinejoin="round"
      strokeLinecap="round"
      vectorEffect="non-scaling-stroke"
    />
  )
}
