import './app.css'
import { refuseDroppedFiles } from '../../common/dropped-files.ts'
import { ignoreHeldEnter } from '../../common/held-enter.ts'
import { askForLastingStorage } from '../../common/lasting-storage.ts'
import { svg } from '../../common/markup.ts'
import { followPageZoom } from '../../common/page-zoom.ts'
import { keepScrollOnLeavingField, pullPageDownAfterTyping } from '../../common/scroll-after-typing.ts'
import { installStrayTapGuard } from '../../common/stray-tap-guard.ts'
import { refresh } from '../engine/commands.ts'
import { mountStage } from '../engine/mount.ts'
import { EMBED, editor, flushDraft, hooks } from '../engine/state.ts'
import { goBack, listenToBack } from './back.ts'
import { bottomSheet, renderBottomSheet } from './bottom-sheet.ts'
import { element, part } from './dom.ts'
import { openDraft } from './draft.ts'
import { closeFrame, followPlannerTheme, listenToPlanner } from './embed.ts'
import { header, showHeader } from './header.ts'
import { placeText } from './inline-text.ts'
import { closeLibrary, library, openLibrary, renewLibrary } from './library.ts'
import { dragMaterialFrom } from './material-drag.ts'
import { openOwnSheets } from './own-sheets.ts'
import { panel, showPanel, tiles } from './panel.ts'
import { showPoseStrip } from './pose-strip.ts'
import { markSaved, markUnsaved, screens, showHome } from './screens.ts'
import { menuCard, showMenu } from './selection-menu.ts'
import { showView, stageBox } from './stage-box.ts'
import { toast } from './toast.ts'
import { coveredByTools, showToolbar, toolbar } from './toolbar.ts'
import { finishPen, listenForDoubleTap, toolDown } from './tools.ts'
import { photoBar } from './tracing-photo.ts'
import { showViews, viewPopover } from './view-popover.ts'

/** Puts the page together: the editor, and in front of it the library, which is always shown first. */
if (EMBED) followPlannerTheme()
followPageZoom()
refuseDroppedFiles()
askForLastingStorage()

stageBox.append(photoBar, menuCard, toolbar, viewPopover)
const editorPage = element(
  svg`<div class="editor"><main><h1 class="visually-hidden">Editor de láminas</h1></main></div>`,
)
part(editorPage, 'main').append(stageBox, panel)
editorPage.prepend(header)
editorPage.append(bottomSheet)
document.getElementById('app')!.append(editorPage, library)

Object.assign(hooks, {
  toast,
  renderBottomSheet,
  toolDown,
  finishPen,
  covered: coveredByTools,
  afterRender() {
    showHeader()
    showView()
    showPoseStrip()
    showPanel()
    showToolbar()
    showViews()
    showMenu()
    placeText()
    if (editor.bottomSheet) renderBottomSheet()
  },
} satisfies typeof hooks)

screens.onHome = () => {
  // Nothing behind the library can be reached with the keyboard.
  editorPage.inert = true
  openLibrary()
}
screens.onEditor = () => {
  editorPage.inert = false
  closeLibrary()
}

installStrayTapGuard()
ignoreHeldEnter()
keepScrollOnLeavingField()
pullPageDownAfterTyping()
mountStage(part<SVGSVGElement>(stageBox, 'svg'), stageBox)
listenForDoubleTap()
// Chromium drops some of what a page writes in its last moment, so the draft is also saved at the earlier event.
window.addEventListener('beforeunload', flushDraft)
window.addEventListener('pagehide', flushDraft)
dragMaterialFrom(tiles)
// The sheet that the editor starts with doesn't count as unsaved.
markSaved()
void openEditor()

/** A function, since a top-level `await` would keep the bundler from joining the small files of all three apps. */
async function openEditor() {
  const opening = openOwnSheets(renewLibrary)
  // Inside the planner, the sheet comes from the planner, so there is no need to wait for the device.
  const unsaved = EMBED ? undefined : await opening.then(openDraft)
  refresh()
  if (unsaved) markUnsaved(unsaved.madeFrom, unsaved.isGivenUp)
  else markSaved()
  showHome()
  if (EMBED) listenToPlanner(() => goBack(closeFrame))
  else listenToBack()
}
