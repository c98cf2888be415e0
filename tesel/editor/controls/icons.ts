import {
  ArrowLeftRight,
  Check,
  ChevronDown,
  ChevronLeft,
  ChevronRight,
  ClipboardList,
  Copy,
  Download,
  Eye,
  EyeOff,
  Folder,
  FolderPlus,
  Group,
  House,
  Layers,
  LayoutGrid,
  Lock,
  LockOpen,
  Minus,
  MousePointer2,
  Pencil,
  PencilLine,
  Plus,
  RotateCw,
  Save,
  Search,
  Settings,
  Share,
  SlidersHorizontal,
  Trash2,
  Undo2,
  Ungroup,
  Unlink,
  X,
} from 'lucide'
import { Markup, svg } from '../../../common/markup.ts'
import { iconDrawing, outlineIcon } from '../../../common/outline-icon.ts'
import { materialDrawings } from './material-icons.ts'

export interface Icon {
  /** What stands inside the icon's box of 24 by 24. */
  drawing: Markup
  /** Stroke width. */
  stroke: number
}

/** The app's icons by name. All are outlines in the current text colour. */
export const ICON_SET = {
  carpeta: { drawing: iconDrawing(Folder), stroke: 1.9 },
  carpeta_nueva: { drawing: iconDrawing(FolderPlus), stroke: 1.9 },
  selec: {
    drawing: svg`<rect x="2.5" y="3.5" width="7" height="7" rx="1.6"/><rect x="2.5" y="13.5" width="7" height="7" rx="1.6"/><path d="m4.4 7 1.2 1.2L7.7 6M4.4 17l1.2 1.2L7.7 16M13.5 7h8M13.5 17h8"/>`,
    stroke: 1.8,
  },
  soltar: { drawing: iconDrawing(Unlink), stroke: 1.8 },
  candado: { drawing: iconDrawing(Lock), stroke: 2 },
  candado_abierto: { drawing: iconDrawing(LockOpen), stroke: 2 },
  agrupar: { drawing: iconDrawing(Group), stroke: 1.8 },
  desagrupar: {
    drawing: svg`${iconDrawing(Ungroup)}<path d="M17.5 3H19a2 2 0 0 1 2 2v1.5M3 17.5V19a2 2 0 0 0 2 2h1.5" stroke-dasharray="2.6 2.2"/>`,
    stroke: 1.8,
  },
  chevron_abajo: { drawing: iconDrawing(ChevronDown), stroke: 1.9 },
  vista_cuadricula: { drawing: iconDrawing(LayoutGrid), stroke: 1.9 },
  ajustes_engranaje: { drawing: iconDrawing(Settings), stroke: 1.9 },
  deshacer_volver: { drawing: iconDrawing(Undo2), stroke: 1.9 },
  guardar: { drawing: iconDrawing(Save), stroke: 1.9 },
  descargar: { drawing: iconDrawing(Download), stroke: 2.2 },
  cerrar: { drawing: iconDrawing(X), stroke: 1.9 },
  mas: { drawing: iconDrawing(Plus), stroke: 1.9 },
  menos: { drawing: iconDrawing(Minus), stroke: 1.9 },
  copiar: { drawing: iconDrawing(Copy), stroke: 1.9 },
  papelera: { drawing: iconDrawing(Trash2), stroke: 1.9 },
  check: { drawing: iconDrawing(Check), stroke: 1.9 },
  buscar_lupa: { drawing: iconDrawing(Search), stroke: 2 },
  chevron_derecha: { drawing: iconDrawing(ChevronRight), stroke: 1.9 },
  chevron_izquierda: { drawing: iconDrawing(ChevronLeft), stroke: 1.9 },
  actualizar: { drawing: iconDrawing(RotateCw), stroke: 1.9 },
  intercambiar: { drawing: iconDrawing(ArrowLeftRight), stroke: 1.9 },
  seccion_ajustes_app: { drawing: iconDrawing(SlidersHorizontal), stroke: 1.8 },
  seccion_usuarios_permisos: {
    drawing: svg`<circle cx="9" cy="7" r="4"/><path d="M2 21v-1.6a5.4 5.4 0 0 1 5.4-5.4h2.4M17 11.6c1.3.9 2.8 1.4 4.4 1.5v3.4c0 2.5-1.7 4-4.4 5-2.7-1-4.4-2.5-4.4-5v-3.4c1.6-.1 3.1-.6 4.4-1.5z"/>`,
    stroke: 1.8,
  },
  lapiz_editar: { drawing: iconDrawing(Pencil), stroke: 1.9 },
  arbol: {
    drawing: svg`<rect x="8.3" y="2.5" width="7.4" height="6" rx="1.4"/><rect x="2" y="15.5" width="7.4" height="6" rx="1.4"/><rect x="14.6" y="15.5" width="7.4" height="6" rx="1.4"/><path d="M12 8.5V12M5.7 15.5v-2A1.5 1.5 0 0 1 7.2 12h9.6a1.5 1.5 0 0 1 1.5 1.5v2"/>`,
    stroke: 1.9,
  },
  casa: { drawing: iconDrawing(House), stroke: 1.9 },
} satisfies Record<string, Icon>

