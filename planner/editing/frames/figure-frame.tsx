import { useRef } from 'react'
import { isRecord, type StoredRecord, textOf } from '../../core/base/stored.ts'
import type { SaveOutcome } from './board-messages.ts'
import { EmbeddedApp, postToFrame } from './embedded-app.tsx'
import { type KeptWork, OfferKeptWork } from './kept-work.tsx'

/** A sheet as the physical editor hands it back. Its pictures are PNG data URLs, empty when they could not be made. */
export interface SavedSheet {
  readonly sheet: StoredRecord
  readonly image: string
  /** The same picture on the branded card. */
  readonly imageCard: string
  readonly title: string
}

interface FigureFrameProps {
  /** The name under which the device keeps what is drawn here. */
  keptAs: string
  /** The sheet to change; without one the editor opens on its list. */
  lamina: StoredRecord | null
  title: string
  onSave: (saved: SavedSheet) => SaveOutcome
  onClose: () => void
}

/** The physical editor over the planner. It sends no `close` after a save: whoever opened the frame then removes it. */
export function FigureFrame(props: FigureFrameProps) {
  // Not the board's name: an exercise that was moved here from another part may still have unsaved work on a board.
  const name = `lam ${props.keptAs}`
  return (
    <OfferKeptWork name={name} where="esta lámina" onClose={props.onClose}>
      {kept => <OpenEditor {...props} kept={kept} />}
    </OfferKeptWork>
  )
}

function OpenEditor({ lamina, title, onSave, onClose, kept }: FigureFrameProps & { kept: KeptWork }) {
  const frame = useRef<HTMLIFrameElement>(null)

  async function save(saved: SavedSheet) {
    if (!(await onSave(saved))) kept.drop()
  }

  function hear({ type, ejercicio, image, ...rest }: StoredRecord) {
    if (type === 'ready' && (lamina || kept.work))
      postToFrame(frame, { type: 'init', ejercicio: lamina, title, ...kept.work, unsaved: !!kept.work })
    if (type === 'save' && isRecord(ejercicio) && typeof image === 'string')
      void save({ sheet: ejercicio, image, imageCard: textOf(rest.imageCard), title: textOf(rest.title) })
    // A `keep` without work: the coach has discarded the changes.
    if (type === 'close' || (type === 'keep' && !rest.work)) kept.drop()
    if (type === 'close') onClose()
  }

  return <EmbeddedApp app="fisico" frame={frame} onKeep={kept.keep} onMessage={hear} onClose={onClose} />
}
