import './legal-dialog.css'
import { Button } from '../../shell/controls/button.tsx'
import { Tabs } from '../../shell/controls/tabs.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { LEGAL_TEXTS, type LegalText } from './legal-texts.ts'

interface LegalDialogProps {
  text: LegalText
  onChange: (text: LegalText) => void
  onClose: () => void
}

export function LegalDialog({ text, onChange, onClose }: LegalDialogProps) {
  return (
    <Modal cls="legal" onClose={onClose}>
      <h3>{text === 't' ? 'Términos y condiciones' : 'Política de privacidad'}</h3>
      <Tabs
        etiqueta="Textos legales"
        pestanas={[
          ['t', 'Términos'],
          ['p', 'Privacidad'],
        ]}
        actual={text}
        onCambia={key => onChange(key as LegalText)}
      />
      {/* The key makes a new element for each tab, so that its text starts at the top. */}
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it */}
      <div key={text} className="legal-text" tabIndex={0}>
        <p>
          Borrador orientativo: los datos del titular están por completar y conviene que lo revise un
          profesional jurídico.
        </p>
        {LEGAL_TEXTS[text].map(([title, paragraphs]) => (
          <section key={title}>
            <h4>{title}</h4>
            {paragraphs.map(paragraph => (
              <p key={paragraph}>{paragraph}</p>
            ))}
          </section>
        ))}
      </div>
      <Button tipo="acento" onClick={onClose}>
        Cerrar
      </Button>
    </Modal>
  )
}
