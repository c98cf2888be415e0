import { isPhone, pageZoom } from '../base/screen.ts'

interface Owner {
  hasChanges(): boolean
  requestClose(): void
}

/** On phones a dialog is a sheet: pulled down by its top edge it closes, or asks whether changes may be lost. */
export function swipeDownToClose(
  box: HTMLElement,
  backdrop: HTMLElement,
  owner: { readonly current: Owner },
): () => void {
  let pull: { from: number; since: number; height: number; distance: number; moving: boolean } | undefined
  let leaving: ReturnType<typeof setTimeout> | undefined

  function start(event: TouchEvent) {
    const from = event.touches[0]!.clientY
    const { top, height } = box.getBoundingClientRect()
    if (!isPhone() || event.touches.length > 1 || from - top > 40 * pageZoom()) return
    pull = { from, since: event.timeStamp, height: Math.max(1, height), distance: 0, moving: false }
    for (const part of [box, backdrop]) {
      part.style.animation = 'none'
      part.style.transition = 'none'
    }
  }

  function move(event: TouchEvent) {
    if (!pull) return
    const down = event.touches[0]!.clientY - pull.from
    pull.moving ||= down > 4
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
    const closes = distance! > 0.35 * height! || speed > 0.6
    if (closes && !owner.current.hasChanges()) {
      show(height! + 20, 0)
      leaving = setTimeout(() => owner.current.requestClose(), 180)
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
