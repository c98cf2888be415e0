import { expect, onTestFinished } from 'vitest'
import type { Block } from '../../../core/blocks/block.ts'
import type { EditorOpening } from '../../../core/profile/editor-opening.ts'
import type { EditorHost } from '../../editor/editor-host.ts'
import { enteredHost, wait } from '../../editor/test-host.ts'
import { aBlock } from '../../widgets/test-blocks.ts'
import { withBlocks } from './block-list.ts'
import { openSessionEditor } from './session-controller.ts'
import type { SessionDialog } from './session-screen.ts'
import type { SessionEditorState } from './session-state.ts'

interface Opening extends Partial<Omit<EditorHost, 'opening'>> {
  readonly opening?: Partial<EditorOpening>
}

/** The editor on a saved session or a new one, with what a coach does in it. */
export async function editSession(id?: string, { opening, ...host }: Opening = {}) {
  const editor = await openSessionEditor(
    await enteredHost({ ...host, opening: { from: 'dash', id, ...opening } }),
  )
  const close = editor.start()
  // What is left open would follow the next test's sessions.
  onTestFinished(close)

  return {
    ...editor,
    close,
    state: editor.copy.get,
    note: () => editor.screen.getState().note,
    undo: editor.copy.history.controls.getState().undo,
    set: (fields: Partial<SessionEditorState>) =>
      editor.updateSessionState(state => ({ ...state, ...fields })),
    add: (id: string, fields: Partial<Block> = {}) =>
      editor.updateBlocks(blocks => withBlocks(blocks, [aBlock({ id, ...fields })])),
    change: (id: string, fields: Partial<Block>) =>
      editor.updateBlock(id, block => ({ ...block, ...fields })),
    remove: (id: string) => editor.updateBlocks(blocks => blocks.filter(block => block.id !== id)),

    /** The dialog that must be open by now. */
    async dialog<K extends SessionDialog['k'] | undefined>(k: K) {
      await wait()
      const { dialog } = editor.screen.getState()
      expect(dialog?.k).toBe(k)
      return dialog as Extract<SessionDialog, { k: K }>
    },
  }
}
