import { createRoot } from 'react-dom/client'
import { refuseDroppedFiles } from '../common/dropped-files.ts'
import { ignoreHeldEnter } from '../common/held-enter.ts'
import { askForLastingStorage } from '../common/lasting-storage.ts'
import { native } from '../common/native.ts'
import { followPageZoom } from '../common/page-zoom.ts'
import { installStrayTapGuard } from '../common/stray-tap-guard.ts'
import { authService } from './accounts/sign-in/auth.ts'
import { App } from './app/app.tsx'
import { boot } from './app/boot.ts'
import { connectClub } from './club/base/connect.ts'
import { setupHoverEffects } from './shell/base/hover.ts'
import { followLostFocus } from './shell/base/lost-focus.ts'
import { zoomOnlyWhereMeasured } from './shell/base/screen.ts'
import { installSheetSwipe } from './shell/dialogs/sheet-swipe.ts'
import { installCorrector } from './shell/typing/corrector.ts'
import { installKeyboardBridge } from './shell/typing/keyboard-bridge.ts'

zoomOnlyWhereMeasured()
followLostFocus()
followPageZoom()
refuseDroppedFiles()
// Must come before the keyboard bridge, which moves to the next field at each Enter that it hears.
ignoreHeldEnter()
installKeyboardBridge()
installCorrector()
installSheetSwipe()
installStrayTapGuard()
setupHoverEffects({
  siempre: '.kn button, .kprof, .knt, .knmin',
  muestras: '.profile-field-colours button, .kfc button',
  sinEfecto: '.kprof, .kddx, .drx, .sct, .kset',
})
connectClub({
  keepCard(card) {
    const account = authService.current()
    if (account) authService.setClub(account.email, card)
  },
})

askForLastingStorage()
void boot()
createRoot(document.getElementById('app')!).render(<App />)
// The native shell's splash screen is hidden once the app has painted its own.
requestAnimationFrame(() => requestAnimationFrame(() => void native?.hideSplash().catch(() => {})))
