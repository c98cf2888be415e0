import { ASSETS } from '../../model/assets.ts'
import { ModalFrame, titleId } from './modal-frame.tsx'
import { closeModal, type ModalEntry } from './modal-store.ts'

export function BoardNewsDialog({ entry }: { entry: ModalEntry<'news'> }) {
  const { ver, items } = entry.props
  return (
    <ModalFrame entry={entry} className="news">
      <img src={ASSETS.exportacionBlanco} alt="VELMAR | TESEL" />
      <h2 id={titleId(entry)}>Novedades de la versión {ver}</h2>
      <ul>
        {[...new Set(items)].map(item => (
          <li key={item}>{item}</li>
        ))}
      </ul>
      <div className="row">
        <button type="button" className="btn primary" onClick={() => closeModal(entry.id)}>
          Entendido
        </button>
      </div>
    </ModalFrame>
  )
}
