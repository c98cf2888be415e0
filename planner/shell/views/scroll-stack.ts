import { isEditorView, type View } from '../../core/profile/context.ts'

export interface ShownPage {
  /** Who uses the app, and whose data are shown. */
  readonly who: string
  readonly key: string
  readonly view: View
}

const LIMIT = 40

/** Remembers how far each visited page was scrolled, so that going back shows it as it was. */
export class ScrollStack {
  private last: ShownPage | undefined
  private trail: { key: string; y: number }[] = []

  /**
   * Call this when another page is shown; `y` is how far the last one was scrolled. Returns how far to scroll the new one,
   * or `undefined` to leave it as it is. A page chosen in the navigation opens at its top, and so do an editor and every
   * page after a change of profile.
   */
  enter(page: ShownPage, y: number, byNavigation: boolean): number | undefined {
    const { last } = this
    this.last = page
    if (last?.who !== page.who) {
      this.trail = []
      return 0
    }
    if (last.key === page.key) return

    const isEditor = isEditorView(page.view)
    if (byNavigation && !isEditor) this.trail = this.trail.filter(({ key }) => !isEditorView(key as View))
    const knownIndex = this.trail.findLastIndex(({ key }) => key === page.key)
    // An editor opens at its top, except after its settings, or after the library where an exercise was picked for it.
    const returns = !isEditor || last.view === page.view || last.view === 'setaj'
    if (knownIndex >= 0 && returns && !byNavigation) {
      const found = this.trail[knownIndex]!.y
      this.trail.length = knownIndex
      return found
    }
    this.trail = [...this.trail.filter((_, at) => at !== knownIndex), { key: last.key, y }].slice(-LIMIT)
    return 0
  }
}
