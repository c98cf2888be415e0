import { createRoot } from 'react-dom/client'
import { refuseDroppedFiles } from '../../common/dropped-files.ts'
import { ignoreHeldEnter } from '../../common/held-enter.ts'
import { native } from '../../common/native.ts'
import { followPageZoom } from '../../common/page-zoom.ts'
import { keepScrollOnLeavingField, pullPageDownAfterTyping } from '../../common/scroll-after-typing.ts'
import { phasesSource } from '../editor/overlays/phases-panel.tsx'
import { session } from '../model/session.ts'
import { BoardApp } from './board-app.tsx'
import { plannerPhases } from './embed/planner-phases.ts'
import { followSoftKeyboard } from './keyboard.ts'
import { libraryPhases } from './library/library-phases.ts'

phasesSource.read = session.embed ? plannerPhases : libraryPhases
followSoftKeyboard()
ignoreHeldEnter()
keepScrollOnLeavingField()
pullPageDownAfterTyping()
followPageZoom()
refuseDroppedFiles()
createRoot(document.getElementById('app')!).render(<BoardApp />)

// Hides the native shell's splash once the page's own is on the screen.
if (native)
  requestAnimationFrame(() => requestAnimationFrame(() => void native?.hideSplash().catch(() => {})))
