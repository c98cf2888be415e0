import type { ReactNode } from 'react'
import { iconSvg } from '../../editor/controls/icons.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import { boardContext } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import type { Board, BoardFolder } from '../../model/types.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { IconButton } from '../controls/icon-button.tsx'
import { BoardCard, boardCardProps, FolderCard, LibraryTemplate } from './cards.tsx'
import { counted } from './counted.ts'
import { activeCriteria, newestFirst } from './filters.ts'
import { foldedLibrarySections } from './folded.ts'
import { editBoardFolder } from './folder-commands.ts'
import { folderColor } from './folder-tree.tsx'
import { boardChildFolders, findFolder, folderParent } from './folders.ts'
import { findBoards, groupByFolder, type Listing, listLibrary } from './listing.ts'
import { moveOrCopyItems } from './move-items.ts'
import { showFolder, usePanel, useShownFolder } from './panel.ts'
import { boardPhases, phasesByExercise } from './phases.ts'

/** The cards of the shown folder, of a search, or of a backup to be made. Below them it says how many boards there are. */
export function LibraryList() {
  const panel = usePanel()
  const query = panel.state(state => state.query)
  const filter = panel.state(state => state.filter)
  const folder = useShownFolder()

  if (panel.backup) {
    const boards = findBoards(query, panel.backup.boards)
    return (
      <>
        {query ? <Results boards={boards} /> : <BackupSections boards={boards} />}
        <Info count={session.saved.size} />
      </>
    )
  }
  const listing = listLibrary(query, filter, boardContext.board?.id)
  const filtered = activeCriteria(filter).length > 0
  const count = [...session.saved.values()].filter(({ tpl }) => !tpl).length
  return (
    <>
      {query ? (
        <Results {...listing} />
      ) : folder ? (
        <FolderContent folder={folder} listing={listing} filtered={filtered} />
      ) : (
        <Root listing={listing} filtered={filtered} hasBoards={count > 0} />
      )}
      <Info count={count} />
    </>
  )
}

function Info({ count }: { count: number }) {
  const folders = counted(session.folders.length, 'carpeta')
  return (
    <p className="hint info">
      {counted(count, 'pizarra')} y {folders} en este dispositivo. No se suben a ningún servidor.
    </p>
  )
}

function Results({ templates = [], boards }: Partial<Listing> & Pick<Listing, 'boards'>) {
  const count = templates.length + boards.length
  if (!count) return <Empty>Ninguna pizarra coincide con la búsqueda.</Empty>
  return (
    <Section id="__res" title="Resultados" count={count}>
      <Cards templates={templates} boards={boards} />
    </Section>
  )
}

function Root({ listing, filtered, hasBoards }: { listing: Listing; filtered: boolean; hasBoards: boolean }) {
  const { templates, byFolder } = listing
  const folders = boardChildFolders(null)
  const boards = byFolder.get(null) ?? []
  return (
    <>
      {templates.length > 0 && (
        <Section id="__t" title="Plantillas" count={templates.length}>
          <Cards templates={templates} boards={[]} />
        </Section>
      )}
      {folders.length > 0 && (
        <Section id="__f" title="Mis carpetas" count={folders.length}>
          <Folders folders={folders} />
        </Section>
      )}
      <Section id="__p" title="Pizarras" count={boards.length} drop="">
        <Cards boards={boards} />
        {!boards.length && (
          <Empty>
            {filtered
              ? 'Ninguna pizarra cumple los filtros.'
              : hasBoards
                ? 'Todas tus pizarras están en carpetas.'
                : 'Aún no tienes pizarras. Pulsa «Nueva pizarra» para crear la primera.'}
          </Empty>
        )}
      </Section>
    </>
  )
}

