import { useState } from 'react'
import { createPortal } from 'react-dom'
import './floating-ok-cancel.css'
import { Button } from '../controls/button.tsx'
import { Icon } from '../pictures/icons.tsx'
import { ConfirmDialog } from './confirm-dialog.tsx'

interface FloatingOkCancelProps {
  ok: string
  /** Whether there is something to lose; Cancel then asks first. */
  cambiado?: () => boolean
  onOk: () => void
  onCancel: () => void
}

/** The buttons that accept or cancel an edit, always within reach of the thumb. */
export function FloatingOkCancel({ ok, cambiado, onOk, onCancel }: FloatingOkCancelProps) {
  const [asking, setAsking] = useState(false)
  return (
    <>
      {createPortal(
        <>
          <button
            type="button"
            className="kflot-no"
            data-a="flot-no"
            title="Cancelar"
            onClick={() => (cambiado?.() ? setAsking(true) : onCancel())}
          >
            <Icon k="x" z={22} />
          </button>
          <button type="button" className="kflot-ok" data-a="flot-ok" onClick={onOk}>
            <Icon k="ck" z={22} />
            {ok}
          </button>
        </>,
        document.body,
      )}
      {asking && (
        <ConfirmDialog
          titulo="¿Descartar los cambios?"
          onClose={() => setAsking(false)}
          filas="lvb"
          botones={
            <>
              <Button
                peligro
                className="lvd"
                data-a="flot-desc"
                onClick={() => {
                  setAsking(false)
                  onCancel()
                }}
              >
                Descartar
              </Button>
              <Button onClick={() => setAsking(false)}>Seguir editando</Button>
            </>
          }
        />
      )}
    </>
  )
}
