import { useEffect, useMemo, useReducer, useRef, useState } from 'react'
import { Backdrop } from '../../editor/controls/backdrop.tsx'
import { UI_ICONS } from '../../editor/controls/icons.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import { session } from '../../model/session.ts'
import type { Board } from '../../model/types.ts'
import { showToast, useRev } from '../../model/ui-store.ts'
import { canShareFiles } from '../bridge/files.ts'
import { IconButton } from '../controls/icon-button.tsx'
import { embeddedExercise, embeddedPhaseLabel, phaseIndexOf } from '../embed/exercise.ts'
import { saveToPlanner } from '../embed/save.ts'
import { exportOptions, profileOptions } from './options.ts'
import { PictureChoices } from './picture-choices.tsx'
import {
  downloadPicture,
  downloadPictures,
  type Pictures,
  picturesOf,
  shareBoardImages,
  sharePicture,
} from './send.ts'
import { usePreview } from './use-preview.ts'
import './export-dialog.css'

/** Every exported picture is this wide, without its margin. */
const WIDTH = 2800

/** Shows how the pictures of one or more boards will look, and shares or downloads them. */
export function ExportDialog({ boards, close }: { boards: readonly Board[]; close: () => void }) {
  const { embed } = session
  const [choices, setChoices] = useState(embed ? exportOptions : profileOptions)
  const [index, setIndex] = useState(0)
  // Boards change in place, which React can't see. So each change counts `version` up, and the pictures are painted again.
  const [version, countChange] = useReducer((count: number) => count + 1, 0)
  const [busy, setBusy] = useState('')
  const [showsHelp, setShowsHelp] = useState(false)
  const [canShare] = useState(canShareFiles)
  const dialog = useRef<HTMLDivElement>(null)
  useEffect(() => dialog.current!.focus({ preventScroll: true }), [])
  const help = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (showsHelp) help.current!.scrollIntoView({ block: 'nearest' })
  }, [showsHelp])

  const board = boards[index]!
  const several = boards.length > 1
  const preview = usePreview(board, { ...choices, width: WIDTH }, version)
  // biome-ignore lint/correctness/useExhaustiveDependencies: boards change in place, and `version` counts the changes
  const pictures = useMemo(() => picturesOf(boards, { ...choices, width: WIDTH }), [boards, choices, version])
  /** Browsers share only shortly after a press. Pictures that are ready later wait here for the next press. */
  const [waiting, setWaiting] = useState<Pictures>()

  /** Shares or downloads: `one` is called with a single picture, `all` with those of several boards. */
  async function send(
    one: (picture: Blob, title: string) => Promise<unknown>,
    all: (pictures: Pictures, progress: (picture: number) => void) => Promise<unknown>,
  ): Promise<void> {
    if (busy) return
    setWaiting(undefined)
    setBusy(several ? 'Preparando las imágenes…' : 'Preparando la imagen…')
    try {
      const picture = several ? undefined : await preview.painted()
      if (!several && !picture) showToast(NOT_PAINTED)
      const status = picture
        ? await one(picture, board.title)
        : several && (await all(pictures, k => setBusy(`Preparando ${k} de ${boards.length}…`)))
      if (status === 'late') setWaiting(pictures)
    } catch {
      showToast(NOT_PAINTED)
    }
    setBusy('')
  }

  const title = several ? `Exportar ${boards.length} pizarras` : 'Exportar pizarra'
  return (
    <Backdrop className="export-wrap" close={close}>
      <div ref={dialog} className="export" role="dialog" aria-modal="true" aria-label={title} tabIndex={-1}>
        <header>
          <h2>{title}</h2>
          {several && <Pager count={boards.length} index={index} onChange={setIndex} />}
          <IconButton title="Cerrar" icon={UI_ICONS.x} onClick={() => close()} />
        </header>

        <div className="preview">
          {several && <Thumbs boards={boards} index={index} onChange={setIndex} />}
          <div className="picture">
            {preview.address ? (
              <img src={preview.address} alt="Vista previa de la imagen exportada" />
            ) : (
              <i className="ring" />
            )}
          </div>
        </div>

        <div className="options">
          <PictureChoices
            boards={boards}
            board={board}
            choices={choices}
            onChange={setChoices}
            onBoardChange={countChange}
          />
          <div ref={help} className={showsHelp ? 'note help open' : 'note help'}>
            {several && (
              <p>Usa las flechas o las miniaturas para ver cada pizarra. Las opciones se aplican a todas.</p>
            )}
            <p>
              {canShare ? CAN_SHARE : CANNOT_SHARE} Si no se descarga, mantén pulsada la imagen y elige
              «Guardar imagen».
            </p>
          </div>
        </div>

        <footer>
          {busy && (
            <p className="busy" role="status">
              <i className="ring" />
              {busy}
            </p>
          )}
          {waiting === pictures && (
            <p className="busy ready" role="status">
              Todo listo. Pulsa «Compartir» otra vez.
            </p>
          )}
          {embed && (
            <button
              type="button"
              className="btn primary planner"
              onClick={async () => (await saveToPlanner()) && close()}
            >
              <InlineSvg html={UI_ICONS.save} />
              Guardar en VELMAR Norba
            </button>
          )}
          {canShare && (
            <button
              type="button"
              className={embed ? 'btn' : 'btn primary'}
              disabled={!!busy}
              onClick={() => void send(sharePicture, shareBoardImages)}
            >
              <InlineSvg html={UI_ICONS.share} />
              Compartir
            </button>
          )}
          <button
            type="button"
            className={embed || canShare ? 'btn' : 'btn primary'}
            disabled={!!busy}
            onClick={() => void send(downloadPicture, downloadPictures)}
          >
            <InlineSvg html={UI_ICONS.down} />
            {several ? 'Descargar ZIP' : 'Descargar PNG'}
          </button>
          <button
            type="button"
            className="btn question"
            aria-label="Ayuda"
            aria-expanded={showsHelp}
            onClick={() => setShowsHelp(!showsHelp)}
          >
            ?
          </button>
        </footer>
      </div>
    </Backdrop>
  )
}

