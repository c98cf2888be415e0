import { memo } from 'react'
import { session } from '../../model/session.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { UI_ICONS } from '../controls/icons.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { SearchField } from '../controls/search-field.tsx'
import { useSession } from '../controls/use-session.ts'
import { startPaletteDrag } from './palette-drag.ts'
import { HINT_ICONS, PLACEMENT_HINTS } from './placement-hints.ts'
import { ToolButton } from './tool-button.tsx'
import { PALETTE_TABS, type PaletteTab, searchTools, TOOL_CATALOGUE } from './tool-catalog.ts'
import { FoldingGroup } from './tool-groups.tsx'
import '../controls/controls.css'
import './tool-panel.css'

/** The palette beside the stage: search, tabs, and the tools of the open tab. */
export function ToolPanel() {
  const tab = useSession(state => state.tab) as PaletteTab
  const query = useSession(state => state.tQ)
  const searching = query.trim() !== ''
  return (
    <aside className="side">
      <SearchField id="tSearch" text={query} label="Buscar herramienta" onChange={search} />
      <div id="tabs">
        {PALETTE_TABS.map(({ id, n, icon }) => (
          <button key={id} type="button" aria-pressed={id === tab && !searching} onClick={() => openTab(id)}>
            <InlineSvg html={UI_ICONS[icon]} />
            {n}
          </button>
        ))}
      </div>
      {/* The key makes React build each tab anew, so that it begins scrolled to its top; so do search results. */}
      <div
        key={searching ? 'search' : tab}
        id="tools"
        onPointerDown={event => startPaletteDrag(event.nativeEvent, false)}
      >
        {searching ? <ToolSearchResults query={query} /> : <ToolCategories tab={tab} />}
      </div>
    </aside>
  )
}

function openTab(tab: PaletteTab): void {
  session.tab = tab
  session.tQ = ''
  bumpRev()
}

function search(query: string): void {
  session.tQ = query
  bumpRev()
}

const ToolCategories = memo(function ToolCategories({ tab }: { tab: PaletteTab }) {
  const hints = PLACEMENT_HINTS[tab]
  return (
    <>
      {TOOL_CATALOGUE[tab].map(group => (
        <FoldingGroup key={group.g} tab={tab} group={group} tiles />
      ))}
      {hints.length > 0 && (
        <ul className="tips">
          {hints.map(({ icon, lead, text }) => (
            <li key={lead} className="icons">
              <InlineSvg html={HINT_ICONS[icon]} />
              <span>
                <b>{lead}</b> {text}
              </span>
            </li>
          ))}
        </ul>
      )}
    </>
  )
})

const ToolSearchResults = memo(function ToolSearchResults({ query }: { query: string }) {
  const found = searchTools(query)
  if (!found.length)
    return (
      <p className="none">
        Nada con «{query.trim()}». Prueba con otra palabra (p. ej. «cono», «caída», «zona»).
      </p>
    )
  return (
    <section>
      <h3 className="group-head">Resultados · {found.length}</h3>
      <div className="tools">
        {found.map(key => (
          <ToolButton key={key} tool={key} />
        ))}
      </div>
    </section>
  )
})
