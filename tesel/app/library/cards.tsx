import { memo } from 'react'
import { svg } from '../../../common/markup.ts'
import { outlineIcon } from '../../../common/outline-icon.ts'
import { iconSvg, UI_ICONS } from '../../editor/controls/icons.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import { FIELD_VIEWS } from '../../model/catalog.ts'
import { lookUp } from '../../model/records.ts'
import { session } from '../../model/session.ts'
import type { Board, BoardFolder } from '../../model/types.ts'
import { IconButton } from '../controls/icon-button.tsx'
import { oneAtATime } from '../one-at-a-time.ts'
import {
  addNextPhase,
  deleteCard,
  duplicateCard,
  exportCard,
  moveCard,
  openCard,
  saveCardAsTemplate,
  startFromTemplate,
  stepPhase,
} from './card-actions.ts'
import { counted } from './counted.ts'
import { folderColor } from './folder-tree.tsx'
import { boardChildFolders } from './folders.ts'
import { type Panel, showFolder, toggleMark, usePanel } from './panel.ts'
import { adjacentPhase, phaseBadge } from './phases.ts'
import { Picture, TemplateCard } from './template-card.tsx'

interface BoardCardProps {
  id: string
  title: string
  thumb: string | undefined
  /** View and date. */
  line: string
  /** Which phase of its exercise the board is; empty if there are no others. */
  phase: string
  hasBefore: boolean
  hasAfter: boolean
  example: boolean
  current: boolean
  selecting: boolean
  selected: boolean
}

/** What a card shows, as plain values: a card whose board is as before is not rendered again. */
export function boardCardProps(
  board: Board,
  phases: readonly Board[],
  openId: string | undefined,
): Omit<BoardCardProps, 'selecting' | 'selected'> {
  const { id, title, thumb, updated, example, view } = board
  const name = lookUp(FIELD_VIEWS, view)?.n ?? FIELD_VIEWS.tres.n
  return {
    id,
    title,
    thumb,
    line: [name, formatCardDate(updated)].filter(Boolean).join(' · '),
    phase: phaseBadge(board, phases),
    hasBefore: !!adjacentPhase(board, -1, phases),
    hasAfter: !!adjacentPhase(board, 1, phases),
    example: example === true,
    current: id === openId,
  }
}

export const BoardCard = memo(function BoardCard(card: BoardCardProps) {
  const panel = usePanel()
  const { id, title, selecting, selected, phase } = card
  const run = (action: CardAction) => () => void perform(panel, id, action)
  return (
    <article className="board-card" data-card={id} aria-current={card.current}>
      <button
        type="button"
        className="thumb"
        aria-label={`${selecting ? 'Seleccionar' : 'Abrir'} ${title}`}
        aria-pressed={selecting ? selected : undefined}
        onClick={selecting ? () => toggleMark(panel, 'boards', id) : run(openCard)}
      >
        <Picture thumb={card.thumb} />
      </button>
      {selecting && <CheckMark on={selected} />}
      {!selecting && phase && (
        <>
          <IconButton
            className="icon-button over before"
            title="Fase anterior"
            icon={UI_ICONS.chevL}
            disabled={!card.hasBefore}
            onClick={run((panel, board) => stepPhase(panel, board, -1))}
          />
          <IconButton
            className="icon-button over after"
            title="Fase siguiente"
            icon={UI_ICONS.chevR}
            disabled={!card.hasAfter}
            onClick={run((panel, board) => stepPhase(panel, board, 1))}
          />
        </>
      )}
      {!selecting && (
        <IconButton
          className="icon-button over delete"
          title="Borrar"
          icon={UI_ICONS.trash}
          onClick={run(deleteCard)}
        />
      )}
      <b title={title}>{title}</b>
      <small>
        {card.line}
        {phase && <i className="tag">{phase}</i>}
        {card.example && <i className="tag">Ejemplo</i>}
      </small>
      {!selecting && (
        <div className="card-actions">
          {ACTIONS.map(([title, label, icon, action]) => (
            <IconButton key={title} title={title} label={label} icon={icon} onClick={run(action)} />
          ))}
        </div>
      )}
    </article>
  )
})

type CardAction = (panel: Panel, board: Board) => unknown

const perform = oneAtATime(async (panel: Panel, id: string, action: CardAction) => {
  const board = session.saved.get(id)
  if (board) await action(panel, board)
})

const ADD_PHASE = outlineIcon(
  svg`<rect x="3" y="3" width="14" height="14" rx="2"/><path d="M10 7V13M7 10H13M20.500 7.500V18a2.500 2.500 0 0 1-2.500 2.500H7.500"/>`,
  1.8,
)

/** What is done with one board: tooltip, what a screen reader says, picture, and the action itself. */
const ACTIONS = [
  ['Exportar imagen', 'Exportar', UI_ICONS.share, exportCard],
  ['Añadir fase: otra pizarra para este ejercicio', 'Añadir fase al ejercicio', ADD_PHASE, addNextPhase],
  ['Duplicar', 'Duplicar', UI_ICONS.copy, duplicateCard],
  ['Guardar como plantilla', 'Guardar como plantilla', UI_ICONS.tpl, saveCardAsTemplate],
  ['Mover a…', 'Mover a carpeta', iconSvg('carpeta'), moveCard],
] as const

/** A template among the library's cards. */
export function LibraryTemplate({ template, current }: { template: Board; current: boolean }) {
  const panel = usePanel()
  return (
    <TemplateCard
      template={template}
      label={`Nueva pizarra desde la plantilla ${template.title}`}
      current={current}
      onUse={() => void startFromTemplate(panel, template)}
    >
      <IconButton
        title="Editar la plantilla"
        icon={UI_ICONS.pencil2}
        onClick={() => void openCard(panel, template)}
      />
      <IconButton
        title="Borrar plantilla"
        icon={UI_ICONS.trash}
        onClick={() => void deleteCard(panel, template)}
      />
    </TemplateCard>
  )
}

/** A folder with the boards that lie directly in it. */
export function FolderCard({ folder, boards }: { folder: BoardFolder; boards: readonly Board[] }) {
  const panel = usePanel()
  const selecting = panel.state(state => state.selecting)
  const selected = panel.state(({ folders }) => folders.has(folder.id))
  const children = boardChildFolders(folder.id).length
  const titles = boards.slice(0, 3).map(({ title }) => title)
  const more = boards.length > 3 ? '…' : ''
  return (
    <button
      type="button"
      className="folder-card"
      data-folder={folder.id}
      data-drop={folder.id}
      aria-pressed={selecting ? selected : undefined}
      onClick={() => (selecting ? toggleMark(panel, 'folders', folder.id) : showFolder(panel, folder.id))}
    >
      <span className="icons" style={{ color: folderColor(folder) }}>
        <InlineSvg html={iconSvg('carpeta')} />
      </span>
      <b>{folder.name}</b>
      <small>
        {counted(boards.length, 'pizarra')}
        {children > 0 && ` · ${counted(children, 'carpeta')}`}
      </small>
      <small className="titles">
        {titles.length ? titles.join(', ') + more : children ? 'Solo subcarpetas' : 'Vacía'}
      </small>
      {selecting && <CheckMark on={selected} />}
    </button>
  )
}

function CheckMark({ on }: { on: boolean }) {
  return <i className="check">{on && <InlineSvg html={UI_ICONS.check} />}</i>
}

const day = new Intl.DateTimeFormat('es-ES', { day: 'numeric', month: 'short', year: 'numeric' })

/** Empty if it isn't known when the board was changed. */
function formatCardDate(instant: number): string {
  return instant ? day.format(instant) : ''
}
