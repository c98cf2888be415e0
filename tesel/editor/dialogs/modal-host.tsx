import { createPortal } from 'react-dom'
import { BoardConfirmDialog } from './confirm-dialog.tsx'
import { BoardFolderDialog } from './folder-dialog.tsx'
import { BoardInputDialog } from './input-dialog.tsx'
import { type ModalEntry, modalStore } from './modal-store.ts'
import { BoardNewsDialog } from './news-dialog.tsx'

/** Shows the open dialogs above everything, in their order. Side sheets are in the same list; `openSheet` shows them. */
export function ModalHost() {
  const list = modalStore(state => state.list)
  return createPortal(list.map(dialogOf), document.body)
}

function dialogOf(entry: ModalEntry) {
  switch (entry.kind) {
    case 'confirm':
      return <BoardConfirmDialog key={entry.id} entry={entry} />
    case 'input':
      return <BoardInputDialog key={entry.id} entry={entry} />
    case 'folder':
      return <BoardFolderDialog key={entry.id} entry={entry} />
    case 'news':
      return <BoardNewsDialog key={entry.id} entry={entry} />
  }
}
