import { useState } from 'react'
import { svg } from '../../../common/markup.ts'
import { outlineIcon } from '../../../common/outline-icon.ts'
import { Backdrop } from '../../editor/controls/backdrop.tsx'
import { UI_ICONS } from '../../editor/controls/icons.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import { SearchField } from '../../editor/controls/search-field.tsx'
import type { Board } from '../../model/types.ts'
import { IconButton } from '../controls/icon-button.tsx'
import { openSheet } from '../sheets/open-sheet.tsx'
import { SideSheet } from '../sheets/side-sheet.tsx'
import { createBoardFolder } from './folder-commands.ts'
import { FolderTree } from './folder-tree.tsx'
import { findBoards } from './listing.ts'
import { TemplateCard } from './template-card.tsx'
import './choosers.css'

/** Small sheets over the library that ask one question each. Closed without an answer, they resolve to undefined. */

interface Destination {
  /** Null is the root. */
  folder: string | null
  copy: boolean
}

/** Asks for a folder. `what` completes "Elige dónde quieres …"; the folders in `off` can't be chosen. */
export function chooseFolderPanel(
  what: string,
  { off, canCopy = true }: { off?: ReadonlySet<string>; canCopy?: boolean } = {},
): Promise<Destination | undefined> {
  return openSheet<Destination>('boards', close => (
    <FolderChooser what={what} off={off} canCopy={canCopy} close={close} />
  ))
}

export function chooseNewBoardKind(): Promise<'blank' | 'tpl' | undefined> {
  return openSheet<'blank' | 'tpl'>('export', close => <KindChooser close={close} />)
}

export function chooseTemplate(templates: readonly Board[]): Promise<Board | undefined> {
  return openSheet<Board>('boards', close => <TemplateChooser templates={templates} close={close} />)
}

interface ChooserProps<Answer> {
  close: (answer?: Answer) => void
}

function FolderChooser({
  what,
  off,
  canCopy,
  close,
}: ChooserProps<Destination> & { what: string; off?: ReadonlySet<string>; canCopy: boolean }) {
  const [folder, setFolder] = useState<string | null>()
  const answer = (copy: boolean) => close({ folder: folder ?? null, copy })

  async function create(): Promise<void> {
    const created = await createBoardFolder(folder ?? null)
    if (created) setFolder(created.id)
  }

  return (
    <SideSheet
      title={canCopy ? 'Mover o copiar a carpeta' : 'Mover a…'}
      close={close}
      bar={
        <>
          <button type="button" className="btn ghost" onClick={create}>
            <InlineSvg html={UI_ICONS.plus} />
            Nueva carpeta
          </button>
          <span className="spacer" />
          {canCopy && (
            <button
              type="button"
              className="btn"
              disabled={folder === undefined}
              onClick={() => answer(true)}
            >
              Copiar aquí
            </button>
          )}
          <button
            type="button"
            className="btn primary"
            disabled={folder === undefined}
            onClick={() => answer(false)}
          >
            Mover aquí
          </button>
        </>
      }
    >
      <p className="hint">Elige dónde quieres {what}. «Inicio» es fuera de cualquier carpeta.</p>
      <div className="framed">
        <FolderTree current={folder} off={off} onPick={setFolder} />
      </div>
    </SideSheet>
  )
}

function KindChooser({ close }: ChooserProps<'blank' | 'tpl'>) {
  return (
    <Backdrop className="kind-wrap" close={close}>
      <div className="kind" role="dialog" aria-modal="true" aria-label="Nueva pizarra">
        <header>
          <h2>Nueva pizarra</h2>
          <IconButton title="Cerrar" icon={UI_ICONS.x} onClick={() => close()} />
        </header>
        <button type="button" className="btn" onClick={() => close('blank')}>
          <InlineSvg html={BLANK} />
          En blanco
        </button>
        <button type="button" className="btn primary" onClick={() => close('tpl')}>
          <InlineSvg html={FROM_TEMPLATE} />
          Desde plantilla
        </button>
      </div>
    </Backdrop>
  )
}

const BOARD = svg`<rect x="2" y="5" width="20" height="14" rx="1.8"/>`
const BLANK = outlineIcon(svg`${BOARD}<path d="M12 8.800V15.200M8.800 12H15.200"/>`, 1.4)
const FROM_TEMPLATE = outlineIcon(
  svg`${BOARD}<path d="m12 8 1.250 2.600 2.850.35-2.100 1.950.55 2.800L12 14.350 9.450 15.700l.55-2.800-2.100-1.950 2.850-.35z" fill="currentColor" stroke-width="1"/>`,
  1.4,
)

function TemplateChooser({ templates, close }: ChooserProps<Board> & { templates: readonly Board[] }) {
  const [query, setQuery] = useState('')
  const found = findBoards(query, templates)
  return (
    <SideSheet title="Elegir plantilla" close={close}>
      <SearchField text={query} label="Buscar plantillas" onChange={setQuery} />
      <div className="cards">
        {found.map(template => (
          <TemplateCard
            key={template.id}
            template={template}
            label={`Usar la plantilla ${template.title}`}
            onUse={() => close(template)}
          />
        ))}
      </div>
      {!found.length && <p className="hint">Ninguna plantilla coincide con la búsqueda.</p>}
      <p className="hint">Toca una plantilla para empezar una pizarra nueva igual. La plantilla no cambia.</p>
    </SideSheet>
  )
}
