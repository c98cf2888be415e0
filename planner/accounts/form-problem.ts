import type { Task } from '../shell/base/use-task.ts'

/** Why a form cannot be sent. */
export interface FormProblem {
  /** The words for the form's error line. */
  readonly text: string
  /** The `name` of the field at fault. */
  readonly field?: string
}

/** Shows the problem's text, and moves the focus to the field at fault, which may be out of view. */
export function showProblem(form: HTMLFormElement, task: Task, { text, field }: FormProblem): void {
  if (field) form.querySelector<HTMLElement>(`[name=${field}]`)?.focus()
  task.setError(text)
}
