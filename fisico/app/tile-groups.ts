import { type Markup, svg } from '../../common/markup.ts'
import { foldText } from '../../common/text.ts'
import { CAT, fitOf, SCENES, V } from '../engine/catalogue.ts'
import { PAGE } from '../engine/colours.ts'
import { fig } from '../engine/figure-svg.ts'
import { posesFor, preset } from '../engine/presets.ts'
import { line } from '../engine/shapes.ts'
import type { FigureSheet, Ground } from '../engine/sheet.ts'
import { mirrorPose, type Pose, points, VIEWN, type View } from '../engine/skeleton.ts'
import type { IconName } from './icons.ts'

/** What the tool panel offers: postures, equipment and scenes, each as a picture with its name. */
export interface Tile {
  name: string
  /** The HTML attributes that tell what a press on the tile does. */
  press: Markup
  /** The tile is marked: the next press on the stage places its material, or its scene is on the sheet. */
  on: boolean
  picture: () => Markup
}

export interface TileGroup {
  key: string
  title: string
  tiles: Tile[]
}

export type PanelTab = 'posturas' | 'material' | 'escenas'
export const TABS: readonly (readonly [PanelTab, string, IconName])[] = [
  ['posturas', 'Posturas', 'man'],
  ['material', 'Material', 'barbell'],
  ['escenas', 'Escenas', 'building-stadium'],
]

/** The groups of a tab. `armed` is the material that the next press on the stage will place. */
export function groupsFor(tab: PanelTab, sheet: FigureSheet, armed: string | null): TileGroup[] {
  if (tab === 'posturas') return [postures(sheet)]
  return tab === 'material' ? materials(sheet.vista, armed) : scenes(sheet)
}

/** The tiles of all tabs whose names contain `text`, which the caller has passed through `foldText`. */
export function foundTiles(text: string, sheet: FigureSheet, armed: string | null): Tile[] {
  return TABS.flatMap(([tab]) => groupsFor(tab, sheet, armed))
    .flatMap(({ tiles }) => tiles)
    .filter(({ name }) => foldText(name).includes(text))
}

/** A preset posture as it would be put on the sheet: it looks to the same side as the figure there. */
export function posture(id: string, { vista, dir }: Pick<FigureSheet, 'vista' | 'dir'>): Pose {
  const pose = preset(id, vista)
  return vista === 'lado' && dir === -1 ? mirrorPose(pose, false) : pose
}

export function postureSvg(id: string, sheet: Pick<FigureSheet, 'vista' | 'dir'>): Markup {
  const pose = posture(id, sheet)
  const [xs, ys] = [0, 1].map(axis => points(pose).map(([, point]) => point[axis]!)) as [number[], number[]]
  const [x, y] = [Math.min(...xs) - 20, Math.min(...ys) - 20]
  return picture(
    [x, y, Math.max(...xs) + 20 - x, Math.max(...ys) + 20 - y].join(' '),
    fig(pose, sheet.vista, sheet.dir, PAGE),
  )
}

function postures(sheet: FigureSheet): TileGroup {
  return {
    key: 'posturas',
    title: `Posturas · ${VIEWN[sheet.vista].toLowerCase()}`,
    tiles: posesFor(sheet.vista).map(({ id, n }) => ({
      name: n,
      press: svg` data-do="pose" data-key="${id}"`,
      on: false,
      picture: () => postureSvg(id, sheet),
    })),
  }
}

function materials(view: View, armed: string | null): TileGroup[] {
  const groups = new Map<string, Tile[]>()
  for (const [key, entry] of CAT) {
    if (entry.hide || entry.esc) continue
    const title = entry.g ?? 'Material'
    if (!groups.has(title)) groups.set(title, [])
    groups.get(title)!.push({
      name: entry.n,
      press: svg` data-do="material" data-key="${key}"`,
      on: key === armed,
      picture: () => {
        const { vb = '-22 -22 44 44', d } = V(key, view)
        return picture(vb, d(PAGE, { id: '', t: key, x: 0, y: 0 }))
      },
    })
  }
  return [...groups].map(([title, tiles]) => ({ key: `mat-${title}`, title, tiles }))
}

function scenes({ items, vista }: FigureSheet): TileGroup[] {
  return SCENES.map(({ g, n, list }) => ({
    key: `esc-${g}`,
    title: n,
    tiles: list.map(({ n, t }, i) => ({
      name: n,
      press: svg` data-do="scene" data-key="${g}:${i}"`,
      on: items.some(item => item.esc && item.t === t),
      picture: () => sceneTileSvg(t, g, vista),
    })),
  }))
}

/** A square picture that the scene fills, with a piece of its ground below. */
function sceneTileSvg(t: string, ground: Ground, view: View): Markup {
  const item = { id: '', t, x: 0, y: 0 }
  const [x0, y0, x1, y1] = fitOf(item, view)
  const side = Math.max(x1 - x0, y1 - y0, 30) + 16
  const x = (x0 + x1) / 2 - side / 2
  const colour = ground === 'campo' ? '#5f9e45' : 'var(--groundline)'
  return picture(
    `${x} ${y1 + 8 - side} ${side} ${side + 6}`,
    svg`${line([x, 2], [x + side, 2], colour, side / 25)}${V(t, view).d(PAGE, item)}`,
  )
}

function picture(viewBox: string, content: Markup): Markup {
  return svg`<svg viewBox="${viewBox}" aria-hidden="true">${content}</svg>`
}
