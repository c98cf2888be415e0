import { type PointerEvent, useRef, useState } from 'react'
import './block-bottom-sheet.css'
import { classes } from '../../shell/base/classes.ts'
import { pageZoom } from '../../shell/base/screen.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { DescriptionField, DescriptionSwitches } from '../panels/description.tsx'
import { MaterialList, ParticipantCounters, RepetitionsField } from '../panels/sections.tsx'
import type { BlockProps } from '../widgets/block-props.ts'
import { IconButton } from '../widgets/icon-button.tsx'
import { SwipeCarousel } from '../widgets/swipe-carousel.tsx'
import { SetupField } from '../widgets/text-fields.tsx'
import { keepFocus } from './keyboard-mode.ts'
import type { Section } from './pages.ts'
import { heldHeight, nearestRest, type Rest } from './sheet-heights.ts'

interface ContentProps extends BlockProps {
  onMats: () => void
}

interface BlockBottomSheetProps extends ContentProps {
  sections: readonly Section[]
  /** The section that shows. */
  i: number
  onGo: (section: number) => void
}

/** The texts and counts of an exercise, a section at a time, in a sheet that is pulled up over its picture. */
export function BlockBottomSheet({ sections, i, onGo, ...props }: BlockBottomSheetProps) {
  const { sheet, rest, height, grip } = useSheetDrag()
  const slides = sections.map((section, at) => ({
    // The first section is the setup on one page and a phase on the next: with one key it stays the same element.
    key: at ? section.kind : 'first',
    node: (
      <div className="block-sheet-section">
        <SectionContent {...props} section={section} />
      </div>
    ),
  }))
  const arrow = (step: number, label: string) => (
    <IconButton
      label={label}
      disabled={!sections[i + step]}
      onMouseDown={keepFocus}
      onClick={() => onGo(i + step)}
    >
      <Icon k={step < 0 ? 'cl' : 'cr'} z={24} />
    </IconButton>
  )

  return (
    <section
      ref={sheet}
      className={classes('block-sheet', rest, height !== undefined && 'held')}
      style={{ height }}
    >
      <div className="block-sheet-grip" {...grip}>
        {arrow(-1, 'Apartado anterior')}
        <h3>{sections[i]!.title}</h3>
        {arrow(1, 'Apartado siguiente')}
      </div>
      <fieldset disabled={props.ro}>
        <SwipeCarousel i={i} onGo={onGo} slides={slides} />
      </fieldset>
    </section>
  )
}

function SectionContent({
  section: { kind, title, phase },
  b,
  ro,
  set,
  onMats,
}: ContentProps & { section: Section }) {
  switch (kind) {
    case 'setup':
      return <SetupField b={b} onChange={setup => set(block => ({ ...block, setup }))} />
    case 'text':
      return (
        <>
          <DescriptionSwitches b={b} set={set} phase={phase} label="Pasos numerados" />
          <DescriptionField b={b} set={set} phase={phase} label={title} />
        </>
      )
    case 'vars':
      return <RepetitionsField b={b} set={set} />
    case 'part':
      return <ParticipantCounters b={b} set={set} />
    case 'mats':
      return <MaterialList b={b} ro={ro} set={set} onMats={onMats} lastUnit="stays" />
  }
}

const SLACK = 6

/** Dragging the grip moves the sheet, which then settles at the nearest of its three heights. A tap lowers or raises it. */
function useSheetDrag() {
  const sheet = useRef<HTMLElement>(null)
  const press = useRef<{ y: number; from: number; view: number; to?: number }>(undefined)
  const [rest, setRest] = useState<Rest>('medio')
  const [height, setHeight] = useState<number>()

  function end() {
    press.current = undefined
    setHeight(undefined)
  }

  const grip = {
    onPointerDown({ target, currentTarget, pointerId, clientY }: PointerEvent) {
      const view = sheet.current!.parentElement!
      // `tec`: the keyboard is open, and decides the sheet's height.
      if ((target as Element).closest('button') || view.matches('.tec')) return
      currentTarget.setPointerCapture(pointerId)
      press.current = { y: clientY, from: sheet.current!.offsetHeight, view: view.clientHeight }
    },
    onPointerMove({ clientY }: PointerEvent) {
      const drag = press.current
      if (!drag || (drag.to === undefined && Math.abs(drag.y - clientY) <= SLACK)) return
      drag.to = heldHeight(drag.from + (drag.y - clientY) / pageZoom(), drag.view)
      setHeight(drag.to)
    },
    onPointerUp() {
      if (!press.current) return
      const { to, view } = press.current
      if (to !== undefined) setRest(nearestRest(to, view))
      else setRest(rest === 'bajo' ? 'medio' : 'bajo')
      end()
    },
    onPointerCancel: end,
  }
  return { sheet, rest, height, grip }
}
