import { native } from '../../../common/native.ts'
import { onUserAction } from '../../../common/user-action.ts'

/**
 * The browser's back, the hardware back key and Escape all close the newest open thing, such as a dialog or a menu. If
 * nothing is open, back acts on the app as a whole.
 */
export class BackStack {
  private readonly open: { close: () => void }[] = []
  private root: { step: () => void; home: () => boolean } | undefined
  private rootArmed = false
  /**
   * The history's entries are numbered by `kl`. This is the lowest number reached since the page was loaded; after a reload
   * it may not be 0.
   */
  private base: number
  /** How many entries above `base` the browser stands. */
  private depth = 0
  /** How many entries there are above `base`; those above `depth` lie ahead of the browser. */
  private top = 0
  /** Nobody has pressed anything in the page since it was opened, or since the last back. */
  private untouched = true
  /** Set from a call of `history.go` until the browser has moved; there is no second call meanwhile. */
  private moving: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly history: Pick<History, 'state' | 'pushState' | 'go'>) {
    this.base = this.entryNumber()
  }

  /** Registers what back closes next. The returned function removes it again, however it was closed. */
  push(close: () => void): () => void {
    const entry = { close }
    this.open.push(entry)
    this.settle()
    return () => {
      const place = this.open.indexOf(entry)
      if (place < 0) return
      this.open.splice(place, 1)
      this.settle()
    }
  }

  /** Runs the close function of the newest open thing, which stays registered until its owner removes it. */
  closeNewest(): boolean {
    const newest = this.open.at(-1)
    newest?.close()
    return !!newest
  }

  /** `step` is what back does with nothing open; where `home` is true, back leaves the app instead. */
  registerRoot(step: () => void, home: () => boolean): () => void {
    const root = { step, home }
    this.root = root
    this.rearmRoot()
    return () => {
      if (this.root === root) this.root = undefined
    }
  }

  /** Call this when another view is shown: whether back leaves the app depends on the view. */
  rearmRoot(): void {
    if (!this.root) return
    this.rootArmed = !this.root.home()
    this.settle()
  }

  /** The browser has moved in its history. */
  moved(): void {
    this.base = Math.min(this.base, this.entryNumber())
    this.depth = this.entryNumber() - this.base
    const isBack = this.moving === undefined
    clearTimeout(this.moving)
    this.moving = undefined
    if (isBack) {
      this.untouched = true
      this.back()
    }
    this.settle()
  }

  /** The user has pressed something in the page. */
  touched(): void {
    this.untouched = false
    this.settle()
  }

  private back(): void {
    const newest = this.open.pop()
    if (newest) newest.close()
    else if (this.rootArmed) {
      this.rootArmed = false
      this.root?.step()
      this.rearmRoot()
    }
  }

  /**
   * Gives the history an entry for each thing that back can do. While a move is on its way nothing is added: the browser
   * would take the new entry away in place of the old one, and the next back would leave the app.
   */
  private settle(): void {
    if (this.moving !== undefined) return
    // If a page adds entries before the user has pressed anything in it, browsers skip them when going back, and leave the
    // app; Safari does so even if the user presses something later. So after a back none is added, but `move` goes forward
    // to the entry just left: that is enough to notice the next back.
    if (!this.untouched)
      while (this.depth < this.wanted()) {
        this.history.pushState({ kl: this.base + ++this.depth }, '')
        this.top = this.depth
      }
    // Not at once: if one layer closes and another opens in the same step, the new one takes over the history entry.
    if (this.depth !== this.wanted()) queueMicrotask(() => this.move())
  }

  private move(): void {
    const steps = Math.min(this.wanted(), this.top) - this.depth
    if (!steps || this.moving !== undefined) return
    this.moving = setTimeout(() => this.moved(), MOVE_LIMIT_MS)
    this.history.go(steps)
  }

  private wanted(): number {
    return this.open.length + (this.rootArmed ? 1 : 0)
  }

  private entryNumber(): number {
    return (this.history.state as { kl?: number } | null)?.kl ?? 0
  }
}

// How long to wait for a move. Frames share the page's history: if `history.go` moves only a frame, the page gets no event.
const MOVE_LIMIT_MS = 3000

const stack = typeof window === 'undefined' ? undefined : install(new BackStack(window.history))

export const pushBackStep = (close: () => void): (() => void) => stack?.push(close) ?? doNothing

/** For the browser only: in the native shell the hardware key's own handler does this. */
export function registerRootBack(step: () => void, home: () => boolean): () => void {
  return (!native && stack?.registerRoot(step, home)) || doNothing
}

export const rearmRootBack = (): void => stack?.rearmRoot()

/** The hardware back key closes the newest open thing or, if nothing is open, calls `rootHandler`. */
export function onNativeBack(rootHandler: () => void): () => void {
  return native?.onBackKey(() => stack?.closeNewest() || rootHandler()) ?? doNothing
}

function doNothing() {}

function install(backStack: BackStack): BackStack {
  const page = window as { __velmarBack?: AbortController } & Window
  // A second copy of this module in the same page takes over from the first.
  page.__velmarBack?.abort()
  page.__velmarBack = new AbortController()
  const { signal } = page.__velmarBack
  page.addEventListener('popstate', () => backStack.moved(), { signal })
  onUserAction(() => backStack.touched(), signal)
  const closeByKey = (event: KeyboardEvent) => {
    // A key held down repeats itself: it closes one thing, not everything.
    if (event.key === 'Escape' && !event.repeat && backStack.closeNewest()) event.preventDefault()
  }
  page.addEventListener('keydown', closeByKey, { signal })
  return backStack
}
