import { type MouseEvent, memo } from 'react'
import { session } from '../../model/session.ts'
import { pickTool, setTrayCollapsed } from '../canvas/tool-state.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { useSession } from '../controls/use-session.ts'
import { paletteIconSvg } from './palette-icons.ts'
import { quickGroup, toolInfo } from './tool-catalog.ts'

/** A tool of the palette. The panel or tray around it handles presses and dragging. */
export const ToolButton = memo(function ToolButton({ tool }: { tool: string }) {
  // Soft hyphens for the words that are wider than a tile on a low screen.
  const caption = toolInfo(tool).n.replace(/(Desplaza|coordina)(miento|ción)/, '$1\u00ad$2')
  return (
    <button {...useToolProps(tool)} className="tool">
      <InlineSvg html={paletteIconSvg(tool)} />
      <span>{caption}</span>
    </button>
  )
})

/** The tool for a whole formation, with a line that describes it. */
export const QuickGroupTile = memo(function QuickGroupTile({ tool }: { tool: string }) {
  const { k, n } = toolInfo(tool)
  return (
    <button {...useToolProps(tool)} className="tool group">
      <InlineSvg html={paletteIconSvg(tool)} />
      <span>
        <b>{n}</b>
        {quickGroup(k)?.d}
      </span>
    </button>
  )
})

function useToolProps(tool: string) {
  return {
    type: 'button',
    'data-tool': tool,
    title: toolInfo(tool).n,
    'aria-pressed': useSession(({ tool: active }) => active === tool),
    onClick: (event: MouseEvent) => pickByKeyboard(event, tool),
  } as const
}

/** Picks the tool of a button that was pressed by key. After a finger or a mouse, `endPaletteDrag` has already done so. */
function pickByKeyboard({ detail }: MouseEvent, tool: string): void {
  if (detail > 0) return
  pickTool(tool)
  if (session.tool !== 'select') setTrayCollapsed(true)
}
