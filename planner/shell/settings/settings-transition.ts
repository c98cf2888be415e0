import { useLayoutEffect } from 'react'
import './settings-transition.css'
import type { View } from '../../core/profile/context.ts'
import { isPhone, pageZoom, prefersReducedMotion } from '../base/screen.ts'

/** Whether a view is a settings page with the special look: the bar and the heading stand on the accent colour. */
function isConfigView(view: View): boolean {
  return view.startsWith('set') && view !== 'setaj' && view !== 'setteams'
}

interface AccentBlock {
  top: number
  left: number
  width: number
  height: number
  title: string
}

let wasConfig: boolean | undefined
let lastBlock: AccentBlock | undefined

/** Gives the page the look of the settings while it shows them, with an animation on the way in and out. */
export function useSettingsTransition(view: View): void {
  const isConfig = isConfigView(view)

  // biome-ignore lint/correctness/useExhaustiveDependencies: each page of the settings has its own title to remember
  useLayoutEffect(() => {
    const moves = !prefersReducedMotion()
    document.body.classList.toggle('kcfg', isConfig)
    if (wasConfig && !isConfig && lastBlock && moves) fadeOut(lastBlock)
    const parts = isConfig && frameParts()
    if (parts) {
      lastBlock = measure(parts)
      if (wasConfig === false && moves) comeIn(parts)
    }
    wasConfig = isConfig
  }, [view, isConfig])

  useLayoutEffect(() => () => document.body.classList.remove('kcfg'), [])
}

interface FrameParts {
  bar: HTMLElement
  logo: HTMLElement | null
  main: HTMLElement
  /** The strip between heading and content. */
  edge: HTMLElement
}

function frameParts(): FrameParts | undefined {
  const bar = document.querySelector<HTMLElement>('.kd > .kt')
  const main = document.querySelector<HTMLElement>('.kd > .km')
  const edge = main?.querySelector<HTMLElement>(':scope > .kceja')
  const logo = isPhone() ? document.querySelector<HTMLElement>('.kd > .kt .club-logo') : null
  return bar && main && edge ? { bar, logo, main, edge } : undefined
}

function measure({ bar, logo, main, edge }: FrameParts): AccentBlock {
  const zoom = pageZoom()
  const box = bar.getBoundingClientRect()
  const top = Math.max(0, (logo ?? bar).getBoundingClientRect().top)
  const heading = edge.getBoundingClientRect().top - main.getBoundingClientRect().top
  const titles = main.querySelectorAll<HTMLElement>(':scope > h2.kh, :scope > .kcab h2, :scope > .kchead h2')
  const title = [...titles].find(found => found.getClientRects().length > 0)
  return {
    top: top / zoom,
    left: box.left / zoom,
    width: box.width / zoom,
    height: Math.max(0, box.bottom - top + heading) / zoom,
    title: title?.textContent || 'Configuración',
  }
}

function fadeOut({ top, left, width, height, title }: AccentBlock) {
  const ghost = document.createElement('div')
  ghost.className = 'settings-ghost'
  ghost.ariaHidden = 'true'
  ghost.textContent = title
  Object.assign(ghost.style, {
    top: `${top}px`,
    left: `${left}px`,
    width: `${width}px`,
    height: `${height + 24}px`,
  })
  document.body.append(ghost)
  ghost.animate({ opacity: [1, 0] }, { duration: 260, easing: 'ease-out' }).onfinish = () => ghost.remove()
}

const EASE_OUT_CURVE = 'cubic-bezier(.2,.8,.2,1)'

/** The accent comes down over the page while the content rises into its place. */
function comeIn({ bar, logo, main, edge }: FrameParts) {
  const reveal = (part: Element, duration: number, delay: number, easing: string) =>
    part.animate(
      { clipPath: ['inset(0 0 100%)', 'inset(0)'] },
      { duration, delay, easing, fill: 'backwards' },
    )
  if (logo) reveal(logo, 90, 0, 'ease-in')
  reveal(bar, 130, logo ? 60 : 0, 'ease-in')

  const children = [...main.children]
  const edgeAt = children.indexOf(edge)
  for (const part of children.slice(0, edgeAt)) reveal(part, 160, 110, 'ease-out')
  for (const part of children.slice(edgeAt))
    part.animate(
      [
        { opacity: 0, transform: 'translateY(44px)', pointerEvents: 'none' },
        // Until the rows are near their place a quick thumb would hit the wrong one.
        { offset: 0.8, pointerEvents: 'none' },
        { opacity: 1, transform: 'none', pointerEvents: 'auto' },
      ],
      { duration: 300, delay: 120, easing: EASE_OUT_CURVE, fill: 'backwards' },
    )
}
