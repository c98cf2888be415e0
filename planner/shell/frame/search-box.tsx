import { Search } from 'lucide'
import { type KeyboardEvent, Suspense, useEffect, useRef, useState } from 'react'
import './search-box.css'
import { patchCalendarStore, useCalendarStore } from '../../core/agenda/calendar-store.ts'
import { patchExerciseStore, useExerciseStore } from '../../core/exercises/exercise-store.ts'
import { useFolderStore } from '../../core/folders/folder-store.ts'
import { useApp, type View } from '../../core/profile/context.ts'
import { patchSessionStore, useSessionStore } from '../../core/sessions/session-store.ts'
import { SvgIcon } from '../pictures/icons.tsx'
import { setSettingsQuery, useSettingsQuery } from '../settings/settings-search.ts'
import { backupStore, useBackupStore } from '../views/backup-picker.ts'
import { frameScreens } from '../views/screens.ts'
import { SEARCH_PLACEHOLDERS } from '../views/views.ts'

/** A tap on a suggestion first takes the focus from the field: without this delay, the click would find no list. */
const SUGGESTIONS_STAY_MS = 120

/** Searches in what the view shows. Typing renders only this box again, and the components that use the search. */
export function SearchBox({ view }: { view: View }) {
  const { text, write, find } = useSearchOf(view)
  const [isFocused, setIsFocused] = useState(false)
  const blurring = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(blurring.current), [])

  const placeholder = usePlaceholder(view)
  const { calendarSearch } = frameScreens
  const suggests = view === 'cal' && isFocused && text.trim() !== ''

  function press(event: KeyboardEvent<HTMLInputElement>) {
    const input = event.currentTarget
    if (event.key === 'Enter') {
      event.preventDefault()
      find?.()
      input.blur()
    } else if (event.key === 'Escape' && text) {
      // Escape only ends the search here: it must not close the open folder, too.
      event.stopPropagation()
      write('')
      if (view === 'cal') input.blur()
    }
  }

  return (
    <search className="ksearch">
      <SvgIcon d={Search} size={20} />
      <input
        type="search"
        aria-label="Buscar"
        enterKeyHint="search"
        autoComplete="off"
        placeholder={placeholder}
        value={text}
        onChange={event => write(event.target.value)}
        onKeyDown={press}
        onFocus={() => {
          clearTimeout(blurring.current)
          setIsFocused(true)
        }}
        onBlur={() => {
          blurring.current = setTimeout(() => setIsFocused(false), SUGGESTIONS_STAY_MS)
        }}
      />
      {suggests && (
        <Suspense>
          <calendarSearch.Popup q={text} onElegir={() => setIsFocused(false)} />
        </Suspense>
      )}
    </search>
  )
}

interface ShownSearch {
  text: string
  write: (text: string) => void
  /** What Enter does besides closing the keyboard. */
  find?: () => void
}

function useSearchOf(view: View): ShownSearch {
  const { go } = useApp()
  const sessions = useSessionStore(state => state.dq)
  const exercises = useExerciseStore(state => state.xq)
  const tab = useFolderStore(state => state.favt)
  const calendar = useCalendarStore(state => state.cq)
  const settings = useSettingsQuery()
  const picker = useBackupStore(state => state)
  const [elsewhere, setElsewhere] = useState('')

  if (view === 'setbackup' && picker.isPicking)
    return { text: picker.q, write: q => backupStore.setState({ q }) }
  switch (view) {
    case 'dash':
      return { text: sessions, write: dq => patchSessionStore({ dq }) }
    case 'exlist':
      return { text: exercises, write: xq => patchExerciseStore({ xq }) }
    case 'favs':
      return { text: tab === 'ex' ? exercises : sessions, write: searchFavourites }
    case 'cal':
      return {
        text: calendar,
        write: cq => patchCalendarStore({ cq }),
        find: () => frameScreens.calendarSearch.goToBest(calendar),
      }
    case 'settings':
      return { text: settings, write: setSettingsQuery }
  }
  // On a page with nothing to search in, Enter searches the sessions.
  const findSessions = () => {
    patchSessionStore({ dq: elsewhere })
    go('dash')
  }
  return { text: elsewhere, write: setElsewhere, ...(elsewhere.trim() && { find: findSessions }) }
}

/** A search among the favourites applies to both tabs, and also to the lists of sessions and exercises. */
function searchFavourites(text: string) {
  patchSessionStore({ dq: text })
  patchExerciseStore({ xq: text })
}

function usePlaceholder(view: View): string {
  const picksExercises = useBackupStore(({ isPicking, pt }) => isPicking && pt === 'ex')
  const shown = view === 'setbackup' && picksExercises ? 'exlist' : view
  return SEARCH_PLACEHOLDERS[shown] ?? 'Buscar entrenamientos...'
}
