import { saveClosedGroups, session } from '../../model/session.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { iconSvg } from '../controls/icons.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { useSession } from '../controls/use-session.ts'
import { QuickGroupTile, ToolButton } from './tool-button.tsx'
import type { PaletteTab, ToolGroup } from './tool-catalog.ts'

/**
 * One group of tools under a heading that folds it. What is folded in the side panel is also folded in the full-screen tray.
 * With `tiles`, formations are shown as wide tiles with a description.
 */
export function FoldingGroup({ tab, group, tiles }: { tab: PaletteTab; group: ToolGroup; tiles?: boolean }) {
  const id = `${tab}:${group.g}`
  const closed = useSession(({ grpClosed }) => grpClosed[id] === true)
  const wide = tiles && group.items[0]?.startsWith('grp:')
  return (
    <section>
      <button
        type="button"
        className="group-head"
        data-grp={id}
        title={group.g}
        aria-expanded={!closed}
        onClick={() => togglePaletteGroup(id)}
      >
        {group.g}
        <InlineSvg html={CHEVRON} />
      </button>
      <div className={wide ? 'tools wide' : 'tools'} hidden={closed}>
        {group.items.map(key =>
          wide ? <QuickGroupTile key={key} tool={key} /> : <ToolButton key={key} tool={key} />,
        )}
      </div>
    </section>
  )
}

/** Folds a group, or unfolds it; the device remembers. */
function togglePaletteGroup(id: string): void {
  session.grpClosed[id] = !session.grpClosed[id]
  saveClosedGroups()
  bumpRev()
}

const CHEVRON = iconSvg('chevron_abajo')
