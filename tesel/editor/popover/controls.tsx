import { type ComponentProps, Fragment, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import type { Markup } from '../../../common/markup.ts'
import { ITEM_PALETTE, LINE_PALETTE } from '../../model/catalog.ts'
import { Chip } from '../controls/chip.tsx'
import { iconSvg } from '../controls/icons.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { returnFocus } from '../controls/return-focus.ts'
import { Swatch } from '../controls/swatch.tsx'
import { applyToSelection } from '../items/selection.ts'
import { ActionChip } from '../overlays/action-chip.tsx'
import { listPlace } from './place.ts'

/** The controls that the panels of the popover share. */

/** At most one list or picker is open; whatever changes what the panel shows closes it. */
export interface OpenList {
  open: string | null
  toggle: (id: string) => void
}

export function useOpenList(selection: string): OpenList {
  const [open, setOpen] = useState<string | null>(null)
  const [shown, setShown] = useState(selection)
  // Closes the list for good: it must not reappear when the panel shows the same as before again.
  if (shown !== selection) {
    setShown(selection)
    setOpen(null)
  }
  return { open: shown === selection ? open : null, toggle: id => setOpen(id === open ? null : id) }
}

export function LockChip({ locked }: { locked: boolean }) {
  // Locking an item replaces the panel: a focus on its lock button moves to that of the new panel.
  useLayoutEffect(
    () => () => {
      if (document.activeElement?.matches(LOCK)) queueMicrotask(focusLock)
    },
    [],
  )
  return locked ? <ActionChip act="unlock">Bloqueado</ActionChip> : <ActionChip act="lock" />
}

const LOCK = '#pop :is([data-act=lock], [data-act=unlock])'

function focusLock(): void {
  document.querySelector<HTMLElement>(LOCK)?.focus({ preventScroll: true })
}

export function CommonActions() {
  return (
    <>
      <ActionChip act="dup" />
      <ActionChip act="copy" />
      <ActionChip act="front" />
      <ActionChip act="back" />
      <ActionChip act="del" />
    </>
  )
}

export function SizeChips() {
  return (
    <>
      <ActionChip act="smaller" />
      <ActionChip act="bigger" />
      <ActionChip act="size1">1:1</ActionChip>
    </>
  )
}

/** The colours offered for an item; choosing one also colours a person's other positions. */
export function ColorRow({ of, color }: { of?: string; color: string | null }) {
  const palette = of === 'line' || of === 'cone' ? LINE_PALETTE : ITEM_PALETTE
  return (
    <div className="colours">
      {palette.map(option => (
        <Swatch
          key={option}
          color={option}
          on={option === color}
          onPick={() =>
            applyToSelection(item => {
              if ('color' in item) item.color = option
            })
          }
        />
      ))}
    </div>
  )
}

export function DropdownButton({
  id,
  lists,
  title,
  className = '',
  children,
}: {
  id: string
  lists: OpenList
  title: string
  className?: string
  children: ReactNode
}) {
  return (
    <PickerChip id={id} lists={lists} title={title} className={`dropdown ${className}`} data-ddb={id}>
      {children}
      <InlineSvg html={CHEVRON} className="chevron" />
    </PickerChip>
  )
}

/** Opens and closes the list or picker of the same id. */
export function PickerChip({
  id,
  lists,
  ...chip
}: { id: string; lists: OpenList } & ComponentProps<typeof Chip>) {
  return <Chip id={id} aria-expanded={lists.open === id} onClick={() => lists.toggle(id)} {...chip} />
}

const CHEVRON = iconSvg('chevron_abajo')

interface OptionGroup<V extends string> {
  heading?: string
  options: readonly { value: V; name: string; picture?: Markup; current?: boolean }[]
}

/** The list of one dropdown, over the popover and beside its button. */
export function DropdownList<V extends string>({
  id,
  lists,
  groups,
  onPick,
}: {
  id: string
  lists: OpenList
  groups: readonly OptionGroup<V>[]
  onPick: (value: V) => void
}) {
  if (lists.open !== id) return null
  return createPortal(
    <Floating id={id} role="listbox">
      {groups.map(({ heading, options }) => (
        <Fragment key={heading ?? ''}>
          {heading && <b role="presentation">{heading}</b>}
          {options.map(({ value, name, picture, current }) => (
            <button
              key={value}
              type="button"
              role="option"
              aria-selected={current ?? false}
              onClick={() => onPick(value)}
            >
              {picture && <InlineSvg html={picture} />}
              {name}
            </button>
          ))}
        </Fragment>
      ))}
    </Floating>,
    document.getElementById('pop')!,
  )
}

/** Like `DropdownList`, for controls other than a list of options. */
export function Picker({ id, lists, children }: { id: string; lists: OpenList; children: ReactNode }) {
  if (lists.open !== id) return null
  return createPortal(<Floating id={id}>{children}</Floating>, document.getElementById('pop')!)
}

function Floating({ id, role, children }: { id: string; role?: 'listbox'; children: ReactNode }) {
  const list = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const [floating, button] = [list.current!, document.getElementById(id)!]
    placeList(floating, button)
    return () => returnFocus(floating, button)
  }, [id])
  return (
    <div ref={list} className="list" role={role} data-ddl={id}>
      {children}
    </div>
  )
}

/** Places a list beside its button, at most as high as the visible stage, and scrolls it to the current option. */
function placeList(list: HTMLElement, button: HTMLElement): void {
  const pop = list.parentElement!.getBoundingClientRect()
  const { left, top, width, bottom } = list.parentElement!.parentElement!.getBoundingClientRect()
  const at = button.getBoundingClientRect()
  const stage = { w: width, h: Math.min(bottom, window.innerHeight) - top }
  const height = Math.min(list.offsetHeight, Math.max(110, stage.h - 16))
  const place = listPlace({ w: list.offsetWidth, h: height }, stage, {
    x: at.left - left,
    y: at.top - top,
    w: at.width,
    h: at.height,
  })
  list.style.maxHeight = `${height}px`
  list.style.top = `${place.y + top - pop.top}px`
  list.style.left = `${place.x + left - pop.left}px`
  const current = list.querySelector<HTMLElement>('[aria-selected=true]')
  if (current) list.scrollTop = current.offsetTop - (height - current.offsetHeight) / 2
}
