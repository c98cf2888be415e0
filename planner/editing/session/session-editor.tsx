import { useStore } from 'zustand'
import './session-editor.css'
import { useApp } from '../../core/profile/context.ts'
import { useSessionStore } from '../../core/sessions/session-store.ts'
import { normaliseHeaderPrefs } from '../../shell/display/session-header-fields.ts'
import { LeaveButton } from '../editor/editor-bar.tsx'
import { EditorNote, EditorPage } from '../editor/editor-page.tsx'
import { EditorSkeleton, useSkeletonDelay } from '../editor/editor-skeleton.tsx'
import { useOpenEditor } from '../editor/use-open-editor.ts'
import { AddBlock } from './add-block.tsx'
import { SessionBlocks } from './cards/session-blocks.tsx'
import { AutoValueInput } from './header/auto-value-input.tsx'
import { SessionHeaderFields } from './header/session-header.tsx'
import { openSessionEditor, type SessionController } from './model/session-controller.ts'
import { defaultSessionName } from './model/session-names.ts'
import { SessionDialogs } from './session-dialogs.tsx'
import { SessionTools } from './session-tools.tsx'
import { SessionTotals } from './session-totals.tsx'

/** Each part of the editor follows only its own fields of the state, so that a keystroke renders very little. */
export function SessionEditor() {
  const cab = normaliseHeaderPrefs(useApp().prefProf?.prefs?.cab)
  const { editor } = useOpenEditor(openSessionEditor)
  if (useSkeletonDelay(!!editor) || !editor) return <EditorSkeleton kind="tr" cab={cab} />

  const canEdit = !editor.host.readOnly
  const bar = (
    <>
      <LeaveButton k="x" terse onClick={editor.requestLeave}>
        Pantalla Principal
      </LeaveButton>
      {canEdit && <SessionTools editor={editor} />}
    </>
  )
  return (
    <EditorPage bar={bar}>
      <SessionHeaderFields editor={editor} cab={cab} />
      <SessionName editor={editor} />
      <SessionBlocks editor={editor} />
      {canEdit && <AddBlock editor={editor} />}
      <SessionTotals editor={editor} />
      <SessionDialogs editor={editor} />
    </EditorPage>
  )
}

function SessionName({ editor }: { editor: SessionController }) {
  const title = useStore(editor.copy.versions, ({ state }) => state.title)
  const cur = useStore(editor.copy.versions, ({ state }) => state.cur)
  const auto = useSessionStore(() => defaultSessionName(cur))
  const note = useStore(editor.screen, screen => screen.note)

  return (
    <div className="session-name">
      <h1>Sesión de trabajo</h1>
      <AutoValueInput
        aria-label="Nombre de la sesión"
        placeholder="Nombre de la sesión"
        disabled={editor.host.readOnly}
        value={title}
        auto={auto}
        onChange={title => editor.updateSessionState(state => ({ ...state, title }))}
      />
      <EditorNote text={note} />
    </div>
  )
}
