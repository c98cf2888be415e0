import { Copy } from 'lucide'
import { useStore } from 'zustand'
import './exercise-editor.css'
import { blockTypeLabels, blockTypes } from '../../core/blocks/catalogues.ts'
import { useApp } from '../../core/profile/context.ts'
import { partBarClass } from '../../shell/display/part-bar.ts'
import { EditorUndoButtons, LeaveButton, MenuEntry, OptionsMenu, SaveButton } from '../editor/editor-bar.tsx'
import { leaveEditor } from '../editor/editor-host.ts'
import { EditorNote, EditorPage } from '../editor/editor-page.tsx'
import { EditorSkeleton, useSkeletonDelay } from '../editor/editor-skeleton.tsx'
import { OpenBlock } from '../editor/open-block.tsx'
import { useOpenEditor } from '../editor/use-open-editor.ts'
import { type ExerciseController, isExerciseDirty, openExerciseEditor } from './exercise-controller.ts'
import { ExerciseDialogs } from './exercise-dialogs.tsx'

/** Creates or edits one exercise of the library. */
export function ExerciseEditor() {
  const app = useApp()
  const { editor, failed } = useOpenEditor(openExerciseEditor)
  if (useSkeletonDelay(!!(editor || failed))) return <EditorSkeleton kind="ex" />

  const back = (
    <LeaveButton k="cl" onClick={editor?.requestLeave ?? (() => leaveEditor(app))}>
      Ejercicios
    </LeaveButton>
  )
  if (!editor)
    return (
      <EditorPage bar={back}>
        <EditorNote text="No se pudo abrir el ejercicio." />
      </EditorPage>
    )

  return (
    <EditorPage
      bar={
        <>
          {back}
          {!editor.host.readOnly && <ExerciseTools editor={editor} />}
        </>
      }
    >
      <ExerciseSheet editor={editor} />
      <ExerciseDialogs editor={editor} />
    </EditorPage>
  )
}

function ExerciseTools({ editor }: { editor: ExerciseController }) {
  const { id, saving } = useStore(editor.screen)
  const isDirty = useStore(editor.copy.versions, isExerciseDirty)
  return (
    <>
      <EditorUndoButtons history={editor.copy.history} />
      <SaveButton saving={saving} saved={!!id && !isDirty} onSave={() => editor.save()} />
      <OptionsMenu onNew={editor.resetToNewExercise}>
        {close =>
          id && (
            <MenuEntry icon={Copy} disabled={saving} closeMenu={close} onClick={() => editor.save(true)}>
              Guardar copia
            </MenuEntry>
          )
        }
      </OptionsMenu>
    </>
  )
}

function ExerciseSheet({ editor }: { editor: ExerciseController }) {
  const { copy, host, screen } = editor
  const { id, note } = useStore(screen)
  const b = useStore(copy.versions, ({ state }) => state)

  return (
    <fieldset className="editor-fields exercise-sheet" disabled={host.readOnly}>
      <h1>{id ? 'Editar ejercicio' : 'Nuevo ejercicio'}</h1>
      <div className="part-tiles">
        {blockTypes.map(type => (
          <button
            key={type}
            type="button"
            className={`part-tile ${partBarClass[type]}`}
            aria-pressed={type === b.type}
            onClick={() => copy.edit(block => ({ ...block, type }))}
          >
            {blockTypeLabels[type]}
          </button>
        ))}
      </div>
      <EditorNote text={note} />
      <div key={b.id} className={`block ${partBarClass[b.type]}`} data-bt={b.type}>
        <OpenBlock
          b={b}
          ro={host.readOnly}
          // After "Nuevo", work that ends late, such as shrinking a photo, must not change the new exercise.
          set={update => copy.edit(block => (block.id === b.id ? update(block) : block))}
          endStep={copy.history.commit}
          keptAs={`ex ${id || b.xid}`}
          onNote={editor.setNote}
          unnamed="Ejercicio"
          onDialog={k => editor.openDialog({ k })}
        />
      </div>
    </fieldset>
  )
}
