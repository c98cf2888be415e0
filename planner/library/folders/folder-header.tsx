import { Route } from 'lucide'
import { useRef, useState } from 'react'
import './folder-header.css'
import { type Folder, folderAncestry, type ListKind } from '../../core/folders/folder-tree.ts'
import { IconButton } from '../../editing/widgets/icon-button.tsx'
import { isPhone } from '../../shell/base/screen.ts'
import { useHold } from '../../shell/base/use-hold.ts'
import { Button } from '../../shell/controls/button.tsx'
import { folderColourStyle } from '../../shell/display/folder-look.ts'
import { Icon, SvgIcon } from '../../shell/pictures/icons.tsx'
import { useFolderTree } from '../../shell/views/nav-lists.ts'
import { AutoMark } from './auto-mark.tsx'
import { Dropdown } from './dropdown.tsx'
import { FolderSettings } from './folder-settings.tsx'
import { LIST_NAMES } from './folder-texts.ts'
import { openFolder } from './open-folder.ts'

/** Stands above the list while a folder is open. Cards dropped on its back button or its drop zone move one level up. */
export function FolderHeader({ w, f, canEdit }: { w: ListKind; f: Folder; canEdit: boolean }) {
  const route = folderAncestry(useFolderTree(), w, f.id)
  const line = useRef<HTMLDivElement>(null)
  const [showsRoute, setShowsRoute] = useState(false)
  const hold = useHold(Number.POSITIVE_INFINITY)
  const parent = route.at(-2)
  const above = parent?.name ?? LIST_NAMES[w]
  const target = { 'data-fw': w, 'data-fid': parent?.id ?? '' }
  const showRouteByHold = () => {
    navigator.vibrate?.(15)
    setShowsRoute(true)
  }

  return (
    <header className="folder-header" style={folderColourStyle(f)}>
      <div ref={line} className="folder-header-back">
        <button
          type="button"
          className="kback"
          {...target}
          {...hold(showRouteByHold, () => isPhone() && !!parent)}
          onClick={() => openFolder(w, parent?.id)}
        >
          <Icon k="cl" z={20} />
          <span>{above}</span>
        </button>
        {parent && (
          <IconButton
            label="Ver la ruta de la carpeta"
            title="Ver la ruta"
            aria-expanded={showsRoute}
            onClick={() => setShowsRoute(true)}
          >
            <SvgIcon d={Route} size={19} />
          </IconButton>
        )}
        {canEdit && (
          <div className="kfout" {...target}>
            <Icon k="fo" z={20} />
            <span className="folder-header-drop-long">Suelta aquí para moverlo a «{above}»</span>
            <span className="folder-header-drop-short">Soltar para moverlo aquí</span>
          </div>
        )}
      </div>
      <div className="folder-header-title">
        <Icon k="fo" z={26} />
        <h3>{f.name}</h3>
        <AutoMark folder={f} />
        {canEdit && <FolderSettings w={w} f={f} />}
      </div>
      {showsRoute && (
        <FolderRoute w={w} route={route} line={line.current!} onClose={() => setShowsRoute(false)} />
      )}
    </header>
  )
}

interface FolderRouteProps {
  w: ListKind
  route: readonly Folder[]
  line: HTMLElement
  onClose: () => void
}

function FolderRoute({ w, route, line, onClose }: FolderRouteProps) {
  const step = (name: string, id?: string) => (
    <Button
      key={id}
      tipo="menu"
      role="menuitem"
      onClick={() => {
        onClose()
        openFolder(w, id)
      }}
    >
      {id && <i aria-hidden="true">›</i>}
      {name}
    </Button>
  )
  return (
    <Dropdown
      from=".icon-button"
      within={line}
      clase="folder-route"
      role="menu"
      aria-label="Ruta de la carpeta"
      onClose={onClose}
    >
      {step(LIST_NAMES[w])}
      {route.slice(0, -1).map(folder => step(folder.name, folder.id))}
      <div
        role="menuitem"
        aria-disabled="true"
        aria-current="page"
        tabIndex={-1}
        className="button button-menu"
      >
        <i aria-hidden="true">›</i>
        {route.at(-1)?.name}
      </div>
    </Dropdown>
  )
}
