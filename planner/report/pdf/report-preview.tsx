import './report-preview.css'
import { useEffect, useState } from 'react'
import { sleep } from '../../core/base/pace.ts'
import { getReportOptions } from '../../core/profile/report-options.ts'
import { saveOrShareFile } from '../../shell/base/save-file.ts'
import { useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ErrorLine, TextField } from '../../shell/controls/field.tsx'
import { DialogHeader } from '../../shell/dialogs/dialog-header.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { buildShownReport, type ShownReport } from './build-report.ts'
import { cleanFileName, type ReportInput } from './report-input.ts'
import { hideReportToast, showReportDownloaded, showReportDownloading } from './report-toast.ts'

/** The status of a download is shown at least this long, so that it can be read. */
const LEAST_DOWNLOAD_MS = 900

interface ReportPreviewProps {
  /** The proposed file name. */
  name: string
  opts: ReportInput
  onBack: () => void
  onClose: () => void
}

/** Shows the report's pages, and saves it under a name. */
export function ReportPreview({ name, opts, onBack, onClose }: ReportPreviewProps) {
  const [built, setBuilt] = useState<ShownReport | 'failed'>()
  const [asksName, setAsksName] = useState(false)
  const download = useTask()
  const report = typeof built === 'object' ? built : undefined

  // `opts` changes if a later save of the item comes in while the report is being built. Then the older report is dropped.
  useEffect(() => {
    let isNewest = true
    buildShownReport(opts, getReportOptions()).then(
      shown => isNewest && setBuilt(shown),
      () => isNewest && setBuilt('failed'),
    )
    return () => {
      isNewest = false
    }
  }, [opts])

  function save(file: Blob, typed: string) {
    setAsksName(false)
    void download.run(
      async () => {
        if (await saveReport(file, `${cleanFileName(typed) || 'informe'}.pdf`)) onClose()
      },
      () => 'No se pudo descargar el informe.',
    )
  }

  return (
    <>
      <Modal cls="report-preview" onClose={onClose}>
        <DialogHeader title="Informe PDF" onClose={onClose} />
        {report ? (
          <Pages pages={report.pages} />
        ) : (
          <p className="report-preview-wait" role="status">
            {built ? 'No se pudo generar la vista previa del informe.' : 'Generando vista previa…'}
          </p>
        )}
        {/* In the row of the buttons the message stays in view, however many pages lie above. */}
        <div className="nmbtns">
          <ErrorLine>
            {download.error || report?.cut.map(name => `«${name}» no cabe entero en la hoja.`).join(' ')}
          </ErrorLine>
          {report && (
            <Button tipo="acento" disabled={download.busy} onClick={() => setAsksName(true)}>
              <Icon k="pf" z={20} />
              Descargar PDF
            </Button>
          )}
          <Button onClick={onBack}>Volver</Button>
        </div>
      </Modal>
      {asksName && report && (
        <NameDialog
          name={name}
          onSave={typed => save(report.file, typed)}
          onClose={() => setAsksName(false)}
        />
      )}
    </>
  )
}

/** Returns false when somebody closed the share sheet instead. */
async function saveReport(file: Blob, name: string): Promise<boolean> {
  showReportDownloading()
  const [answer] = await Promise.all([
    saveOrShareFile(file, name).catch(() => 'fail'),
    sleep(LEAST_DOWNLOAD_MS),
  ])
  const isSaved = answer !== 'fail' && answer !== 'cancelled'
  if (isSaved) showReportDownloaded()
  else hideReportToast()
  if (answer === 'fail') throw new Error('The file was not saved.')
  return isSaved
}

function Pages({ pages }: { pages: readonly string[] }) {
  return (
    <div className="report-preview-pages">
      {pages.map((page, i) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a page is its number
        <figure key={i}>
          <img src={page} alt={`Página ${i + 1}`} />
          <figcaption>
            Página {i + 1} de {pages.length}
          </figcaption>
        </figure>
      ))}
    </div>
  )
}

interface NameDialogProps {
  name: string
  onSave: (name: string) => void
  onClose: () => void
}

function NameDialog({ name, onSave, onClose }: NameDialogProps) {
  const [typed, setTyped] = useState(name)
  return (
    <Modal avisa onClose={onClose}>
      <h3>Descargar informe</h3>
      <p className="svm">Nombre con el que se guardará el PDF.</p>
      <TextField
        label="Nombre del informe"
        autoFocus
        autoComplete="off"
        enterKeyHint="done"
        maxLength={80}
        value={typed}
        onChange={event => setTyped(event.target.value)}
        onKeyDown={event => {
          if (event.key !== 'Enter') return
          event.preventDefault()
          event.stopPropagation()
          onSave(typed)
        }}
      />
      <div className="nmbtns">
        <Button tipo="acento" onClick={() => onSave(typed)}>
          Descargar
        </Button>
        <Button onClick={onClose}>Cancelar</Button>
      </div>
    </Modal>
  )
}
