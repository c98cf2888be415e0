import { CalendarDays, ClipboardList, type IconNode, Shield } from 'lucide'
import { type CSSProperties, type ReactNode, useEffect, useLayoutEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import './search-popup.css'
import { groupBy } from '../../core/base/group-by.ts'
import { useApp } from '../../core/profile/context.ts'
import { pageZoom } from '../../shell/base/screen.ts'
import { markSearchWords } from '../../shell/controls/search-marks.tsx'
import { loadBlockNames } from '../../shell/display/calendar-search-data.ts'
import { useUnreadText } from '../../shell/display/unread.ts'
import { SvgIcon } from '../../shell/pictures/icons.tsx'
import { type CalendarSuggestion, calendarSuggestions, searchWords } from '../model/search.ts'

const ICONS: Record<CalendarSuggestion['g'], IconNode> = {
  Equipos: Shield,
  Entrenamientos: ClipboardList,
  'Fechas y periodos': CalendarDays,
}

/** Rises when the names of exercises have been loaded, so that an open popup also shows what they match. */
const nameLoadsEnded = createStore(() => 0)

/** What the text in the frame's search box finds in the calendar. */
export function CalendarSearchPopup({ q, onElegir }: { q: string; onElegir: () => void }) {
  const { store } = useApp()
  const unreadText = useUnreadText()
  const position = usePositionUnderBox()
  useStore(nameLoadsEnded)
  useEffect(() => {
    void loadBlockNames(store).then(() => nameLoadsEnded.setState(ended => ended + 1))
  }, [store])

  const words = searchWords(q)
  const groups = [...groupBy(calendarSuggestions(q), suggestion => suggestion.g)]
  const choose = ({ go }: CalendarSuggestion) => {
    go()
    searchBox()?.querySelector('input')?.blur()
    onElegir()
  }
  return createPortal(
    <div
      className="calendar-search"
      style={position}
      role="listbox"
      aria-label="Sugerencias de búsqueda"
      tabIndex={-1}
      onMouseDown={event => event.preventDefault()}
    >
      {groups.map(([group, suggestions]) => (
        <fieldset key={group}>
          <legend>{group}</legend>
          {suggestions.map((suggestion, at) => (
            <button
              // biome-ignore lint/suspicious/noArrayIndexKey: two may read the same
              key={at}
              type="button"
              role="option"
              aria-selected={false}
              onClick={() => choose(suggestion)}
            >
              <SvgIcon d={ICONS[group]} size={21} />
              <span>
                <b>{markSearchWords(suggestion.t, words)}</b> <small>{detailOf(suggestion, words)}</small>
              </span>
            </button>
          ))}
        </fieldset>
      ))}
      {!groups.length && <p>{unreadText ?? `Nada coincide con «${q.trim()}».`}</p>}
    </div>,
    document.body,
  )
}

function detailOf({ s, m }: CalendarSuggestion, words: readonly string[]): ReactNode {
  if (!m) return markSearchWords(s, words)
  return (
    <>
      {m.eq && <>{markSearchWords(m.eq, words)} · </>}
      <b>{m.fe}</b>
      {m.h && ` · ${m.h}`}
      {m.ej && <> · Ejercicio: {markSearchWords(m.ej, words)}</>}
    </>
  )
}

function searchBox(): Element | null {
  return document.querySelector('.ksearch')
}

function usePositionUnderBox(): CSSProperties | undefined {
  const [position, setPosition] = useState<CSSProperties>()
  useLayoutEffect(() => {
    const measure = () => {
      const box = searchBox()?.getBoundingClientRect()
      if (!box) return
      const zoom = pageZoom()
      const room = window.innerWidth / zoom
      const top = box.bottom / zoom + 8
      const left = room < 720 ? 12 : box.left / zoom
      const width = Math.min(room < 720 ? room : 560, room - left - 12)
      setPosition({
        top,
        left,
        width,
        maxHeight: `calc(var(--screen-height) - var(--kb, 0px) - ${top + 12}px)`,
      })
    }
    measure()
    const listeners = new AbortController()
    for (const type of ['resize', 'scroll'])
      window.addEventListener(type, measure, { signal: listeners.signal })
    return () => listeners.abort()
  }, [])
  return position
}
