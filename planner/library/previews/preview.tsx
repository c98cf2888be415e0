import { type ReactNode, useEffect, useState } from 'react'
import './preview.css'
import type { Block } from '../../core/blocks/block.ts'
import { useApp } from '../../core/profile/context.ts'
import { IconButton } from '../../editing/widgets/icon-button.tsx'
import type { ReportInput } from '../../report/pdf/report-input.ts'
import { ReportPreview } from '../../report/pdf/report-preview.tsx'
import { Button } from '../../shell/controls/button.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import type { ItemReport } from './item-report.ts'

interface PreviewProps {
  /** Must stay the same object until the item is saved again, because each new one is loaded. */
  report: ItemReport
  subtitle?: (blocks: readonly Block[]) => string
  onClose: () => void
  children: (blocks: readonly Block[]) => ReactNode
}

/** Shows an item's exercises without opening an editor. The button "PDF" shows its report instead. */
export function Preview({ report, subtitle, onClose, children }: PreviewProps) {
  const { store, dataPath } = useApp()
  const tree = dataPath()
  const [input, setInput] = useState<ReportInput>()
  const [showsPdf, setShowsPdf] = useState(false)
  useEffect(() => {
    report.load(store, tree, setInput).then(setInput, () => setInput(shown => shown ?? { blocks: [] }))
  }, [report, store, tree])

  if (input && showsPdf)
    return (
      <ReportPreview
        name={report.fileName}
        opts={input}
        onBack={() => setShowsPdf(false)}
        onClose={onClose}
      />
    )

  const blocks = input?.blocks ?? []
  return (
    <Modal cls="preview" onClose={onClose}>
      <header className="preview-header">
        <div>
          <h3>{report.heading.title || 'Vista previa'}</h3>
          {subtitle && <p>{subtitle(blocks)}</p>}
        </div>
        {blocks.length > 0 && (
          <Button aria-label="Vista previa del informe PDF" onClick={() => setShowsPdf(true)}>
            <Icon k="pf" z={19} />
            PDF
          </Button>
        )}
        <IconButton label="Cerrar" onClick={onClose}>
          <Icon k="x" z={22} />
        </IconButton>
      </header>
      {blocks.length > 0 ? (
        children(blocks)
      ) : (
        <p className="preview-status" role="status">
          {input ? 'No se pudo cargar la vista previa.' : 'Cargando…'}
        </p>
      )}
    </Modal>
  )
}
