import { useEffect, useLayoutEffect, useState } from 'react'
import { useCalendarStore } from '../../core/agenda/calendar-store.ts'
import { useExerciseStore } from '../../core/exercises/exercise-store.ts'
import { useFolderStore } from '../../core/folders/folder-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { askForLength } from './page-length.ts'
import { ScrollStack } from './scroll-stack.ts'
import { isListView } from './views.ts'

/** Brings back how far a list was scrolled when the user returns to it. The app's root draws it once. */
export function ScrollMemory() {
  const { phase, prof, datap, view } = useApp()
  const key = usePageKey()
  const who = [phase, prof?.id, datap?.id].join('|')
  const [page] = useState(() => new PageScroll())

  useEffect(() => page.watch(), [page])
  useLayoutEffect(() => page.enter({ who, key, view }), [page, who, key, view])
  return null
}

/** Names what the page shows: the view, and the folder, tab or team open in it. Each has its own scroll position. */
function usePageKey(): string {
  const { view } = useApp()
  const folder = useFolderStore(state => state.fo)
  const favouritesTab = useFolderStore(state => state.favt)
  const mode = useCalendarStore(state => state.cv)
  const team = useCalendarStore(state => state.ct)
  const picksSession = useCalendarStore(state => !!state.cpick) && view === 'dash'
  // While an exercise is being picked for the session, the library takes the place of its editor.
  const picksExercise = useExerciseStore(state => !!state.xpick) && view === 'edit'

  const shown = picksExercise ? 'exlist' : view
  const parts: string[] = [shown]
  if (shown === 'favs') parts.push(favouritesTab)
  if (folder && isListView(shown)) parts.push(folder.w, folder.id)
  if (shown === 'cal') parts.push(mode, team)
  if (picksSession || picksExercise) parts.push('elegir')
  return parts.join('|')
}

/** Makes the next page open at its top, even if its scroll position is remembered. */
export function openAfresh(): void {
  navigatedAt = Date.now()
}

let navigatedAt = 0

const NAVIGATION = '.kn, .knpop'

class PageScroll {
  private readonly stack = new ScrollStack()
  private y = 0
  private stopTrying: (() => void) | undefined

  enter(page: Parameters<ScrollStack['enter']>[0]): void {
    // The navigation opens a page some time after the tap, as it first waits for a second tap (`tapOrDoubleTap`).
    const byNavigation = Date.now() - navigatedAt < 700
    const target = this.stack.enter(page, this.y, byNavigation)
    if (target === undefined) return
    navigatedAt = 0
    this.scrollTo(target)
  }

  watch(): () => void {
    window.history.scrollRestoration = 'manual'
    const scroll = () => {
      this.y = window.scrollY
    }
    const click = (event: Event) => {
      navigatedAt = (event.target as Element).closest(NAVIGATION) ? Date.now() : 0
    }
    window.addEventListener('scroll', scroll, { passive: true })
    document.addEventListener('click', click, true)
    return () => {
      this.stopTrying?.()
      window.removeEventListener('scroll', scroll)
      document.removeEventListener('click', click, true)
    }
  }

  private scrollTo(target: number): void {
    this.stopTrying?.()
    const jump = () => {
      window.scrollTo({ top: target, behavior: 'instant' })
      this.y = target
    }
    jump()
    if (target) {
      askForLength(target)
      // When the microtask runs, the list has grown, but nothing has been painted yet.
      queueMicrotask(jump)
    }
    // The top is there at once: one more jump is enough, in case the new page has scrolled by itself meanwhile.
    const again = target ? undefined : setTimeout(jump, 60)
    // On a slow phone, content arrives after seconds. Until then the page is too short: scroll again whenever it grows.
    const growth = new ResizeObserver(() => {
      if (Math.abs(window.scrollY - target) <= 2) this.stopTrying?.()
      else jump()
    })
    if (target) growth.observe(document.body)
    // As soon as the user touches the page, this no longer moves it.
    const listening = new AbortController()
    const stop = () => {
      clearTimeout(again)
      growth.disconnect()
      listening.abort()
      this.stopTrying = undefined
    }
    for (const type of ['touchstart', 'wheel', 'keydown', 'mousedown'])
      window.addEventListener(type, stop, { capture: true, passive: true, signal: listening.signal })
    this.stopTrying = stop
  }
}
