import type { ReactNode } from 'react'
import { hasBoards } from '../../report/text/boards.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { boardTitle } from '../frames/save-boards.ts'
import type { BlockProps } from '../widgets/block-props.ts'
import { IconButton } from '../widgets/icon-button.tsx'
import { slotAsBlock, slotsOf, withoutPicture, withPicture } from '../widgets/phases.ts'
import { AutoFill } from './auto-fill.tsx'
import { DownloadButton, NoPicture, PictureTools } from './picture-parts.tsx'

interface BoardImagePanelProps extends BlockProps {
  /** Which slot of the Block it shows: 0 is the Block's own picture, 1 that of its first phase. */
  n: number
  /** Opens the board app on it. */
  onDraw: (n: number) => void
  /** Stands in an empty slot, as one tile that opens the board app. */
  empty?: ReactNode
  /** Leaves out "Auto", because another panel of the Block has it. */
  sinAuto?: boolean
  /** A further button for the row of tools. */
  extra?: ReactNode
}

/** One picture of an exercise, a board or a photo, with its tools. */
export function BoardImagePanel({ n, onDraw, empty, sinAuto, extra, ...block }: BoardImagePanelProps) {
  const { b, ro, set, onNote } = block
  const { img, board } = slotsOf(b)[n] ?? { img: '' }
  const setSlot = slotAsBlock(set, b, n)
  const draw = () => onDraw(n)
  const image = img && <img src={img} alt="Pizarra del ejercicio" draggable={false} />

  if (!img && !board && !empty) {
    if (ro) return <p className="picture-empty">Sin pizarra</p>
    const takePhoto = (img: string) => setSlot(slot => withPicture(slot, { img }))
    return <NoPicture b={b} n={n} make="Dibujar pizarra" onMake={draw} onPhoto={takePhoto} onNote={onNote} />
  }

  // In a complex exercise, a slot without a board offers "Auto", too: it reads the boards of the other slots.
  const offersAuto = !ro && !sinAuto && (board ? img : b.cx) && hasBoards(b)
  const content = image || (board ? 'Pizarra' : empty)
  return (
    <div className="board-panel">
      {ro || (img && !board) ? (
        <div className="picture-tile">{content}</div>
      ) : (
        <button
          type="button"
          className="picture-tile"
          aria-label={board ? 'Abrir la pizarra para editarla' : 'Dibujar pizarra'}
          onClick={draw}
        >
          {content}
        </button>
      )}
      <PictureTools
        icons={
          <>
            {board && !ro && (
              <IconButton label="Editar pizarra" onClick={draw}>
                <Icon k="lp" z={20} />
              </IconButton>
            )}
            {img && <DownloadButton image={img} title={boardTitle(b)} onNote={onNote} />}
            {(img || board) && !ro && (
              <IconButton
                label={board ? 'Quitar pizarra' : 'Quitar imagen'}
                onClick={() => setSlot(withoutPicture)}
              >
                <Icon k="tr" z={20} />
              </IconButton>
            )}
          </>
        }
      >
        {offersAuto && <AutoFill {...block} fase={b.ph?.[n - 1]?.id} />}
        {extra}
      </PictureTools>
    </div>
  )
}
