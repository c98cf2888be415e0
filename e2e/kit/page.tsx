import { createRoot } from 'react-dom/client'
import '../../public/base.css'
import { MemoryServer } from '../../planner/core/cloud/memory-client.ts'
import { bindUiOptions } from '../../planner/core/ui-options.ts'
import { installCorrector, setAutocorrect } from '../../planner/shell/corrector.ts'
import { setupHoverEffects } from '../../planner/shell/hover.ts'
import { installKeyboardBridge } from '../../planner/shell/keyboard-bridge.ts'
import { useMenuScrollLock } from '../../planner/shell/scroll-lock.ts'
import { installSheetSwipe } from '../../planner/shell/sheet-swipe.ts'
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

installKeyboardBridge()
installSheetSwipe()
installCorrector()
setupHoverEffects()
void bindUiOptions(new MemoryServer().device().store, 'data/users/u1/a_u1_plan')
setAutocorrect(true, () => [{ n: 'Juvenil A' }])
createRoot(document.getElementById('app')!).render(<Kit />)
