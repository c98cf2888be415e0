import './folder-card.css'
import { useFolderStore } from '../../core/folders/folder-store.ts'
import type { Folder, ListKind } from '../../core/folders/folder-tree.ts'
import { classes } from '../../shell/base/classes.ts'
import { folderColourStyle } from '../../shell/display/folder-look.ts'
import { AutoMark } from './auto-mark.tsx'
import { openByClick } from './card-press.ts'
import { CheckMark } from './check-mark.tsx'
import { FolderSettings } from './folder-settings.tsx'
import { countedItems } from './folder-texts.ts'
import { openFolder } from './open-folder.ts'
import { isSelected } from './selection.ts'

interface FolderCardProps {
  w: ListKind
  f: Folder
  /** Items in it and below it. */
  count: number
  canEdit: boolean
}

const BACK_PANEL =
  'M0 12A12 12 0 0 1 12 0H60q5 0 8 4l5 7q1.5 2 4 2h87a12 12 0 0 1 12 12V106a12 12 0 0 1-12 12H12A12 12 0 0 1 0 106Z'

/** Dragging and selecting recognise the card by its short classes and data attributes. */
export function FolderCard({ w, f, count, canEdit }: FolderCardProps) {
  const selected = useFolderStore(({ msel }) => !!msel?.f && isSelected(msel, w, f.id))
  const open = () => openFolder(w, f.id)
  const total = `${countedItems(w, count)} en total`
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the name is the button that opens it
    <div
      className={classes('folder-card kc kfc fcr', f.auto && 'fauto', selected && 'sel')}
      style={folderColourStyle(f)}
      data-fw={w}
      data-fid={f.id}
      {...(canEdit && { 'data-cw': w, 'data-cid': f.id, 'data-aid': f.auto && f.id })}
      onDoubleClick={event => openByClick(event, open)}
    >
      <svg className="folder-card-shape" viewBox="0 0 176 118" preserveAspectRatio="none" aria-hidden="true">
        <path className="folder-card-halo" d={BACK_PANEL} />
        <path className="folder-card-back" d={BACK_PANEL} />
        <rect className="folder-card-front" x="0.5" y="32" width="175" height="85.5" rx="11.5" />
      </svg>
      <button type="button" className="folder-card-name" onClick={open}>
        <span>{f.name}</span>
      </button>
      <div className="folder-card-marks">
        {selected && <CheckMark />}
        <AutoMark folder={f} />
        {count > 0 && (
          <span
            className="folder-card-count"
            role="img"
            title={`${total} (con las subcarpetas)`}
            aria-label={`${total}, con las subcarpetas`}
          >
            {count}
          </span>
        )}
        {canEdit && <FolderSettings w={w} f={f} />}
      </div>
    </div>
  )
}
