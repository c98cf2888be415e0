import { svg } from '../../../common/markup.ts'
import { ModalFrame, titleId } from './modal-frame.tsx'
import { closeModal, type ModalEntry } from './modal-store.ts'

export function BoardConfirmDialog({ entry }: { entry: ModalEntry<'confirm'> }) {
  const { text, buttons, cls } = entry.props
  return (
    <ModalFrame entry={entry} className={`confirm ${cls}`}>
      {/* biome-ignore lint/security/noDangerouslySetInnerHtml: the template escapes whatever is not markup */}
      <p id={titleId(entry)} dangerouslySetInnerHTML={{ __html: svg`${text}`.text }} />
      <div className="row">
        {buttons.map(({ t, v, cls = '' }) => (
          <button key={t} type="button" className={`btn ${cls}`} onClick={() => closeModal(entry.id, v)}>
            {t}
          </button>
        ))}
      </div>
    </ModalFrame>
  )
}
