import { boardContext } from '../../model/context.ts'
import { markDirty } from '../../model/draft.ts'
import { renderBoard } from '../../model/render-board.ts'
import { session } from '../../model/session.ts'
import { hasSketch } from '../../model/sketch.ts'
import type { Board, ThemeKey } from '../../model/types.ts'
import { LegendPicker, Segments, Switch } from '../controls/controls.tsx'
import { embeddedExercise } from '../embed/exercise.ts'
import { storeBoards } from '../library/store-boards.ts'
import { changeProfile } from '../profile.ts'
import {
  clearExportOverrides,
  type ExportChoices,
  exportOptions,
  hasExportOverrides,
  setExportOverrides,
} from './options.ts'

interface PictureChoicesProps {
  boards: readonly Board[]
  /** The one that the preview shows. */
  board: Board
  choices: ExportChoices
  onChange: (choices: ExportChoices) => void
  /** Called after `board` was changed in place. */
  onBoardChange: () => void
}

/** What the pictures show. The choices hold for all boards, except that each keeps whether its sketch is shown. */
export function PictureChoices({ boards, board, choices, onChange, onBoardChange }: PictureChoicesProps) {
  const { embed } = session

  function choose(choice: Partial<ExportChoices>): void {
    onChange({ ...choices, ...choice })
    if (embed) setExportOverrides(choice)
    else keepInProfile(choice)
  }

  function takeSettings(): void {
    clearExportOverrides()
    onChange(exportOptions())
  }

  function showSketch(shown: boolean): void {
    includeSketch(board, shown)
    onBoardChange()
  }

  return (
    <>
      <Segments<ThemeKey>
        label="Fondo"
        options={[
          ['dark', 'Campo verde'],
          ['light', 'Fondo claro'],
        ]}
        value={choices.bg === 'light' ? 'light' : 'dark'}
        onChange={bg => choose({ bg })}
      />
      <Switch text="Acercar a la jugada" on={choices.zoom} onChange={zoom => choose({ zoom })} />
      <Switch text="Cabecera con título y club" on={choices.header} onChange={header => choose({ header })} />
      <Switch text="Leyenda de flechas" on={choices.legend} onChange={legend => choose({ legend })} />
      <Switch text="Medidas" on={choices.measures} onChange={measures => choose({ measures })} />
      {boards.some(({ hidden }) => hidden?.length) && (
        <Switch
          text="Mostrar objetos ocultos"
          hint="Los grupos que tienes ocultos en Capas salen en la imagen y en la leyenda"
          on={choices.hidden}
          onChange={hidden => choose({ hidden })}
        />
      )}
      {hasSketch(board.sk) && (
        <Switch text="Dibujo a mano alzada" on={board.sk.exp !== false} onChange={showSketch} />
      )}
      <LegendPicker
        position={choices.legPos}
        disabled={!choices.legend}
        onChange={legPos => choose({ legPos })}
      />
      {embed && (
        <p className="note">
          Lo que cambies aquí vale solo para este ejercicio y se conserva al guardar. La foto de Norba sale
          sin la marca de abajo.
          {hasExportOverrides() && (
            <button type="button" className="btn" onClick={takeSettings}>
              Usar los de Ajustes
            </button>
          )}
        </p>
      )}
    </>
  )
}

/** The legend's position, zoom and measures are remembered in the profile; other choices hold for this dialog only. */
function keepInProfile({ legPos, zoom, measures }: Partial<ExportChoices>): void {
  if (legPos !== undefined) void changeProfile({ exportLegPos: legPos })
  if (zoom !== undefined) void changeProfile({ exportZoom: zoom })
  if (measures !== undefined) void changeProfile({ exportMeasures: measures })
}

/** Stores in a board whether its pictures show the sketch. */
function includeSketch(board: Board, included: boolean): void {
  const open = boardContext.board!
  // `board` can be another record of the open board, such as the library's: then both change.
  for (const { sk } of board.id === open.id ? [board, open] : [board]) {
    if (!sk) continue
    if (included) delete sk.exp
    else sk.exp = false
  }
  if (board.id === open.id || embeddedExercise.on) {
    markDirty()
    renderBoard()
  } else void storeBoards([board])
}
