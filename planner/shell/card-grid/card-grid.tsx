import { EyeOff } from 'lucide'
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import './card-grid.css'
import { classes } from '../base/classes.ts'
import { useLatest } from '../base/use-latest.ts'
import { Button } from '../controls/button.tsx'
import { SvgIcon } from '../pictures/icons.tsx'
import { dragCards } from './card-drag.ts'
import {
  type CardLayout,
  changeCardLayout,
  dropCard,
  emptyLayout,
  isCustomised,
  orderCards,
  readCardLayout,
} from './card-layout.ts'

interface CardGridProps {
  /** Names the layout: each grid has its own. */
  id: string
  tag?: 'div' | 'aside' | 'section'
  className?: string
  /** Cards carry `data-sc` (key), `data-sl` (label) and `data-min` (least width); other content stays as it is. */
  children: ReactNode
}

interface Card {
  key: string
  label: string
}

/** Cards that each profile arranges for itself: hold one to drag it, then choose its width or hide it. */
export function CardGrid({ id, tag: Tag = 'div', className, children }: CardGridProps) {
  const grid = useRef<HTMLDivElement>(null)
  const [selected, setSelected] = useState<string>()
  const [cards, setCards] = useState<readonly Card[]>([])
  const [, setChanges] = useState(0)
  const layout = readCardLayout(id)

  const change = (how: (layout: CardLayout) => CardLayout) => {
    changeCardLayout(id, how)
    setChanges(count => count + 1)
  }
  const unselect = () => setSelected(undefined)
  const owner = useLatest({
    unselect,
    drop(key: string, drop: Parameters<typeof dropCard>[3]) {
      const present = keysOf(grid.current!)
      change(now => {
        const shown = orderCards(now, present).filter(other => !now.h.includes(other))
        return dropCard(now, shown, key, drop)
      })
      setSelected(key)
    },
  })

  useLayoutEffect(() => {
    const present = arrange(grid.current!, readCardLayout(id), selected)
    setCards(before => (sameCards(before, present) ? before : present))
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: another grid is another element to watch
  useEffect(() => dragCards(grid.current!, owner), [id, owner])
  useUnselectOutside(selected !== undefined, owner)

  const hidden = cards.filter(({ key }) => layout.h.includes(key))
  const element = selected === undefined ? undefined : cardOf(grid.current, selected)
  return (
    <Tag ref={grid} className={classes('ms2', className)}>
      {children}
      {(hidden.length > 0 || isCustomised(layout)) && (
        <div className="card-grid-footer">
          {hidden.length > 0 && 'Ocultas:'}
          {hidden.map(({ key, label }) => (
            <Button
              key={key}
              type="button"
              onClick={() => change(now => ({ ...now, h: now.h.filter(other => other !== key) }))}
            >
              + {label}
            </Button>
          ))}
          {isCustomised(layout) && (
            <Button
              type="button"
              tipo="contorno"
              onClick={() => {
                unselect()
                change(() => emptyLayout)
              }}
            >
              Restablecer orden
            </Button>
          )}
        </div>
      )}
      {element &&
        createPortal(
          <CardToolbar
            label={element.dataset.sl || selected!}
            least={leastWidth(element)}
            width={cardWidth(element, layout)}
            onWidth={width => change(now => ({ ...now, z: new Map(now.z).set(selected!, width) }))}
            onHide={() => {
              change(now => ({ ...now, h: [...new Set([...now.h, selected!])] }))
              unselect()
            }}
            onDone={unselect}
          />,
          element,
        )}
    </Tag>
  )
}

interface CardToolbarProps {
  label: string
  least: number
  width: number
  onWidth: (width: number) => void
  onHide: () => void
  onDone: () => void
}

function CardToolbar({ label, least, width, onWidth, onHide, onDone }: CardToolbarProps) {
  const bar = useRef<HTMLDivElement>(null)
  // On a narrow card the tools take two rows. This variable tells the card how much room to leave for them.
  useLayoutEffect(() => {
    const { parentElement, offsetHeight } = bar.current!
    parentElement!.style.setProperty('--card-grid-bar', `${offsetHeight}px`)
  })
  return (
    <div ref={bar} className="card-grid-bar" role="toolbar" aria-label={`Opciones de ${label}`}>
      {isNarrowScreen() ? (
        <small>Arrastra para mover</small>
      ) : (
        <fieldset aria-label="Ancho de la tarjeta en unidades">
          {[1, 2, 3, 4].map(units => {
            const name = `${units} ${units === 1 ? 'unidad' : 'unidades'}`
            return (
              <button
                key={units}
                type="button"
                aria-label={name}
                title={name}
                aria-pressed={units === width}
                disabled={units < least}
                className={classes(units <= width && 'on')}
                onClick={() => onWidth(units)}
              >
                {units}
              </button>
            )
          })}
        </fieldset>
      )}
      <button type="button" title="Ocultar tarjeta" onClick={onHide}>
        <SvgIcon d={EyeOff} size={20} />
      </button>
      <button type="button" onClick={onDone}>
        Listo
      </button>
    </div>
  )
}

/** Whether all cards are in one column, where choosing a width would change nothing. */
function isNarrowScreen(): boolean {
  return window.matchMedia('(max-width: 720px)').matches
}

/** Gives every card its place and width, hides it or marks it as selected. Returns all cards, hidden ones too. */
function arrange(grid: HTMLElement, layout: CardLayout, selected: string | undefined): Card[] {
  const order = orderCards(layout, keysOf(grid))
  return cardsOf(grid).map(card => {
    const key = card.dataset.sc!
    card.style.order = String(order.indexOf(key) + 1)
    card.dataset.sz = String(cardWidth(card, layout))
    card.hidden = layout.h.includes(key)
    card.classList.toggle('ms2sel', key === selected)
    return { key, label: card.dataset.sl || key }
  })
}

function cardsOf(grid: HTMLElement): HTMLElement[] {
  return [...grid.querySelectorAll<HTMLElement>(':scope > [data-sc]')]
}

function keysOf(grid: HTMLElement): string[] {
  return cardsOf(grid).map(card => card.dataset.sc!)
}

function cardOf(grid: HTMLElement | null, key: string): HTMLElement | undefined {
  return grid ? cardsOf(grid).find(card => card.dataset.sc === key) : undefined
}

function cardWidth(card: HTMLElement, { z }: CardLayout): number {
  const usual = card.matches('.ms2hero, .mcw') ? 4 : 1
  return Math.max(z.get(card.dataset.sc!) ?? usual, leastWidth(card))
}

function leastWidth(card: HTMLElement): number {
  return Number(card.dataset.min) || 1
}

function sameCards(before: readonly Card[], now: readonly Card[]): boolean {
  return (
    before.length === now.length &&
    before.every((card, at) => card.key === now[at]!.key && card.label === now[at]!.label)
  )
}

function useUnselectOutside(active: boolean, owner: { readonly current: { unselect(): void } }) {
  useEffect(() => {
    if (!active) return
    const press = (event: Event) => {
      if (!(event.target as Element).closest('.ms2sel, .ovl, .ktoast, .toast')) owner.current.unselect()
    }
    const key = (event: KeyboardEvent) => event.key === 'Escape' && owner.current.unselect()
    document.addEventListener('pointerdown', press, true)
    document.addEventListener('keydown', key)
    return () => {
      document.removeEventListener('pointerdown', press, true)
      document.removeEventListener('keydown', key)
    }
  }, [active, owner])
}
