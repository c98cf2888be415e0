import './header.css'
import { svg } from '../../common/markup.ts'
import { closeBottomSheet, redo, undo } from '../engine/commands.ts'
import { editor, hooks, saveDraft } from '../engine/state.ts'
import { button, iconButton } from './controls.ts'
import { element, listenForCommands, part } from './dom.ts'
import { icon } from './icons.ts'
import { save } from './save.ts'
import { goHome, screens } from './screens.ts'

export const header = element(svg`<header class="header">
${iconButton('home', 'chevron-left', 'Volver a la lista')}
<input class="sheet-name" placeholder="Nombre" aria-label="Nombre de la lámina" autocomplete="off" enterkeyhint="done">
${iconButton('undo', 'arrow-back-up', 'Deshacer')}${iconButton('redo', 'arrow-forward-up', 'Rehacer')}
${button('save', svg`${icon('device-floppy')}<span>Guardar</span>`, {
  look: 'main',
  more: svg` aria-label="Guardar"`,
})}
${iconButton('more', 'dots', 'Más opciones')}</header>`)

const name = part<HTMLInputElement>(header, 'input')
const [undoButton, redoButton, saveButton] = ['undo', 'redo', 'save'].map(run =>
  part<HTMLButtonElement>(header, `[data-do=${run}]`),
) as [HTMLButtonElement, HTMLButtonElement, HTMLButtonElement]

listenForCommands(header, {
  home: goHome,
  undo,
  redo,
  save: () => void save(name, saveButton),
  more() {
    if (editor.bottomSheet === 'mas') closeBottomSheet()
    else {
      editor.bottomSheet = 'mas'
      hooks.renderBottomSheet()
    }
  },
})

name.addEventListener('input', () => {
  editor.ex.nombre = name.value
  editor.ex.sample = false
  hooks.afterRender()
  saveDraft()
})
name.addEventListener('keydown', event => {
  if (event.key === 'Enter') name.blur()
})

// Ctrl+Z undoes changes of the sheet. The browser's own undo would change the typed name, wherever the focus is.
document.addEventListener('keydown', event => {
  const { ctrlKey, metaKey, shiftKey, target } = event
  const key = event.key.toLowerCase()
  if (!(ctrlKey || metaKey) || (key !== 'z' && key !== 'y')) return
  if (screens.home || (target as Element).closest('input, dialog')) return
  event.preventDefault()
  // Not during a drag, which would go on in the restored sheet and change it without an undo step.
  if (editor.drag) return
  if (key === 'y' || shiftKey) redo()
  else undo()
})

/** Shows the sheet's name, and whether there is anything to undo or redo. */
export function showHeader(): void {
  const { ex, hist, fut } = editor
  if (name.value !== ex.nombre) name.value = ex.nombre
  undoButton.disabled = !hist.length
  redoButton.disabled = !fut.length
}
