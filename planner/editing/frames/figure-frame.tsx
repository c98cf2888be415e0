import { useRef } from 'react'
import { isRecord, type StoredRecord, textOf } from '../../core/base/stored.ts'
import { EmbeddedApp, postToFrame } from './embedded-app.tsx'

/** A sheet as the physical editor hands it back. Its pictures are PNG data URLs, empty when they could not be made. */
export interface SavedSheet {
  readonly sheet: StoredRecord
  readonly image: string
  /** The same on the branded card. */
  readonly imageCard: string
  readonly title: string
}

interface FigureFrameProps {
  /** The sheet to change; without one the editor opens on its list. */
  lamina: StoredRecord | null
  title: string
  onSave: (saved: SavedSheet) => void
  onClose: () => void
}

/** The physical editor over the planner. No `close` follows its save: the opener then takes the frame away. */
export function FigureFrame({ lamina, title, onSave, onClose }: FigureFrameProps) {
  const frame = useRef<HTMLIFrameElement>(null)

  function hear({ type, ejercicio, image, ...rest }: StoredRecord) {
    if (type === 'ready' && lamina) postToFrame(frame, { type: 'init', ejercicio: lamina, title })
    if (type === 'save' && isRecord(ejercicio) && typeof image === 'string')
      onSave({ sheet: ejercicio, image, imageCard: textOf(rest.imageCard), title: textOf(rest.title) })
    if (type === 'close') onClose()
  }

  return <EmbeddedApp app="fisico" frame={frame} onMessage={hear} onClose={onClose} />
}
