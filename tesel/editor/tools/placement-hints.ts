import { Pencil, Pointer, Search } from 'lucide'
import { type Markup, svg } from '../../../common/markup.ts'
import { iconDrawing, outlineIcon } from '../../../common/outline-icon.ts'
import type { PaletteTab } from './tool-catalog.ts'

export const HINT_ICONS = {
  tap: hintIcon(iconDrawing(Pointer)),
  edit: hintIcon(iconDrawing(Pencil)),
  search: hintIcon(iconDrawing(Search)),
  draw: hintIcon(svg`<path d="M5 19 19 5M9.5 5H19v9.5"/>`),
  curve: hintIcon(
    svg`<path d="M3 17.5c0-8.5 5.5-9.5 9-5.5s9 3 9-5.5"/><circle cx="12" cy="12" r="2" fill="currentColor"/>`,
  ),
  link: hintIcon(svg`<circle cx="7" cy="16" r="4.5"/><path d="m10.4 12.6 9.1-8.1M13.5 4.5h6v6"/>`),
  num: hintIcon(svg`<circle cx="12" cy="12" r="9.5"/><path d="m9.8 9.3 2.7-1.8v9"/>`),
  zone: hintIcon(svg`<rect x="3" y="5" width="18" height="14" rx="3" stroke-dasharray="3.6 3"/>`),
  cone: hintIcon(svg`<path d="M3 5h18M6 5l6 14.5L18 5"/>`),
  meas: hintIcon(svg`<path d="M3 12h18M3 7.5v9M21 7.5v9"/>`),
  area: hintIcon(svg`<rect x="3" y="5" width="18" height="14" stroke-dasharray="3.6 3"/><path d="M9 12h6"/>`),
} satisfies Record<string, Markup>

interface PlacementHint {
  icon: keyof typeof HINT_ICONS
  lead: string
  text: string
}

/** The tips below the tools of each palette tab. */
export const PLACEMENT_HINTS: Readonly<Record<PaletteTab, readonly PlacementHint[]>> = {
  fichas: [],
  material: [
    { icon: 'tap', lead: 'Colocar:', text: 'toca un objeto y luego el campo, o arrástralo.' },
    { icon: 'edit', lead: 'Editar:', text: 'toca el objeto puesto (tamaño, giro, color).' },
    { icon: 'search', lead: '¿No lo ves?', text: 'búscalo arriba.' },
  ],
  lineas: [
    { icon: 'draw', lead: 'Dibujar:', text: 'elige un tipo y arrastra en el campo.' },
    { icon: 'curve', lead: 'Curvar:', text: 'punto verde del centro; doble toque añade un giro.' },
    { icon: 'link', lead: 'Unir:', text: 'empieza o acaba en una ficha y la flecha la sigue.' },
    { icon: 'num', lead: 'Número:', text: 'sale solo; arrástralo a lo largo de la flecha.' },
  ],
  mas: [
    { icon: 'zone', lead: 'Zonas:', text: 'arrastra en el campo; la circular, desde el centro.' },
    { icon: 'cone', lead: 'Cono de tiro:', text: 'toca primer palo, segundo palo y tirador.' },
    { icon: 'meas', lead: 'Medida:', text: 'arrastra de un punto a otro.' },
    { icon: 'area', lead: 'Área y diámetro:', text: 'arrastra, o toca una zona ya hecha.' },
  ],
}

function hintIcon(drawing: Markup): Markup {
  return outlineIcon(drawing, 2)
}
