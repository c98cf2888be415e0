import './bottom-sheet.css'
import { svg } from '../../common/markup.ts'
import { keepTabInside } from '../../common/tab-order.ts'
import { closeBottomSheet } from '../engine/commands.ts'
import { editor } from '../engine/state.ts'
import { element, listenForCommands, onPressBeside, part, write } from './dom.ts'
import { exportSheet } from './export-sheet.ts'
import { moreSheet } from './more-sheet.ts'
import { pullDown } from './pull-down.ts'
import { stageBox } from './stage-box.ts'
import { showToastsIn } from './toast.ts'

/** The panel at the window's bottom. `editor.bottomSheet` says what it shows: more options, or the export of a picture. */
export const bottomSheet = element(
  svg`<section class="sheet" role="dialog" aria-labelledby="sheet-title" tabindex="-1" hidden>
<div class="sheet-head"><button type="button" class="grab" aria-label="Arrastra hacia abajo para cerrar"></button><h2 id="sheet-title"></h2></div>
<div class="sheet-body"></div></section>`,
)

const title = part(bottomSheet, 'h2')
const body = part(bottomSheet, '.sheet-body')
/** What had the focus before the sheet took it. */
let before: Element | null = null

export function renderBottomSheet(): void {
  const { bottomSheet: sheet } = editor
  if (!sheet) {
    hide()
    return
  }
  const content = sheet === 'mas' ? moreSheet : exportSheet
  title.textContent = content.title
  if (write(body, content.body())) body.scrollTop = 0
  if (content === exportSheet) exportSheet.follow(body)
  if (!bottomSheet.hidden) return
  before = document.activeElement
  bottomSheet.hidden = false
  showToastsIn(bottomSheet)
  bottomSheet.focus({ preventScroll: true })
}

function hide(): void {
  if (bottomSheet.hidden) return
  const hadFocus = bottomSheet.contains(document.activeElement)
  bottomSheet.hidden = true
  showToastsIn(stageBox)
  if (hadFocus) (before as HTMLElement | null)?.focus({ preventScroll: true })
}

listenForCommands(bottomSheet, { ...moreSheet.run, ...exportSheet.run })

bottomSheet.addEventListener('keydown', event => {
  if (event.key === 'Escape') closeBottomSheet()
  else keepTabInside(event)
})
// Only for clicks by keyboard, whose `detail` is 0: `pullDown` handles presses by mouse or finger.
part(bottomSheet, '.grab').addEventListener('click', event => {
  if (!event.detail) closeBottomSheet()
})

pullDown({
  sheet: bottomSheet,
  from: pressed => !!pressed.closest('.sheet-head'),
  // The sheet closes after a long pull, after a shorter quick one, and after a tap on its handle.
  closes: ({ distance, speed, duration, from }) =>
    distance > 70 ||
    (distance > 24 && speed > 0.5) ||
    (distance < 6 && duration < 300 && !!from.closest('.grab')),
  close: closeBottomSheet,
})

onPressBeside('.sheet, dialog, .toast, .selection-menu, [data-do=more]', closeBottomSheet)
