import { useStore } from 'zustand'
import { BlockNameDialog } from '../editor/block-name-dialog.tsx'
import { ExerciseSyncDialog } from '../editor/exercise-sync-dialog.tsx'
import { LeaveDialog } from '../editor/leave-dialog.tsx'
import { ListDialogs } from '../own-lists/list-dialogs.tsx'
import { useUserLists } from '../own-lists/use-user-lists.ts'
import { defaultExerciseName, type ExerciseController } from './exercise-controller.ts'

export function ExerciseDialogs({ editor }: { editor: ExerciseController }) {
  const { copy, cancelDialog, discardAndLeave } = editor
  const dialog = useStore(editor.screen, screen => screen.dialog)
  const b = useStore(copy.versions, ({ state }) => state)
  const lists = useUserLists(editor.setNote)

  switch (dialog?.k) {
    case undefined:
      return null
    case 'leave':
      return (
        <LeaveDialog
          text="Este ejercicio tiene cambios sin guardar. Si sales ahora, se perderán."
          onSave={editor.saveAndLeave}
          onDiscard={discardAndLeave}
          onCancel={cancelDialog}
        />
      )
    case 'leaveName':
      return (
        <BlockNameDialog
          init=""
          placeholder={defaultExerciseName()}
          onOk={name => editor.saveAndLeave(name || defaultExerciseName())}
          onDiscard={discardAndLeave}
          onClose={() => editor.openDialog({ k: 'leave' })}
        />
      )
    case 'name':
      return (
        <BlockNameDialog
          init={b.name}
          placeholder={defaultExerciseName()}
          onOk={name => editor.rename(name, dialog.asCopy)}
          onClose={cancelDialog}
        />
      )
    case 'sync':
      return <ExerciseSyncDialog {...dialog} host={editor.host} step={2} lib />
    case 'cats':
    case 'mats':
      return (
        <ListDialogs
          dg={dialog.k}
          b={b}
          setB={copy.edit}
          mapAll={copy.edit}
          L={lists}
          onClose={cancelDialog}
        />
      )
  }
}
