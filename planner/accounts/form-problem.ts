/** Why a form cannot be sent. */
export interface FormProblem {
  /** The words for the form's error line. */
  readonly text: string
  /** The name of the field that they are about. */
  readonly field?: string
}

/** Leads to the field at fault, which may be out of view. */
export function focusProblem(form: HTMLFormElement, { field }: FormProblem): void {
  if (field) form.querySelector<HTMLElement>(`[name=${field}]`)?.focus()
}
