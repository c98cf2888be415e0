import { useStore } from 'zustand'
import { Button } from '../../shell/controls/button.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { BlockNameDialog } from '../editor/block-name-dialog.tsx'
import { ExerciseSyncDialog } from '../editor/exercise-sync-dialog.tsx'
import { LeaveDialog } from '../editor/leave-dialog.tsx'
import { ListDialogs } from '../own-lists/list-dialogs.tsx'
import { type UserLists, useUserLists } from '../own-lists/use-user-lists.ts'
import type { SetBlock } from '../widgets/block-props.ts'
import type { SessionController } from './model/session-controller.ts'
import type { MoveOrCopy } from './model/session-filing.ts'
import { SaveDialog } from './save-dialog.tsx'

/** The one dialog that is open over the session. */
export function SessionDialogs({ editor }: { editor: SessionController }) {
  const { screen, copy } = editor
  const dialog = useStore(screen, state => state.dialog)
  const lists = useUserLists(screen.setNote)

  switch (dialog?.k) {
    case undefined:
      return null
    case 'leave':
      return (
        <LeaveDialog
          text={
            copy.get().cur
              ? 'Este entrenamiento tiene cambios sin guardar. Si sales ahora, se perderán.'
              : 'Este entrenamiento todavía no está guardado. Si sales ahora, se perderán los cambios.'
          }
          onSave={editor.saveAndLeave}
          onDiscard={editor.discardAndLeave}
          onCancel={screen.cancelDialog}
        />
      )
    case 'save':
      return <SaveDialog editor={editor} form={dialog.form} status={dialog.status} />
    case 'move':
      return <MoveOrCopyDialog path={dialog.path} answer={dialog.answer} />
    case 'sync':
      return (
        <ExerciseSyncDialog
          {...dialog}
          host={editor.host}
          step={1}
          exclude={copy.get().cur}
          onCancel={screen.cancelDialog}
        />
      )
    case 'name':
    case 'cats':
    case 'mats':
      return <BlockDialog {...dialog} editor={editor} lists={lists} />
  }
}

function MoveOrCopyDialog({ path, answer }: { path: string; answer: (choice: MoveOrCopy) => void }) {
  const cancel = () => answer(undefined)
  return (
    <ConfirmDialog
      onClose={cancel}
      titulo="¿Mover o hacer una copia?"
      texto={`Con este equipo, el entrenamiento va en «${path}». Puedes moverlo allí, o dejar este donde está, sin cabecera, y crear una copia allí.`}
      botones={
        <>
          <Button tipo="acento" onClick={() => answer('move')}>
            Mover
          </Button>
          <Button onClick={() => answer('copy')}>Hacer una copia</Button>
        </>
      }
      segunda={<Button onClick={cancel}>Cancelar</Button>}
    />
  )
}

interface BlockDialogProps {
  editor: SessionController
  k: 'name' | 'cats' | 'mats'
  bid: string
  lists: UserLists
}

function BlockDialog({ editor, k, bid, lists }: BlockDialogProps) {
  const b = useStore(editor.copy.versions, ({ state }) => state.blocks.find(block => block.id === bid))
  if (!b) return null
  const close = editor.screen.cancelDialog
  const set: SetBlock = update => editor.updateBlock(bid, update)
  const mapAll: SetBlock = update => editor.updateBlocks(blocks => blocks.map(update))
  const rename = (name: string) => {
    set(block => ({ ...block, name }))
    close()
  }

  if (k === 'name') return <BlockNameDialog init={b.name} onOk={rename} onClose={close} />
  return <ListDialogs dg={k} b={b} setB={set} mapAll={mapAll} L={lists} onClose={close} />
}
