import { useRef, useState } from 'react'
import { iconSvg } from '../controls/icons.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { Swatch } from '../controls/swatch.tsx'
import { boardFolderColors, type FolderAnswer } from './boxes.ts'
import { ModalFrame, titleId } from './modal-frame.tsx'
import { closeModal, type ModalEntry } from './modal-store.ts'

export function BoardFolderDialog({ entry }: { entry: ModalEntry<'folder'> }) {
  const { f: folder } = entry.props
  const field = useRef<HTMLInputElement>(null)
  const [color, setColor] = useState<string>(folder?.color ?? boardFolderColors[0])
  const title = folder ? 'Ajustes de la carpeta' : 'Nueva carpeta'
  const answer = (value: FolderAnswer | null) => closeModal(entry.id, value)

  function accept() {
    const name = field.current!.value.trim()
    if (name) answer({ name, color: color === boardFolderColors[0] ? null : color })
    else field.current!.focus()
  }

  return (
    <ModalFrame entry={entry} className="confirm folder" onEnter={accept}>
      <b id={titleId(entry)} className="tt">
        {title}
      </b>
      <div className="name" style={{ color }}>
        <InlineSvg html={iconSvg('carpeta')} />
        <input
          ref={field}
          id="fbIn"
          className="field"
          aria-label="Nombre de la carpeta"
          placeholder="Nombre de la carpeta"
          maxLength={40}
          defaultValue={folder?.name}
        />
      </div>
      <div className="swatches">
        {boardFolderColors.map(option => (
          <Swatch key={option} color={option} on={option === color} onPick={() => setColor(option)} />
        ))}
      </div>
      <div className="row">
        <button type="button" className="btn ghost" onClick={() => answer(null)}>
          Cancelar
        </button>
        <button type="button" className="btn primary" onClick={accept}>
          {folder ? 'Guardar' : 'Crear carpeta'}
        </button>
      </div>
      {folder && (
        <button type="button" className="btn danger wide" onClick={() => answer({ del: true })}>
          Eliminar carpeta
        </button>
      )}
    </ModalFrame>
  )
}
