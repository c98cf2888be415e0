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

/** Opens the editor with the saved session `id`, or a new one. Returns it with functions for what a coach does in it. */
export async function editSession(id?: string, { opening, ...host }: Opening = {}) {
  const editor = await openSessionEditor(
    await enteredHost({ ...host, opening: { from: 'dash', id, ...opening } }),
  )
  const close = editor.start()
  // An editor left open would react to the sessions of the next test.
  onTestFinished(close)

  return {
    ...editor,
    close,
    // `editor.copy` is the working copy: the session as the coach sees it, with the undo history.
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

    /** Returns the open dialog, and fails unless it is of kind `k`. */
    async dialog<K extends SessionDialog['k'] | undefined>(k: K) {
      await wait()
      const { dialog } = editor.screen.getState()
      expect(dialog?.k).toBe(k)
      return dialog as Extract<SessionDialog, { k: K }>
    },
  }
}
