import { useCallback, useEffect } from 'react'
import { iconSvg, UI_ICONS } from '../../editor/controls/icons.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import { SearchField } from '../../editor/controls/search-field.tsx'
import { uiStore } from '../../model/ui-store.ts'
import { IconButton } from '../controls/icon-button.tsx'
import { useSheetBack } from '../sheets/open-sheet.tsx'
import { SideSheet } from '../sheets/side-sheet.tsx'
import { startNewBoard } from './card-actions.ts'
import { carryCards } from './carry-cards.ts'
import { DraggedCard } from './dragged-card.tsx'
import { FilterButton, FilterPanel } from './filter-panel.tsx'
import { createBoardFolder } from './folder-commands.ts'
import { FolderTree } from './folder-tree.tsx'
import { boardFolderPath, findFolder, folderParent } from './folders.ts'
import { LibraryList } from './library-list.tsx'
import { isLibraryLoading } from './loading.ts'
import {
  jumpToFolder,
  type Panel,
  PanelContext,
  showFolder,
  shownFolder,
  startSelecting,
  stopSelecting,
  usePanel,
  useShownFolder,
} from './panel.ts'
import { SelectionBar } from './selection-bar.tsx'
import './library-panel.css'

/** Milliseconds without typing after which the search begins. */
const REST_MS = 150

export function LibraryPanel({ panel }: { panel: Panel }) {
  const { backup, body, close } = panel
  const selecting = panel.state(state => state.selecting)
  const loading = uiStore(isLibraryLoading)
  useSheetBack(useCallback(() => stepBack(panel), [panel]))
  useEffect(() => (backup ? undefined : carryCards(panel)), [panel, backup])
  return (
    <PanelContext value={panel}>
      <SideSheet
        title={backup ? 'Pizarras de la copia' : 'Mis pizarras'}
        label="Mis pizarras"
        className="library"
        close={close}
        body={body}
        tools={!backup && !loading && <HeaderTools />}
        bar={selecting && <SelectionBar />}
        over={
          <>
            {!backup && <TreePopup />}
            <DraggedCard />
          </>
        }
      >
        {loading ? <Skeleton /> : <Library />}
      </SideSheet>
    </PanelContext>
  )
}

function Library() {
  const { backup } = usePanel()
  return (
    <>
      <div className="library-tools">
        <LibrarySearch />
        {!backup && <FilterButton />}
        {!backup && <NewButtons />}
      </div>
      {!backup && <FilterPanel />}
      {backup && (
        <p className="hint">
          Marca las pizarras que quieres guardar en la copia. Las carpetas y tu perfil van siempre.
        </p>
      )}
      {!backup && <Breadcrumbs />}
      <LibraryList />
    </>
  )
}

/** Placeholder cards while the library is being read. */
function Skeleton() {
  return (
    <div className="cards skeleton" role="status" aria-label="Cargando…">
      {[1, 2, 3, 4].map(card => (
        <i key={card} />
      ))}
    </div>
  )
}

/** Closes the tree, or else shows the folder above. Returns false if there is neither. */
function stepBack(panel: Panel): boolean {
  if (panel.state.getState().showsTree) {
    panel.state.setState({ showsTree: false })
    return true
  }
  const folder = findFolder(shownFolder(panel))
  if (folder) showFolder(panel, folderParent(folder))
  return !!folder
}

function HeaderTools() {
  const panel = usePanel()
  const selecting = panel.state(state => state.selecting)
  const showsTree = panel.state(state => state.showsTree)
  return (
    <>
      <IconButton
        title="Árbol de carpetas"
        icon={iconSvg('arbol')}
        aria-expanded={showsTree}
        onClick={() => panel.state.setState({ showsTree: !showsTree })}
      />
      <IconButton
        title="Seleccionar varias"
        icon={iconSvg('selec')}
        on={selecting}
        onClick={() => (selecting ? stopSelecting : startSelecting)(panel)}
      />
    </>
  )
}

function LibrarySearch() {
  const { state } = usePanel()
  const typed = state(({ typed }) => typed)
  useEffect(() => {
    const resting = setTimeout(() => state.setState({ query: typed.trim() }), REST_MS)
    return () => clearTimeout(resting)
  }, [state, typed])
  return <SearchField text={typed} label="Buscar pizarras" onChange={typed => state.setState({ typed })} />
}

function NewButtons() {
  const panel = usePanel()
  return (
    <>
      <button type="button" className="btn primary new-board" onClick={() => void startNewBoard(panel)}>
        <InlineSvg html={UI_ICONS.plus} />
        Nueva pizarra
      </button>
      <IconButton
        className="icon-button tile"
        title="Añadir carpeta"
        icon={iconSvg('carpeta_nueva')}
        onClick={() => void createBoardFolder(shownFolder(panel))}
      />
    </>
  )
}

function Breadcrumbs() {
  const panel = usePanel()
  const path = boardFolderPath(useShownFolder()?.id ?? null)
  return (
    <nav className="crumbs" aria-label="Ruta de carpetas">
      <button type="button" aria-current={!path.length} onClick={() => showFolder(panel, null)}>
        <InlineSvg html={iconSvg('casa')} />
        Inicio
      </button>
      {path.map(({ id, name }, i) => (
        <span key={id}>
          /
          <button type="button" aria-current={i === path.length - 1} onClick={() => showFolder(panel, id)}>
            {name}
          </button>
        </span>
      ))}
    </nav>
  )
}

function TreePopup() {
  const panel = usePanel()
  const folder = useShownFolder()
  const isOpen = panel.state(state => state.showsTree)
  if (!isOpen) return null
  return (
    <section className="tree-popup" aria-label="Árbol de carpetas">
      <header>
        <h3>Árbol de carpetas</h3>
        <IconButton
          title="Cerrar el árbol"
          icon={UI_ICONS.x}
          onClick={() => panel.state.setState({ showsTree: false })}
        />
      </header>
      <FolderTree current={folder?.id ?? null} drops onPick={id => jumpToFolder(panel, id)} />
    </section>
  )
}
