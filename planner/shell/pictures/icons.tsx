import {
  ArrowDown,
  ArrowDownAZ,
  ArrowDownWideNarrow,
  ArrowLeftRight,
  ArrowUp,
  Calendar1,
  CalendarDays,
  Check,
  ChevronDown,
  ChevronLeft,
  ChevronRight,
  Copy,
  createElement,
  Ellipsis,
  EllipsisVertical,
  FileText,
  Flag,
  Folder,
  FolderPlus,
  Hash,
  Heart,
  Hourglass,
  type IconNode,
  LayoutGrid,
  Mail,
  MapPin,
  Minus,
  Pencil,
  Phone,
  Plus,
  Printer,
  RotateCcwClock,
  RotateCw,
  Save,
  Settings,
  Shield,
  Sparkles,
  StretchHorizontal,
  Trash,
  TriangleExclamationPoint,
  Undo2,
  X,
} from 'lucide'
import { createElement as element } from 'react'

export type { IconNode }

/** An icon of `ICON_PATHS`, `z` pixels high, in the colour of the text around it. */
export function Icon({ k, z = 16, cls }: { k: IconKey; z?: number; cls?: string }) {
  return <Drawing node={ICON_PATHS[k]} size={z} stroke={1.9} className={cls} />
}

/** An icon that only one screen uses: it brings its own drawing. */
export function SvgIcon({ d, size = 24, cls }: { d: IconNode; size?: number; cls?: string }) {
  return <Drawing node={d} size={size} stroke={1.8} className={cls} />
}

/** `Icon` for code that builds its elements without React. */
export function iconElement(k: IconKey, size: number): SVGElement {
  return createElement(ICON_PATHS[k], {
    width: size,
    height: size,
    'stroke-width': 1.9,
    'aria-hidden': 'true',
  })
}

const EYE: IconNode = [
  ['path', { d: 'M2.2 12.3a1 1 0 0 1 0-.7 10.6 10.6 0 0 1 19.6 0 1 1 0 0 1 0 .7 10.6 10.6 0 0 1-19.6 0' }],
  ['circle', { cx: 12, cy: 12, r: 2.6, fill: 'currentColor' }],
  ['path', { d: 'm19 17.6 1.7 1.7' }],
]

/** Line art on a grid of 24, by the short names that screens use. */
export const ICON_PATHS = {
  bf: Flag,
  sd: Shield,
  ca: CalendarDays,
  fo: Folder,
  fp: FolderPlus,
  ia: Sparkles,
  lp: Pencil,
  ck: Check,
  gr: LayoutGrid,
  ls: StretchHorizontal,
  pr: Printer,
  ey: EYE,
  sr: ArrowDownWideNarrow,
  ht: Heart,
  md: EllipsisVertical,
  so_mod: RotateCcwClock,
  so_date: Calendar1,
  so_name: ArrowDownAZ,
  so_dur: Hourglass,
  so_count: Hash,
  so_team: Shield,
  so_fav: Heart,
  cg: Settings,
  dt: Ellipsis,
  up: ArrowUp,
  dn: ArrowDown,
  x: X,
  cd: ChevronDown,
  cr: ChevronRight,
  cl: ChevronLeft,
  mn: Minus,
  pl: Plus,
  rf: RotateCw,
  sa: Save,
  pf: FileText,
  sw: ArrowLeftRight,
  ml: Mail,
  cp: Copy,
  un: Undo2,
  ph: Phone,
  al: TriangleExclamationPoint,
  pn: MapPin,
  tr: Trash,
} satisfies Record<string, IconNode>

export type IconKey = keyof typeof ICON_PATHS

/** The icon of each key that lists are sorted by. */
export const sortIcons: Readonly<Record<string, IconKey>> = {
  team: 'so_team',
  mod: 'so_mod',
  date: 'so_date',
  name: 'so_name',
  total: 'so_dur',
  dur: 'so_dur',
  count: 'so_count',
}

interface DrawingProps {
  node: IconNode | undefined
  size: number
  stroke: number
  className?: string | undefined
}

function Drawing({ node = [], size, stroke, className }: DrawingProps) {
  return (
    <svg
      className={className}
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={stroke}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      {node.map(([tag, attributes], i) => element(tag, { ...attributes, key: i }))}
    </svg>
  )
}
