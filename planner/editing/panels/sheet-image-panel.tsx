import { useState } from 'react'
import type { Block } from '../../core/blocks/block.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { whileStoring } from '../frames/drawing.ts'
import { FigureFrame, type SavedSheet } from '../frames/figure-frame.tsx'
import { saveSheet, sheetOf } from '../frames/save-sheet.ts'
import type { BlockProps } from '../widgets/block-props.ts'
import { IconButton } from '../widgets/icon-button.tsx'
import { withoutPicture, withPicture } from '../widgets/phases.ts'
import { DownloadButton, NoPicture, PictureTools } from './picture-parts.tsx'

/** The picture of a physical exercise: a sheet from the physical editor, or a photo. */
export function SheetImagePanel(props: BlockProps) {
  const { b, ro, set, keptAs, onNote } = props
  /** The Block as it was when its sheet was opened. */
  const [opened, setOpened] = useState<Block>()
  const open = () => setOpened(b)
  const close = () => setOpened(undefined)

  async function save(saved: SavedSheet) {
    close()
    const refusal = await whileStoring(saveSheet(saved, keptAs, opened ?? b, set))
    if (refusal) onNote(refusal)
    return refusal
  }

  if (!b.img && ro) return <p className="picture-empty">Sin lámina</p>
  return (
    <>
      {b.img ? (
        <Sheet {...props} onEdit={open} />
      ) : (
        <NoPicture
          b={b}
          n={0}
          make="Añadir lámina"
          onMake={open}
          onPhoto={img => set(block => withPicture(block, { img }))}
          onNote={onNote}
        />
      )}
      {opened && (
        <FigureFrame
          keptAs={keptAs}
          lamina={opened.img ? sheetOf(opened, keptAs) : null}
          title={opened.name}
          onSave={save}
          onClose={close}
        />
      )}
    </>
  )
}

function Sheet({ b, ro, set, onNote, onEdit }: BlockProps & { onEdit: () => void }) {
  const isEditable = !ro && !!b.lam
  return (
    <>
      <div className="picture-tile sheet">
        <img src={b.img} alt="Lámina del ejercicio" draggable={false} />
      </div>
      <PictureTools
        icons={
          <>
            {isEditable && (
              <IconButton label="Modificar la lámina" onClick={onEdit}>
                <Icon k="lp" z={20} />
              </IconButton>
            )}
            <DownloadButton image={b.imgD || b.img} title={b.name.trim() || 'Lamina'} onNote={onNote} />
            {!ro && (
              <IconButton label="Quitar la lámina" onClick={() => set(withoutPicture)}>
                <Icon k="tr" z={20} />
              </IconButton>
            )}
          </>
        }
      >
        {isEditable && (
          <Button type="button" onClick={() => onNote('«Auto» para las láminas se preparará más adelante.')}>
            <Icon k="ia" z={19} />
            Auto
          </Button>
        )}
      </PictureTools>
    </>
  )
}
