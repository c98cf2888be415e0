import { type RefObject, useLayoutEffect } from 'react'
import { clamp } from '../../../common/clamp.ts'
import { isOutside } from '../base/outside-press.ts'
import { isCoarse, isPhone, pageZoom } from '../base/screen.ts'
import { useLatest } from '../base/use-latest.ts'

interface Placement {
  boton?: string
  menu?: string
  /** The edge that the menu shares with its button. */
  align?: 'left' | 'right'
}

/**
 * While `open`, places a menu by its button; the selectors `boton` and `menu` find both in the container. Calls `onClose`
 * when the page scrolls or is pressed elsewhere. On phones the menu is a sheet at the bottom edge: the styles place it, and
 * it stays open when the page scrolls.
 */
export function useDropdownPlacement(
  open: boolean,
  container: RefObject<HTMLElement | null>,
  onClose: () => void,
  { boton = '.kq>button', menu = '.cfgp', align = 'left' }: Placement = {},
): void {
  const close = useLatest(onClose)
  useLayoutEffect(() => {
    const button = open && container.current?.querySelector(boton)
    const panel =
      open &&
      (container.current?.querySelector<HTMLElement>(menu) ??
        document.querySelector<HTMLElement>(`body > .kc > .kq > ${menu}`))
    if (!button || !panel) return

    const place = () => {
      if (isPhone()) {
        // The menu may have been placed before the phone was turned.
        panel.style.left = panel.style.top = ''
        return
      }
      // Another device may have deleted the card with the button: a menu that has been placed stays where it is.
      if (!button.isConnected && panel.style.left) return
      const zoom = pageZoom()
      const box = button.getBoundingClientRect()
      const width = panel.offsetWidth * zoom
      const { left, top } = placeBeside(
        { left: align === 'left' ? box.left : box.right - width, top: box.top, bottom: box.bottom },
        { width, height: panel.offsetHeight * zoom },
        { width: window.innerWidth, height: window.innerHeight },
        container.current!.closest('main')?.getBoundingClientRect(),
      )
      panel.style.left = `${left / zoom}px`
      panel.style.top = `${top / zoom}px`
    }
    place()
    const sizes = new ResizeObserver(place)
    sizes.observe(panel)
    sizes.observe(document.documentElement)

    const scroll = (event: Event) => {
      // To show the field that is being written, iPhones and iPads scroll the page themselves.
      const isWritten = isCoarse() && !!panel.querySelector('input')
      if (!isPhone() && !isWritten && !panel.contains(event.target as Node)) close.current()
    }
    const press = (event: Event) => {
      // The popover's backdrop closes the menu itself, and keeps the tap from what lies below.
      const onBackdrop = (event.target as Element).matches?.('.cfgbg')
      if (!onBackdrop && isOutside(event, panel, button)) close.current()
    }
    // Listens from the next frame on: until then, the event of a scroll from before the menu opened may still come.
    const frame = requestAnimationFrame(() => window.addEventListener('scroll', scroll, true))
    window.addEventListener('pointerdown', press, true)
    return () => {
      sizes.disconnect()
      cancelAnimationFrame(frame)
      window.removeEventListener('scroll', scroll, true)
      window.removeEventListener('pointerdown', press, true)
    }
  }, [open, container, close, boton, menu, align])
}

interface Box {
  left: number
  top: number
  bottom: number
}

interface Size {
  width: number
  height: number
}

/** Below the button, or above it where there is no room; inside the screen and the main area. */
function placeBeside(
  button: Box,
  menu: Size,
  screen: Size,
  area: { left: number; top: number } = { left: 0, top: 0 },
): { left: number; top: number } {
  const leftmost = Math.max(8, area.left + 8)
  const topmost = Math.max(8, area.top + 8)
  const lowest = screen.height - 8 - menu.height
  const above = Math.max(topmost, button.top - 6 - menu.height)
  return {
    left: clamp(button.left, leftmost, screen.width - 8 - menu.width),
    top: button.bottom + 6 <= lowest ? button.bottom + 6 : Math.max(8, Math.min(above, lowest)),
  }
}