const NOT_PAINTED = 'No se ha podido preparar la imagen. Inténtalo de nuevo.'
const CAN_SHARE = '«Compartir» abre el menú del móvil: WhatsApp, correo o «Guardar en la galería».'
const CANNOT_SHARE =
  'Aquí no se puede abrir el menú de compartir del móvil (por ejemplo, dentro del navegador de otra app). Descarga la imagen y envíala desde la galería. Con la app instalada desde tu web, aparecerá el botón «Compartir».'

/** A small picture of each board. A tap on one shows that board in the preview. */
function Thumbs({
  boards,
  index,
  onChange,
}: {
  boards: readonly Board[]
  index: number
  onChange: (index: number) => void
}) {
  const strip = useRef<HTMLDivElement>(null)
  // Renders again when the thumbnails of the exercise's boards have been painted.
  useRev()
  useEffect(() => {
    const thumb = strip.current!.children[index]
    thumb?.scrollIntoView({ behavior: 'smooth', block: 'center', inline: 'center' })
  }, [index])
  return (
    <div ref={strip} className="thumbs">
      {boards.map((board, i) => (
        <button
          key={board.id}
          type="button"
          title={nameOf(board)}
          aria-label={`Ver ${nameOf(board)}`}
          aria-current={i === index}
          onClick={() => onChange(i)}
        >
          {board.thumb && <img src={board.thumb} alt="" />}
        </button>
      ))}
    </div>
  )
}

/** Two buttons that go through the boards. After the last board comes the first. */
function Pager({
  count,
  index,
  onChange,
}: {
  count: number
  index: number
  onChange: (index: number) => void
}) {
  const step = (by: number) => onChange((index + by + count) % count)
  return (
    <p className="pager">
      <IconButton title="Pizarra anterior" icon={UI_ICONS.chevL} onClick={() => step(-1)} />
      <span aria-live="polite">{`${index + 1} de ${count}`}</span>
      <IconButton title="Pizarra siguiente" icon={UI_ICONS.chevR} onClick={() => step(1)} />
    </p>
  )
}

function nameOf(board: Board): string {
  return embeddedExercise.on ? embeddedPhaseLabel(phaseIndexOf(board)) : board.title
}
