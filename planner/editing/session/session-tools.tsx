import { Copy, Download, FileText } from 'lucide'
import { useState } from 'react'
import { useStore } from 'zustand'
import { useApp } from '../../core/profile/context.ts'
import { downloadItemBackup } from '../../library/backup/download-item.ts'
import { ReportDialog } from '../../report/pdf/report-dialog.tsx'
import { defaultReportName } from '../../report/pdf/report-input.ts'
import { popToast } from '../../shell/dialogs/toast.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { EditorUndoButtons, MenuEntry, OptionsMenu, SaveButton } from '../editor/editor-bar.tsx'
import { IconButton } from '../widgets/icon-button.tsx'
import { reportFieldText, reportTimeText } from './header/header-rules.ts'
import type { SessionController } from './model/session-controller.ts'
import { isSessionDirty, type SessionEditorState } from './model/session-state.ts'

/** The buttons in the bar that guests don't get. */
export function SessionTools({ editor }: { editor: SessionController }) {
  const { copy, screen } = editor
  const app = useApp()
  const saving = useStore(screen, state => state.saving)
  const exists = useStore(copy.versions, ({ state }) => !!state.cur)
  const isDirty = useStore(copy.versions, isSessionDirty)
  const [reported, setReported] = useState<SessionEditorState>()
  const [isPreparing, setIsPreparing] = useState(false)

  function openReport() {
    screen.setNote('')
    setReported(copy.get())
  }

  async function download(closeMenu: () => void) {
    // The menu closes first, since a save may open a dialog.
    if (isDirty) closeMenu()
    if (isDirty && !(await editor.saveSession())) return
    setIsPreparing(true)
    const { ok, msg } = await downloadItemBackup(app, 'tr', copy.get().cur)
    setIsPreparing(false)
    closeMenu()
    if (!ok) screen.setNote(msg)
    else if (msg) popToast(msg)
  }

  return (
    <>
      <EditorUndoButtons history={copy.history} />
      <SaveButton saving={saving} saved={exists && !isDirty} onSave={editor.save} />
      <IconButton label="Ajustes de la cabecera y del informe" onClick={editor.openSettings}>
        <Icon k="cg" z={22} />
      </IconButton>
      <OptionsMenu onNew={editor.resetToNewSession}>
        {close => (
          <>
            <MenuEntry icon={FileText} closeMenu={close} onClick={openReport}>
              Generar informe PDF
            </MenuEntry>
            {exists && (
              <>
                <MenuEntry
                  icon={Copy}
                  disabled={saving}
                  closeMenu={close}
                  onClick={() => editor.saveSession({ asCopy: true })}
                >
                  Guardar copia
                </MenuEntry>
                <MenuEntry icon={Download} disabled={saving || isPreparing} onClick={() => download(close)}>
                  {isPreparing ? 'Preparando…' : 'Descargar entrenamiento'}
                </MenuEntry>
              </>
            )}
          </>
        )}
      </OptionsMenu>
      {reported && <SessionReport state={reported} onClose={() => setReported(undefined)} />}
    </>
  )
}

function SessionReport({ state, onClose }: { state: SessionEditorState; onClose: () => void }) {
  const { blocks, team, title, date, ses, mes } = state
  const input = {
    blocks,
    team,
    title,
    date,
    ses,
    mes,
    time: reportTimeText(state),
    camp: reportFieldText(state),
  }
  return (
    <ReportDialog def={defaultReportName('tr', title, date)} load={async () => input} onClose={onClose} />
  )
}
