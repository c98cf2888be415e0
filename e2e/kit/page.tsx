import { createRoot } from 'react-dom/client'
import '../../public/base.css'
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
setAutocorrect(true, () => [{ n: 'Juvenil A' }])
createRoot(document.getElementById('app')!).render(<Kit />)
