import { useRef } from 'react'
import { ModalFrame, titleId } from './modal-frame.tsx'
import { closeModal, type ModalEntry } from './modal-store.ts'

export function BoardInputDialog({ entry }: { entry: ModalEntry<'input'> }) {
  const { title, value, okText, empty } = entry.props
  const field = useRef<HTMLInputElement>(null)
  const accept = () => closeModal(entry.id, field.current!.value.trim() || empty)
  return (
    <ModalFrame entry={entry} className="confirm" onEnter={accept}>
      <b id={titleId(entry)} className="tt">
        {title}
      </b>
      <input ref={field} id="ibIn" className="field" aria-label={title} maxLength={40} defaultValue={value} />
      <div className="row">
        <button type="button" className="btn ghost" onClick={() => closeModal(entry.id, null)}>
          Cancelar
        </button>
        <button type="button" className="btn primary" onClick={accept}>
          {okText}
        </button>
      </div>
    </ModalFrame>
  )
}
