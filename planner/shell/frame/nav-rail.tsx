import './nav-rail.css'
import { patchFolderStore } from '../../core/folders/folder-store.ts'
import { useApp, type View } from '../../core/profile/context.ts'
import { classes } from '../base/classes.ts'
import { isCoarse, isPhone } from '../base/screen.ts'
import { Icon, SvgIcon } from '../pictures/icons.tsx'
import { openNavSheet, toggleNavList, unfoldOnly, useNavList } from '../views/nav-lists.ts'
import { NAV_ITEMS, type NavItem, navViewOf } from '../views/views.ts'
import { NavClubLogo } from './club-logo.tsx'
import { tapOrDoubleTap } from './double-tap.ts'
import { FolderRows } from './nav-folders.tsx'
import { TeamRows } from './nav-teams.tsx'
import { guardPickLeave } from './pick-guard.tsx'

interface NavRailProps {
  view: View
  isCollapsed: boolean
  onCollapse: () => void
}

/** Leads to the planner's main views: a column on wide screens, a bar within reach of the thumb on phones. */
export function NavRail({ view, isCollapsed, onCollapse }: NavRailProps) {
  const label = isCollapsed ? 'Mostrar el menú' : 'Ocultar el menú'
  // On a tablet the open column lies over the content: it makes way for what was chosen.
  const makeWay = () => {
    if (!isCollapsed && isCoarse() && !isPhone()) onCollapse()
  }
  return (
    <>
      {!isCollapsed && (
        // biome-ignore lint/a11y/noStaticElementInteractions: a large place to tap beside the button below
        // biome-ignore lint/a11y/useKeyWithClickEvents: the same
        <div className="knbk" onClick={onCollapse} />
      )}
      <nav className="kn" aria-label="Navegación">
        <NavClubLogo />
        {NAV_ITEMS.map(item => (
          <NavEntry key={item.v} item={item} view={view} isCollapsed={isCollapsed} onChosen={makeWay} />
        ))}
        <button
          type="button"
          className="knmin"
          title={label}
          aria-expanded={!isCollapsed}
          onClick={onCollapse}
        >
          <Icon k="cl" z={20} />
        </button>
      </nav>
    </>
  )
}

interface NavEntryProps {
  item: NavItem
  view: View
  isCollapsed: boolean
  /** Called after a press that leaves nothing more to choose in the navigation. */
  onChosen: () => void
}

function NavEntry({ item, view, isCollapsed, onChosen }: NavEntryProps) {
  const { go } = useApp()
  const { hasItems, isUnfolded } = useNavList(item.list)
  const isActive = navViewOf(view) === item.v

  // A list opens at its top level, even if one of its folders was open.
  function open() {
    if (!isActive || item.list !== 'cal') patchFolderStore({ fo: undefined })
    go(item.v)
  }

  function press() {
    if (isPhone() || isCollapsed)
      return guardPickLeave(item.v, () => {
        if (isActive && item.list && hasItems) openNavSheet(item.list)
        else open()
      })
    // The guard asks after the wait for a second tap. If it asked before, its answer would take effect late.
    const unfoldAndOpen = () =>
      guardPickLeave(item.v, () => {
        unfoldOnly(item.list)
        open()
        if (!hasItems) onChosen()
      })
    // An entry with nothing to fold opens by a double click, too.
    const fold = () => (item.list && hasItems ? toggleNavList(item.list) : unfoldAndOpen())
    tapOrDoubleTap(item.v, true, unfoldAndOpen, fold)
  }

  return (
    <div className={classes('nav-item', isActive && 'on')}>
      <button
        type="button"
        className="nav-button"
        aria-current={isActive ? 'page' : undefined}
        title={isCollapsed ? item.t : undefined}
        onClick={press}
      >
        <SvgIcon d={item.d} size={22} />
        <span>{item.t}</span>
      </button>
      {item.list && hasItems && (
        <>
          <FoldButton item={item} isUnfolded={isUnfolded} onFold={() => toggleNavList(item.list!)} />
          {isUnfolded && (
            <div className="nav-sublist">
              {item.list === 'cal' ? (
                <TeamRows view={view} onChosen={onChosen} />
              ) : (
                <FolderRows list={{ kind: item.list, view: item.v, isActive, onChosen }} />
              )}
            </div>
          )}
        </>
      )}
    </div>
  )
}

function FoldButton({
  item,
  isUnfolded,
  onFold,
}: {
  item: NavItem
  isUnfolded: boolean
  onFold: () => void
}) {
  const verb = isUnfolded ? 'Ocultar' : 'Mostrar'
  const [items, things] = item.list === 'cal' ? ['los equipos', 'equipos'] : ['las carpetas', 'carpetas']
  return (
    <button
      type="button"
      className={classes('knt', isUnfolded && 'op')}
      aria-expanded={isUnfolded}
      aria-label={`${verb} ${items} de ${item.t}`}
      title={`${verb} ${things}`}
      onClick={onFold}
    >
      <Icon k="cd" z={16} />
    </button>
  )
}
