import { useEffect, useState } from 'react'
import { normalizeReportOptions, type ReportOptions } from '../../core/profile/report-options.ts'
import { classes } from '../../shell/base/classes.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { buildShownReport, type ShownReport } from '../pdf/build-report.ts'
import { SHEETS } from '../pdf/report.ts'
import { sampleSession } from './sample-session.ts'

/** Of several taps in a row only the last builds a report. */
const QUIET_MS = 350

interface SamplePreviewProps {
  options: ReportOptions
  /** The open section, and the part of the report that it is about. */
  section: string
  part?: 'hd' | 'ex' | 'sm'
}

/** A real report of the sample session, open at the part that is being edited. */
export function SamplePreview({ options, section, part }: SamplePreviewProps) {
  const { report, status } = useSampleReport(options)
  // The sheet that the coach has turned to. It counts only until the report changes or he opens another section.
  const [turned, setTurned] = useState<{ to: number; report?: ShownReport; section: string }>()
  const span = part && report?.layout[part]
  const count = report?.pages.length ?? 0
  const isTurned = turned && turned.report === report && turned.section === section
  // If the summary is switched off, its section shows the last sheet, where the summary would be.
  const page = isTurned ? turned.to : (span?.p ?? (part ? count : 1))
  const sheet = SHEETS[report?.layout.pages[page - 1] ?? 'v']
  const percent = (millimetres: number) => `${(100 * millimetres) / sheet.height}%`

  return (
    <section className="settings-sample" aria-label="Vista previa del informe">
      <SampleCaption status={status} />
      <div className="sample-sheet" style={{ aspectRatio: sheet.width / sheet.height }}>
        {report && <img src={report.pages[page - 1]} alt={`Hoja ${page} del informe de ejemplo`} />}
        {span?.p === page && (
          <span
            key={section}
            className="sample-sheet-part"
            style={{ top: percent(span.y0), height: percent(span.y1 - span.y0) }}
          />
        )}
      </div>
      <div className="sample-pager">
        <button
          type="button"
          aria-label="Hoja anterior"
          disabled={page <= 1}
          onClick={() => setTurned({ to: page - 1, report, section })}
        >
          <Icon k="cl" z={20} />
        </button>
        <span aria-live="polite">{count > 0 && `Hoja ${page} de ${count}`}</span>
        <button
          type="button"
          aria-label="Hoja siguiente"
          disabled={page >= count}
          onClick={() => setTurned({ to: page + 1, report, section })}
        >
          <Icon k="cr" z={20} />
        </button>
      </div>
    </section>
  )
}

const CAPTIONS = {
  live: 'Vista previa en vivo',
  busy: 'Actualizando…',
  failed: 'No se pudo pintar la vista previa',
}

type Status = keyof typeof CAPTIONS

export function SampleCaption({ status }: { status: Status }) {
  return <p className={classes('sample-caption', status)}>{CAPTIONS[status]}</p>
}

function useSampleReport(options: ReportOptions): { report?: ShownReport; status: Status } {
  const [session] = useState(sampleSession)
  const [built, setBuilt] = useState<{ wanted?: string; report?: ShownReport; hasFailed?: true }>({})
  const wanted = JSON.stringify(options)

  useEffect(() => {
    let isNewest = true
    const build = () =>
      buildShownReport(session, normalizeReportOptions(JSON.parse(wanted))).then(
        report => isNewest && setBuilt({ wanted, report }),
        () => isNewest && setBuilt(({ report }) => ({ wanted, report, hasFailed: true })),
      )
    const timer = setTimeout(build, QUIET_MS)
    return () => {
      isNewest = false
      clearTimeout(timer)
    }
  }, [session, wanted])

  if (built.wanted !== wanted) return { report: built.report, status: 'busy' }
  return { report: built.report, status: built.hasFailed ? 'failed' : 'live' }
}
