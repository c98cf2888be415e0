import './question.css'
import { svg } from '../../common/markup.ts'
import { button } from './controls.ts'
import { element, showDialog, write } from './dom.ts'

/** A choice: its label, what it does, and whether it is the accented one. */
type Choice = readonly [label: string, action?: (() => void) | null, look?: 'pri']

const dialog = element<HTMLDialogElement>(
  svg`<dialog class="question" aria-labelledby="question-title"></dialog>`,
)

let choices: readonly Choice[] = []
dialog.addEventListener('click', ({ target }) => {
  const chosen = (target as Element).closest<HTMLElement>('[data-do]')
  // The dialog fills the window: what is pressed outside its card is the dialog itself.
  if (target !== dialog && !chosen) return
  dialog.close()
  if (chosen) choices[Number(chosen.dataset.do)]?.[1]?.()
})

/** Asks a question in front of everything else. Escape, or a press beside the question, closes it without an answer. */
export function ask(title: string, text: string, answers: readonly Choice[]): void {
  choices = answers
  write(
    dialog,
    svg`<div class="question-card"><h2 id="question-title">${title}</h2><p>${text}</p>
${answers.map(([label, action, look], i) => button(String(i), label, { look: look ? 'main' : action ? '' : 'ghost' }))}</div>`,
  )
  showDialog(dialog)
}
