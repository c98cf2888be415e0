import {
  ALargeSmall,
  CalendarDays,
  ChartColumn,
  Clock,
  FileText,
  Flag,
  Folder,
  Grid2x2,
  type IconNode,
  Image,
  MapPin,
  Package,
  Palette,
  Repeat,
  RotateCcw,
  Shield,
  UserRound,
  UsersRound,
} from 'lucide'
import type {
  ReportOptions,
  reportExerciseFields,
  reportHeaderFields,
  reportSummaryFields,
} from '../../core/profile/report-options.ts'

/** The colours and icons that the settings of the PDF report show beside their choices. */

/** The colour styles. Each `sample` has the colour of the bars above a session's parts, and that of the headings. */
export const COLOUR_STYLES: readonly {
  readonly key: ReportOptions['style']
  readonly label: string
  readonly sample: readonly [bars: string, heading: string]
}[] = [
  { key: 'auto', label: 'Automático', sample: ['#0B5FA5', '#E8601C'] },
  { key: 'club', label: 'Club', sample: ['#0B5FA5', '#0B5FA5'] },
  { key: 'velmar', label: 'Clásico VELMAR', sample: ['#A96A12', '#E8601C'] },
  { key: 'sobrio', label: 'Sobrio', sample: ['#444444', '#444444'] },
  { key: 'alto', label: 'Alto contraste', sample: ['#000000', '#000000'] },
]

const PART_BAR: IconNode = [
  ['rect', { x: 3, y: 4, width: 18, height: 5, rx: 1.5 }],
  ['path', { d: 'M3 14h18M3 19h12' }],
]
const HEADING: IconNode = [
  ['circle', { cx: 5.5, cy: 6, r: 2.5 }],
  ['path', { d: 'M12 6h9M3 13h18M3 19h18' }],
]
const EXERCISE: IconNode = [
  ['rect', { x: 3, y: 5, width: 8, height: 7, rx: 1.5 }],
  ['path', { d: 'M15 6h6M15 11h6M3 18h18' }],
]

/** The icons of the report settings' sections, and of some choices in them. */
export const REPORT_SETTING_ICONS = {
  pal: Palette,
  hoja: FileText,
  cab: HEADING,
  ej: EXERCISE,
  sum: ChartColumn,
  rst: RotateCcw,
  bar: PART_BAR,
  img: Image,
  txt: ALargeSmall,
} as const satisfies Record<string, IconNode>

type Icons<Fields> = Readonly<Record<keyof Fields, IconNode>>

export const HEADER_OPTION_ICONS: Icons<typeof reportHeaderFields> = {
  crest: Shield,
  team: UsersRound,
  title: Flag,
  season: CalendarDays,
  date: CalendarDays,
  time: Clock,
  camp: MapPin,
  total: Clock,
}

export const EXERCISE_OPTION_ICONS: Icons<typeof reportExerciseFields> = {
  cats: Folder,
  min: Clock,
  // The participants, not the part of the session.
  part: UserRound,
  setup: Grid2x2,
  vars: Repeat,
  mats: Package,
}

export const SUMMARY_OPTION_ICONS: Icons<typeof reportSummaryFields> = {
  on: ChartColumn,
  total: Clock,
  types: ChartColumn,
  mats: Package,
}
