import { createRoot } from 'react-dom/client'
import '../../public/base.css'
import { installStrayTapGuard } from '../../common/stray-tap-guard.ts'
import { MemoryServer } from '../../planner/core/cloud/memory-client.ts'
import { bindUiOptions } from '../../planner/core/lists/ui-options.ts'
import { setupHoverEffects } from '../../planner/shell/base/hover.ts'
import { zoomOnlyWhereMeasured } from '../../planner/shell/base/screen.ts'
import { useMenuScrollLock } from '../../planner/shell/base/scroll-lock.ts'
import { installSheetSwipe } from '../../planner/shell/dialogs/sheet-swipe.ts'
import { installCorrector, setAutocorrect } from '../../planner/shell/typing/corrector.ts'
import { installKeyboardBridge } from '../../planner/shell/typing/keyboard-bridge.ts'
import './page.css'
import { Controls } from './controls.tsx'
import { Layers } from './layers.tsx'

/** Every control in every state, to look at in light and dark, and to test. */
function Kit() {
  useMenuScrollLock()
  return (
    <main>
      <Controls />
      <Layers />
    </main>
  )
}

zoomOnlyWhereMeasured()
installKeyboardBridge()
installSheetSwipe()
installStrayTapGuard()
installCorrector()
setupHoverEffects()
void bindUiOptions(new MemoryServer().device().store, 'data/users/u1/a_u1_plan')
setAutocorrect(true, () => [{ n: 'Juvenil A' }])
createRoot(document.getElementById('app')!).render(<Kit />)
