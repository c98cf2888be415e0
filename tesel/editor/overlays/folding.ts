import { bumpRev } from '../../model/ui-store.ts'

/** Panels over the stage fold into a button in place; these show where they went. */

/** Slides out to the left, changes, and slides back in. */
export async function slideAndFold(panel: HTMLElement, fold: () => void): Promise<void> {
  if (isStill()) return change(fold)
  await panel.animate({ opacity: 0, translate: '-40px' }, { duration: 160, easing: 'ease-in' }).finished
  change(fold)
  panel.animate({ opacity: [0, 1], translate: ['-30px', '0px'] }, { duration: 200, easing: 'ease-out' })
}

export function fadeAndFold(panel: HTMLElement, fold: () => void): void {
  change(fold)
  if (!isStill()) panel.animate({ opacity: [0.4, 1] }, 160)
}

function change(fold: () => void): void {
  fold()
  bumpRev()
}

function isStill(): boolean {
  return matchMedia('(prefers-reduced-motion: reduce)').matches
}
