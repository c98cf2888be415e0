import { useRef, useState } from 'react'
import { jsonFileTypes } from '../../../common/json-file.ts'
import { Button } from '../../shell/controls/button.tsx'
import { CollapsibleSection } from '../../shell/controls/section.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { BackupError, folderCount, type PlannerBackup, readBackup } from './backup-file.ts'
import type { ImportResult } from './import-backup.ts'
import { ImportResultDialog, ImportRunDialog } from './import-dialogs.tsx'
import { type Outcome, OutcomeLine } from './outcome-line.tsx'
import { useImport } from './use-import.ts'

export interface LoadedFile {
  readonly name: string
  readonly backup: PlannerBackup
}

export function ImportCard({
  loaded,
  onLoad,
}: {
  loaded: LoadedFile | undefined
  onLoad: (file?: LoadedFile) => void
}) {
  const chooser = useRef<HTMLInputElement>(null)
  const [isReading, setIsReading] = useState(false)
  const [outcome, setOutcome] = useState<Outcome>()
  const [result, setResult] = useState<ImportResult>()
  const { run, start } = useImport()

  function clear() {
    onLoad()
    setOutcome(undefined)
  }

  async function readFile(file: File) {
    clear()
    setIsReading(true)
    try {
      onLoad({ name: file.name, backup: await readBackup(file) })
    } catch (error) {
      setOutcome({ ok: false, text: (error instanceof BackupError ? error : new BackupError()).message })
    }
    setIsReading(false)
  }

  async function importFile({ backup }: LoadedFile) {
    setOutcome(undefined)
    const result = await start(backup)
    // After a failure the file stays for another try.
    if (result.ok) onLoad()
    setOutcome(result)
    setResult(result)
  }

  return (
    <CollapsibleSection cls="kcard" t="Importar">
      <p className="backup-muted">
        Sube un archivo de copia para añadir sus entrenamientos y ejercicios a este perfil. Si alguno coincide
        en nombre con uno existente, te preguntaré qué hacer.
      </p>
      <input
        ref={chooser}
        id="bkfile"
        type="file"
        accept={jsonFileTypes()}
        hidden
        onChange={({ target }) => {
          const [file] = target.files ?? []
          target.value = ''
          if (file) void readFile(file)
        }}
      />
      {loaded && <FileSummary {...loaded} />}
      <div className="backup-buttons">
        {loaded ? (
          <>
            <Button tipo="acento" disabled={!!run} onClick={() => importFile(loaded)}>
              {run?.progress ?? 'Importar'}
            </Button>
            <Button disabled={!!run} onClick={clear}>
              Cancelar
            </Button>
          </>
        ) : (
          <Button tipo="contorno" disabled={isReading} onClick={() => chooser.current?.click()}>
            {isReading ? 'Leyendo…' : 'Elegir archivo…'}
          </Button>
        )}
      </div>
      {outcome && <OutcomeLine {...outcome} />}
      {run && <ImportRunDialog {...run} />}
      {result && <ImportResultDialog {...result} onClose={() => setResult(undefined)} />}
    </CollapsibleSection>
  )
}

function FileSummary({ name, backup: { trainings, exercises, folders, profile } }: LoadedFile) {
  const facts = [
    `${trainings.length} entrenamientos`,
    `${exercises.length} ejercicios`,
    folderCount(folders) && `${folderCount(folders)} carpetas`,
    profile && `de «${profile}»`,
  ]
  return (
    <div className="backup-file">
      <Icon k="pf" z={23} />
      <div>
        <b>{name}</b>
        <p className="backup-muted">{facts.filter(Boolean).join(' · ')}</p>
      </div>
    </div>
  )
}