function FolderContent({
  folder,
  listing,
  filtered,
}: {
  folder: BoardFolder
  listing: Listing
  filtered: boolean
}) {
  const panel = usePanel()
  const parent = findFolder(folderParent(folder))
  const children = boardChildFolders(folder.id)
  const boards = listing.byFolder.get(folder.id) ?? []

  async function edit(): Promise<void> {
    const isGone = await editBoardFolder(folder)
    if (isGone) showFolder(panel, parent?.id ?? null)
    bumpRev()
  }

  return (
    <>
      <button type="button" className="up" onClick={() => showFolder(panel, parent?.id ?? null)}>
        ‹ {parent?.name ?? 'Mis pizarras'}
      </button>
      <div className="folder-head" style={{ color: folderColor(folder) }}>
        <span className="icons">
          <InlineSvg html={iconSvg('carpeta')} />
        </span>
        <h3>{folder.name}</h3>
        <IconButton
          title="Mover a…"
          label="Mover la carpeta a…"
          icon={iconSvg('carpeta')}
          onClick={() => void moveOrCopyItems(panel, [], [folder.id])}
        />
        <IconButton
          title="Ajustes de la carpeta"
          icon={iconSvg('seccion_ajustes_app')}
          onClick={() => void edit()}
        />
      </div>
      {children.length > 0 && <Folders folders={children} />}
      <Cards boards={boards} />
      {!boards.length && !children.length && (
        <Empty>
          {filtered
            ? 'Ninguna pizarra de esta carpeta cumple los filtros.'
            : 'Esta carpeta está vacía. Mantén pulsada una pizarra y arrástrala aquí, o usa el botón «Mover a…» de cada una.'}
        </Empty>
      )}
    </>
  )
}

/** All boards, grouped by folder: the coach marks those that go into the backup. */
function BackupSections({ boards: all }: { boards: readonly Board[] }) {
  const { state } = usePanel()
  const marked = state(({ boards }) => boards)
  const byFolder = groupByFolder(all)
  const atRoot = byFolder.get(null) ?? []
  const sections = [
    ...session.folders.map(({ id, name }) => ({
      id: `__bk${id}`,
      title: name,
      boards: byFolder.get(id) ?? [],
    })),
    { id: '__bkt', title: 'Plantillas', boards: atRoot.filter(({ tpl }) => tpl) },
    { id: '__bkp', title: 'Pizarras', boards: atRoot.filter(({ tpl }) => !tpl) },
  ].filter(({ boards }) => boards.length)
  if (!sections.length) return <Empty>Aún no tienes pizarras.</Empty>
  return sections.map(({ id, title, boards }) => (
    <Section
      key={id}
      id={id}
      title={title}
      count={`${boards.filter(({ id }) => marked.has(id)).length}/${boards.length}`}
    >
      <Cards boards={boards} />
    </Section>
  ))
}

/** A part of the list that folds under its title. With `drop`, cards can be dropped into that folder; '' is the root. */
function Section({
  id,
  title,
  count,
  drop,
  children,
}: {
  id: string
  title: string
  count: number | string
  drop?: string
  children: ReactNode
}) {
  const folded = foldedLibrarySections.has(id)
  return (
    <section className="library-section" data-drop={drop}>
      <button
        type="button"
        aria-expanded={!folded}
        onClick={() => {
          foldedLibrarySections.toggle(id)
          bumpRev()
        }}
      >
        <h3>{title}</h3>
        <small>{count}</small>
        <hr />
        <InlineSvg html={iconSvg('chevron_abajo')} />
      </button>
      {!folded && children}
    </section>
  )
}

function Cards({ templates = [], boards }: { templates?: readonly Board[]; boards: readonly Board[] }) {
  const { state } = usePanel()
  const selecting = state(state => state.selecting)
  const marked = state(state => state.boards)
  const openId = boardContext.board?.id
  if (!templates.length && !boards.length) return null
  const exercises = phasesByExercise()
  return (
    <div className="cards">
      {templates.map(template => (
        <LibraryTemplate key={template.id} template={template} current={template.id === openId} />
      ))}
      {boards.map(board => (
        <BoardCard
          key={board.id}
          {...boardCardProps(board, boardPhases(board, exercises), openId)}
          selecting={selecting}
          selected={marked.has(board.id)}
        />
      ))}
    </div>
  )
}

function Folders({ folders }: { folders: readonly BoardFolder[] }) {
  const content = groupByFolder([...session.saved.values()].filter(({ tpl }) => !tpl).sort(newestFirst))
  return (
    <div className="folder-cards">
      {folders.map(folder => (
        <FolderCard key={folder.id} folder={folder} boards={content.get(folder.id) ?? []} />
      ))}
    </div>
  )
}

function Empty({ children }: { children: ReactNode }) {
  return <p className="empty">{children}</p>
}
