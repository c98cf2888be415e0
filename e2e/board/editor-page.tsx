import { createRoot } from 'react-dom/client'
import '../../public/tesel/base.css'
import { svg } from '../../common/markup.ts'
import { confirmBox, folderBox, inputBox } from '../../tesel/editor/dialogs/boxes.ts'
import { ModalHost } from '../../tesel/editor/dialogs/modal-host.tsx'
import * as modals from '../../tesel/editor/dialogs/modal-store.ts'

/** The editor's pieces without the app around them, for tests and for looking at them. */
const pieces = { svg, confirmBox, folderBox, inputBox, ...modals }

declare global {
  var editor: typeof pieces
}
globalThis.editor = pieces

createRoot(document.getElementById('app')!).render(<ModalHost />)
