import { Fragment, useLayoutEffect, useMemo, useState } from 'react'
import { placePickedSession } from '../../calendar/model/pick.ts'
import { CalendarPickBanner } from '../../calendar/model/pick-banner.tsx'
import { getCalendarStore, useCalendarStore } from '../../core/agenda/calendar-store.ts'
import type { SortedList } from '../../core/lists/sorting.ts'
import { useApp } from '../../core/profile/context.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { patchSessionStore, useSessionStore } from '../../core/sessions/session-store.ts'
import { useMedia } from '../../shell/base/use-media.ts'
import { useToday } from '../../shell/base/use-today.ts'
import { EmptyBox, LoadingRows } from '../../shell/controls/placeholders.tsx'
import { useFolderTree } from '../../shell/views/nav-lists.ts'
import type { CardItem, CardPick } from '../cards/card-list.ts'
import { Cards } from '../cards/cards.tsx'
import { ItemCards } from '../cards/item-card.tsx'
import { emptyText } from './list-texts.ts'
import { ListTop } from './list-top.tsx'
import { inListOrder, type ListedSession, sectionsByAge, sessionLister } from './listed-sessions.ts'
import { SESSION_CARD, SESSION_COLUMNS, SESSION_ROW } from './session-cards.tsx'
import { TableHeader } from './table-header.tsx'
import { useListed, useListUpkeep } from './use-list.ts'

/** The planner's first screen: the saved sessions. The calendar also opens it to let the coach choose one for a day. */
export function SessionList({ favOnly = false }: { favOnly?: boolean }) {
  const { go, prof } = useApp()
  const [message, setMessage] = useState('')
  const isLoaded = useSessionStore(state => state.loaded)
  const isUnread = useSessionStore(state => state.isUnread)
  const query = useSessionStore(state => state.dq)
  const sortedList = favOnly ? 'fv' : 'tr'
  const all = useSortedSessions(sortedList)
  const { folder, scope, listed, isEmpty } = useListed('tr', all, query, favOnly)
  const pick = useSessionPick(favOnly)
  useListUpkeep('tr', isLoaded, all.length, setMessage)

  // Shows the number of sessions in the frame's heading, which belongs to another component.
  useLayoutEffect(() => {
    const counter = document.getElementById('khn')
    if (counter) counter.textContent = isLoaded ? String(listed.length) : ''
  }, [isLoaded, listed.length])

  const from = favOnly ? 'favs' : 'dash'
  const edit = (id: string) => go('edit', { from, id })
  /** Opens a new session. If one is being chosen for a day of the calendar, the new one is for that day. */
  function create() {
    const { cpick: spot } = getCalendarStore()
    // Clears the search, which would hide the new session.
    patchSessionStore({ dq: '' })
    go('edit', spot ? { from: 'cal', spot } : { from, folder: scope.folderId })
  }

  return (
    <Cards w="tr" words={scope.words} count={listed.length} pick={pick} onOpen={edit} onFailure={setMessage}>
      {pick && <CalendarPickBanner />}
      <ListTop
        w="tr"
        favOnly={favOnly}
        folder={folder}
        showsFolders={!!folder || !scope.words.length}
        message={message}
        onNew={create}
      />
      {(isEmpty || isUnread) && isLoaded && (
        <EmptyBox k={favOnly ? 'ht' : 'fo'}>
          {emptyText('tr', scope, all, { isUnread, isGuest: isViewer(prof) })}
        </EmptyBox>
      )}
      {listed.length > 0 && <Sessions sessions={listed} list={sortedList} />}
      {!isLoaded && !message && <LoadingRows />}
    </Cards>
  )
}

function Sessions({ sessions, list }: { sessions: readonly ListedSession[]; list: SortedList }) {
  const wantsGrid = useSessionStore(state => state.trv === 'grid')
  const isWide = useMedia('(min-width: 720px)')
  const today = useToday()
  const hasSections = useSessionStore(state => state.sort[list].k === 'mod')
  if (wantsGrid && isWide)
    return (
      <div className="card-tiles exg session-grid">
        <ItemCards items={sessions} look={SESSION_CARD} />
      </div>
    )

  return (
    <div className="list-width">
      <div className="card-table session-table">
        <TableHeader list={list} columns={SESSION_COLUMNS} />
        {hasSections ? (
          [...sectionsByAge(sessions, today)].map(([label, section]) => (
            <Fragment key={label}>
              <h3 className="session-section">
                {label} <small>{section.length}</small>
              </h3>
              <ItemCards items={section} look={SESSION_ROW} above={sessions.indexOf(section[0]!)} />
            </Fragment>
          ))
        ) : (
          <ItemCards items={sessions} look={SESSION_ROW} />
        )}
      </div>
    </div>
  )
}

/** The sessions are sorted before any search, which then only has to filter them. */
function useSortedSessions(list: SortedList): ListedSession[] {
  const saved = useSessionStore(state => state.saved)
  const places = useSessionStore(state => state.places)
  const sort = useSessionStore(state => state.sort[list])
  const tree = useFolderTree()
  const today = useToday()
  const lister = useMemo(() => sessionLister(places, tree, today), [places, tree, today])
  return useMemo(() => inListOrder(sort, saved.map(lister)), [sort, saved, lister])
}

function useSessionPick(favOnly: boolean): CardPick | undefined {
  const app = useApp()
  const day = useCalendarStore(state => (favOnly ? undefined : state.cpick))
  return useMemo(() => {
    if (!day) return undefined
    const has = ({ days = [] }: CardItem) =>
      days.some(({ date, team }) => date === day.iso && team === day.team)
    return { has, busy: !!day.busy, choose: item => has(item) || placePickedSession(app, item.id) }
  }, [app, day])
}
