import { type KeyboardEvent, memo, type PointerEvent, useEffect, useLayoutEffect, useRef } from 'react'
import { clamp } from '../../../common/clamp.ts'
import { findItem } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import { useRev } from '../../model/ui-store.ts'
import { tapSlack } from '../canvas/gesture.ts'
import { stageLayer } from '../canvas/stage-layers.ts'
import { collapseTray } from '../canvas/tool-state.ts'
import { runMenuAction } from '../commands/commands.ts'
import { UI_ICONS } from '../controls/icons.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { atRest } from '../controls/use-session.ts'
import { useOpenList } from './controls.tsx'
import { ItemPanel } from './item-panel.tsx'
import { PopoverMiniButton } from './mini-button.tsx'
import { MultiSelectionPanel } from './multi-panel.tsx'
import { PanelGuard } from './panel-guard.tsx'
import { bestPlace, fittedHeight } from './place.ts'
import { popoverState, togglePopoverMini } from './popover-state.ts'
import { selectionKey, selectionRef } from './selection-key.ts'
import '../controls/controls.css'
import './popover.css'

const restingKey = atRest(selectionKey)

/** Settings and actions of whatever is selected, floating beside it. Hidden while something is dragged. */
export function PropertiesPopover() {
  useRev()
  const pop = useRef<HTMLDivElement>(null)
  const key = restingKey()
  const shown = key !== null && !session.drag && !session.pinch
  const { mini } = popoverState
  const sel = selectionRef()

  // Placed when it appears: if every change moved it, its buttons would run away from the thumb.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new selection needs a new place
  useLayoutEffect(() => {
    if (shown) placePopover(pop.current!)
  }, [shown, mini, sel])

  useEffect(() => {
    if (shown) collapseTray()
  })

  useEffect(() => {
    const element = pop.current!
    let width = stageSize(element).w
    const observer = new ResizeObserver(() => {
      if (element.hidden) return
      // Turning a phone changes the stage's width: the popover is placed anew. The soft keyboard only takes height.
      const { w } = stageSize(element)
      if (w === width) fitPopoverHeight(element)
      else placePopover(element)
      width = w
    })
    observer.observe(element)
    observer.observe(element.parentElement!)
    return () => observer.disconnect()
  }, [])

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: Enter in any of its fields closes it
    <div ref={pop} id="pop" className={mini ? 'pop mini' : 'pop'} hidden={!shown} onKeyDown={closeOnEnter}>
      {key !== null && (
        <>
          <button
            type="button"
            className="grip"
            aria-label={mini ? 'Abrir los ajustes' : 'Minimizar los ajustes'}
            title={mini ? 'Toca para abrir' : 'Toca para minimizar · arrastra para mover'}
            onPointerDown={event => dragPopoverGrip(event, pop.current!)}
            onClick={event => event.detail === 0 && togglePopoverMini(pop.current)}
          />
          <PanelGuard selection={key}>
            {mini ? <PopoverMiniButton /> : <PopoverBody key={sel} selection={key} />}
          </PanelGuard>
        </>
      )}
    </div>
  )
}

/** Renders again when `selection`, the key of what its controls show, differs. */
const PopoverBody = memo(function PopoverBody({ selection }: { selection: string }) {
  const lists = useOpenList(selection)
  const item = findItem(session.sel ?? undefined)
  return (
    <>
      <button
        type="button"
        className="close"
        data-act="close"
        title="Cerrar"
        onClick={() => runMenuAction('close')}
      >
        <InlineSvg html={UI_ICONS.x} />
      </button>
      <div className="pop-body">
        {session.multi.length ? <MultiSelectionPanel /> : item && <ItemPanel item={item} lists={lists} />}
      </div>
    </>
  )
})

function closeOnEnter(event: KeyboardEvent): void {
  if (event.key === 'Enter' && event.target instanceof HTMLInputElement) runMenuAction('close')
}

/** Puts the popover where the coach dragged it for this selection, or else beside the selection. */
function placePopover(pop: HTMLElement): void {
  const stage = stageSize(pop)
  const own = popoverState.position
  if (popoverState.mini) moveTo(pop, 8, 8)
  else if (own?.sel === selectionRef()) moveTo(pop, clamp(own.x, 4, stage.w - pop.offsetWidth - 4), own.y)
  else {
    popoverState.position = null
    const selection = stageLayer('gSel')?.getBoundingClientRect()
    if (selection && (selection.width || selection.height)) {
      const origin = pop.parentElement!.getBoundingClientRect()
      const size = { w: pop.offsetWidth, h: pop.offsetHeight }
      const place = bestPlace(size, stage, {
        x: selection.left - origin.left,
        y: selection.top - origin.top,
        w: selection.width,
        h: selection.height,
      })
      moveTo(pop, place.x, place.y)
    }
  }
  fitPopoverHeight(pop)
}

/** Keeps the popover inside the visible part of the stage: the soft keyboard may cover the rest. */
function fitPopoverHeight(pop: HTMLElement): void {
  const body = pop.querySelector<HTMLElement>('.pop-body')
  const around = pop.offsetHeight - (body?.offsetHeight ?? 0)
  const content = around + (body?.scrollHeight ?? 0)
  const { max, top } = fittedHeight(content, pop.offsetTop, stageSize(pop).h)
  if (body) body.style.maxHeight = max ? `${max - around}px` : ''
  if (top !== pop.offsetTop) pop.style.top = `${top}px`
}

/** A drag of the grip moves the popover, a tap folds it to a button. */
function dragPopoverGrip(event: PointerEvent, pop: HTMLElement): void {
  event.preventDefault()
  event.stopPropagation()
  const { clientX, clientY, pointerId } = event
  const [left, top] = [pop.offsetLeft, pop.offsetTop]
  const listening = new AbortController()
  const options = { signal: listening.signal }
  let moved = false

  const follow = (move: globalThis.PointerEvent) => {
    if (move.pointerId !== pointerId) return
    const [dx, dy] = [move.clientX - clientX, move.clientY - clientY]
    moved ||= Math.abs(dx) + Math.abs(dy) > tapSlack()
    if (popoverState.mini || !moved) return
    const stage = stageSize(pop)
    const x = clamp(left + dx, 4, stage.w - pop.offsetWidth - 4)
    const y = clamp(top + dy, 4, stage.h - 40)
    popoverState.position = { sel: selectionRef(), x, y }
    moveTo(pop, x, y)
  }
  const end = (release: globalThis.PointerEvent) => {
    if (release.pointerId !== pointerId) return
    listening.abort()
    if (release.type === 'pointerup' && (popoverState.mini || !moved)) togglePopoverMini(pop)
  }
  window.addEventListener('pointermove', follow, options)
  window.addEventListener('pointerup', end, options)
  window.addEventListener('pointercancel', end, options)
}

function moveTo(pop: HTMLElement, x: number, y: number): void {
  pop.style.left = `${Math.round(x)}px`
  pop.style.top = `${Math.round(y)}px`
}

/** The size of the stage's visible part. */
function stageSize(pop: HTMLElement): { w: number; h: number } {
  const { width, top, bottom } = pop.parentElement!.getBoundingClientRect()
  return { w: width, h: Math.min(bottom, window.innerHeight) - top }
}
