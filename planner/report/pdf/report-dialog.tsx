import { useEffect, useState } from 'react'
import { Button } from '../../shell/controls/button.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import type { ReportInput } from './report-input.ts'
import { ReportPreview } from './report-preview.tsx'

interface ReportDialogProps {
  /** The proposed file name. */
  def: string
  load: () => Promise<ReportInput>
  onClose: () => void
}

/** Loads what is to be printed, then shows the preview of the report. */
export function ReportDialog({ def, load, onClose }: ReportDialogProps) {
  const [input, setInput] = useState<ReportInput | 'failed'>()

  // biome-ignore lint/correctness/useExhaustiveDependencies: it is loaded once, on opening
  useEffect(() => {
    load().then(setInput, () => setInput('failed'))
  }, [])

  if (typeof input === 'object')
    return <ReportPreview name={def} opts={input} onBack={onClose} onClose={onClose} />
  return (
    <ConfirmDialog
      titulo="Informe PDF"
      texto={input ? 'No se pudo crear el informe.' : 'Generando vista previa…'}
      botones={<Button onClick={onClose}>{input ? 'Cerrar' : 'Cancelar'}</Button>}
      onClose={onClose}
    />
  )
}
