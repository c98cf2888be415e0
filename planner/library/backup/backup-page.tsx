import { useEffect, useState } from 'react'
import './backup.css'
import { useExerciseStore } from '../../core/exercises/exercise-store.ts'
import { screenBack } from '../../core/profile/screen-back.ts'
import { useSessionStore } from '../../core/sessions/session-store.ts'
import { Button } from '../../shell/controls/button.tsx'
import { CollapsibleSection } from '../../shell/controls/section.tsx'
import { useUnreadText } from '../../shell/display/unread.ts'
import { SettingsHeader } from '../../shell/settings/settings-header.tsx'
import { backupStore, useBackupStore } from '../../shell/views/backup-picker.ts'
import { BackupPicker } from './backup-picker.tsx'
import { ImportCard, type LoadedFile } from './import-card.tsx'
import { type Outcome, OutcomeLine } from './outcome-line.tsx'

export function BackupPage() {
  const isPicking = useBackupStore(state => state.isPicking)
  const sessions = useSessionStore(state => (state.loaded ? state.saved.length : undefined))
  const exercises = useExerciseStore(state => (state.loaded ? state.exs.length : undefined))
  const unreadText = useUnreadText()
  const [outcome, setOutcome] = useState<Outcome>()
  const [loaded, setLoaded] = useState<LoadedFile>()
  useEffect(() => closePicker, [])

  function endPick(outcome?: Outcome) {
    setOutcome(outcome)
    closePicker()
  }

  function load(file?: LoadedFile) {
    setOutcome(undefined)
    setLoaded(file)
  }

  if (isPicking) return <BackupPicker onEnd={endPick} />
  return (
    <>
      <SettingsHeader t="Copia de seguridad" />
      <div className="settings-page">
        <CollapsibleSection cls="kcard" t="Exportar">
          <p className="backup-muted">
            Guarda en este dispositivo un archivo con los entrenamientos y ejercicios que elijas. Exportar no
            borra nada del perfil y no incluye la papelera. Los favoritos, colores y etiquetas se guardan
            también.
          </p>
          <div className="backup-buttons">
            <Button
              tipo={loaded ? 'contorno' : 'acento'}
              // `assertComplete` refuses a backup while sessions or exercises are still arriving.
              disabled={!!unreadText || exercises === undefined || (!sessions && !exercises)}
              onClick={() => {
                setOutcome(undefined)
                backupStore.setState({ isPicking: true, pt: 'tr', q: '' })
              }}
            >
              Exportar
            </Button>
          </div>
          {(unreadText || (sessions === 0 && exercises === 0)) && (
            <p className="backup-muted">{unreadText ?? 'No hay nada que exportar aquí.'}</p>
          )}
          {outcome && <OutcomeLine {...outcome} />}
        </CollapsibleSection>
        <ImportCard loaded={loaded} onLoad={load} />
      </div>
    </>
  )
}

function closePicker(): void {
  backupStore.setState({ isPicking: false, q: '' })
}

/** In the view `setbackup`, "back" first closes the picker. */
screenBack.setbackup = () => {
  const { isPicking } = backupStore.getState()
  closePicker()
  return isPicking
}