/** The icons of buttons, as complete `svg` elements. */
export const UI_ICONS = {
  boards: iconSvg('vista_cuadricula'),
  gear: iconSvg('ajustes_engranaje'),
  undo: iconSvg('deshacer_volver'),
  redo: iconSvg('deshacer_volver', '', true),
  field: outlineIcon(
    svg`<rect x="2" y="5" width="20" height="14" rx="1.8"/><circle cx="12" cy="12" r="2.5"/><path d="M12 5v14M2 9h2.6a1 1 0 0 1 1 1v4a1 1 0 0 1-1 1H2M22 9h-2.6a1 1 0 0 0-1 1v4a1 1 0 0 0 1 1H22"/>`,
    1.8,
  ),
  legend: outlineIcon(
    svg`<path d="M2.5 6h4M2.5 12h4M2.5 18h4"/><path d="M10.5 6h11M10.5 12h11M10.5 18h11" stroke-dasharray="4.2 2.6"/>`,
    1.8,
  ),
  fs: outlineIcon(
    svg`<path d="M3.5 8.5V5A1.5 1.5 0 0 1 5 3.5h3.5M15.5 3.5H19A1.5 1.5 0 0 1 20.5 5v3.5M20.5 15.5V19a1.5 1.5 0 0 1-1.5 1.5h-3.5M8.5 20.5H5A1.5 1.5 0 0 1 3.5 19v-3.5"/>`,
    1.9,
  ),
  fsx: outlineIcon(
    svg`<path d="M8.5 3v4A1.5 1.5 0 0 1 7 8.5H3M15.5 3v4A1.5 1.5 0 0 0 17 8.5h4M21 15.5h-4a1.5 1.5 0 0 0-1.5 1.5v4M3 15.5h4A1.5 1.5 0 0 1 8.5 17v4"/>`,
    1.9,
  ),
  save: iconSvg('guardar'),
  share: outlineIcon(iconDrawing(Share), 1.9),
  down: iconSvg('descargar'),
  check: iconSvg('check'),
  x: iconSvg('cerrar'),
  plus: iconSvg('mas'),
  minus: iconSvg('menos'),
  layers: outlineIcon(
    svg`${iconDrawing(Layers.slice(0, -1))}<g opacity=".55">${iconDrawing(Layers.slice(-1))}</g>`,
    1.8,
  ),
  eye: outlineIcon(iconDrawing(Eye), 1.8),
  eyeoff: outlineIcon(iconDrawing(EyeOff), 1.8),
  tpl: outlineIcon(
    svg`<rect x="3" y="3" width="18" height="18" rx="2.4" stroke-dasharray="3.4 2.6"/><path d="m12 7 1.5 3.2 3.5.4-2.6 2.4.7 3.5-3.1-1.8-3.1 1.8.7-3.5L7 10.6l3.5-.4z" fill="currentColor" stroke-width="1"/>`,
    1.8,
  ),
  pencil2: outlineIcon(iconDrawing(PencilLine), 1.8),
  clip: outlineIcon(iconDrawing(ClipboardList), 1.8),
  paste: outlineIcon(
    svg`<rect x="7" y="2" width="8" height="4" rx="1"/><path d="M15 4h2a2 2 0 0 1 2 2v2.5M7 4H5a2 2 0 0 0-2 2v13a2 2 0 0 0 2 2h3.5"/><rect x="12" y="12" width="10" height="10" rx="2" fill="currentColor" fill-opacity=".18"/>`,
    1.8,
  ),
  copy: iconSvg('copiar'),
  trash: iconSvg('papelera'),
  rot: iconSvg('actualizar'),
  straight: outlineIcon(svg`<path d="M4.5 19.5 19.5 4.5"/>`, 1.9),
  front: outlineIcon(
    svg`<path d="M8.5 15.5H5a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2h8.5a2 2 0 0 1 2 2v3.5"/><rect x="8.5" y="8.5" width="12.5" height="12.5" rx="2" fill="currentColor" fill-opacity=".25"/>`,
    1.8,
  ),
  cursor: outlineIcon(iconDrawing(MousePointer2), 1.8),
  people: iconSvg('seccion_usuarios_permisos'),
  cone: outlineIcon(materialDrawings.cone, 1.8),
  arrow: outlineIcon(svg`<path d="M3.5 20.5C4 12.6 9.4 7.8 19.6 7.4M14.6 2.6l5.6 4.8-4.8 5.6"/>`, 1.8),
  more: outlineIcon(
    svg`<path d="M12.5 6.5H5a2 2 0 0 0-2 2V18a2 2 0 0 0 2 2h11a2 2 0 0 0 2-2v-6.5" stroke-dasharray="3.4 2.6"/><path d="M18.5 2.5v7M15 6h7"/>`,
    1.8,
  ),
  flip: iconSvg('intercambiar'),
  search: iconSvg('buscar_lupa'),
  chevR: iconSvg('chevron_derecha'),
  chevL: iconSvg('chevron_izquierda'),
  edit: iconSvg('lapiz_editar'),
} satisfies Record<string, Markup>

export type UiIconKey = keyof typeof UI_ICONS
export type IconKey = UiIconKey | keyof typeof ICON_SET

/** The icon of a key of `ICON_SET`; nothing for any other key. */
export function iconSvg(key: string, className = '', mirrored = false): Markup {
  if (!Object.hasOwn(ICON_SET, key)) return svg``
  const { drawing, stroke } = ICON_SET[key as keyof typeof ICON_SET]
  return outlineIcon(
    mirrored ? svg`<g transform="translate(24 0) scale(-1 1)">${drawing}</g>` : drawing,
    stroke,
    className,
  )
}

/** The icon of a key of either table in the size that chips use. */
export function smallIconSvg(key: string): Markup {
  const icon = Object.hasOwn(UI_ICONS, key) ? UI_ICONS[key as UiIconKey] : iconSvg(key)
  return new Markup(icon.text.replace('<svg', '<svg class="sm"'))
}
