import { isPhone, pageZoom } from '../base/screen.ts'

interface Owner {
  hasChanges(): boolean
  requestClose(): void
}

/** How a sheet answers a finger. */
interface SwipeRule {
  /** Whether a touch `depth` pixels below the sheet's top edge may pull it. */
  grabs(depth: number): boolean
  /** Pixels that the finger travels before the sheet follows. */
  readonly slack: number
  /** The sheet closes if it is pulled down by more than this share of its height. */
  readonly share: number
  readonly closesAfterMs: number
}

const BY_TOP_EDGE: SwipeRule = {
  grabs: depth => isPhone() && depth <= 40 * pageZoom(),
  slack: 4,
  share: 0.35,
  closesAfterMs: 180,
}

/** On phones a dialog is a sheet. Pulling its top edge down closes it, after a question if changes would be lost. */
export function swipeDownToClose(
  box: HTMLElement,
  backdrop: HTMLElement,
  owner: { readonly current: Owner },
  rule = BY_TOP_EDGE,
): () => void {
  let pull: { from: number; since: number; height: number; distance: number; moving: boolean } | undefined
  let leaving: ReturnType<typeof setTimeout> | undefined

  function start(event: TouchEvent) {
    if (event.touches.length > 1) return
    // The end of the last touch may never have arrived: the box is still where that finger left it.
    if (pull) box.style.transform = backdrop.style.backgroundColor = ''
    pull = undefined
    const from = event.touches[0]!.clientY
    const { top, height } = box.getBoundingClientRect()
    if (!rule.grabs(from - top)) return
    pull = { from, since: event.timeStamp, height: Math.max(1, height), distance: 0, moving: false }
    for (const part of [box, backdrop]) {
      part.style.animation = 'none'
      part.style.transition = 'none'
    }
  }

  function move(event: TouchEvent) {
    if (!pull) return
    const down = event.touches[0]!.clientY - pull.from
    pull.moving ||= down > rule.slack
    if (!pull.moving) return
    event.preventDefault()
    pull.distance = Math.max(0, down)
    show(pull.distance, 0.5 * Math.max(0, 1 - pull.distance / pull.height))
  }

  function end(event: TouchEvent) {
    const { moving, distance, height, since } = pull ?? {}
    pull = undefined
    if (!moving) return
    box.style.transition = 'transform .2s'
    backdrop.style.transition = 'background-color .2s'
    const speed = distance! / Math.max(1, event.timeStamp - since!)
    const closes = distance! > rule.share * height! || speed > 0.6
    if (closes && !owner.current.hasChanges()) {
      show(height! + 20, 0)
      leaving = setTimeout(() => owner.current.requestClose(), rule.closesAfterMs)
      return
    }
    box.style.transform = backdrop.style.backgroundColor = ''
    if (closes) owner.current.requestClose()
  }

  function show(distance: number, darkness: number) {
    box.style.transform = `translateY(${distance / pageZoom()}px)`
    backdrop.style.backgroundColor = `rgb(0 0 0 / ${darkness})`
  }

  box.addEventListener('touchstart', start, { passive: true })
  box.addEventListener('touchmove', move, { passive: false })
  box.addEventListener('touchend', end)
  box.addEventListener('touchcancel', end)
  return () => {
    clearTimeout(leaving)
    box.removeEventListener('touchstart', start)
    box.removeEventListener('touchmove', move)
    box.removeEventListener('touchend', end)
    box.removeEventListener('touchcancel', end)
  }
}
