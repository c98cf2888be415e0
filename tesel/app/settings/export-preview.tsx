import { useEffect, useState } from 'react'
import { session } from '../../model/session.ts'
import { useRev } from '../../model/ui-store.ts'
import { profileOptions } from '../export/options.ts'
import { usePreview } from '../export/use-preview.ts'
import { previewBoard } from './preview-board.ts'

/** A sample board as it will be exported, painted anew with each choice. */
export function ExportPreview() {
  useRev()
  const { embed } = session
  const options = {
    ...profileOptions(),
    width: 1200,
    ...(embed && { clean: true, foto: true, banners: true }),
  }
  const wish = JSON.stringify(options)
  const { address, painted } = usePreview(previewBoard, options, 0)
  const [shown, setShown] = useState('')

  // biome-ignore lint/correctness/useExhaustiveDependencies: waits once for each `wish`
  useEffect(() => void painted().then(() => setShown(wish)), [wish])

  return (
    <aside className="export-preview" aria-label="Vista previa">
      <h3>
        Vista previa <i className={shown === wish ? 'status' : 'status busy'} />
      </h3>
      <p>Pizarra de ejemplo</p>
      {address && <img src={address} alt="Pizarra de ejemplo tal como saldrá la imagen" />}
      {embed && <p>Al compartir o descargar se añade la franja de VELMAR.</p>}
    </aside>
  )
}
