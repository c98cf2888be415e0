import { useEffect, useLayoutEffect, useState } from 'react'
import { useStore } from 'zustand'
import type { KitsOrStaff, StaffMember } from '../../core/teams/team-model.ts'
import { closeOpenCard, clubPageState } from '../base/club-page-state.ts'
import { offerUndoOnceSaved } from '../base/club-saving.ts'
import { type EntryChange, withoutChange } from '../controls/entries.ts'
import { KitList } from './kit-list.tsx'
import { PART_WORDS } from './part-words.ts'
import { StaffList } from './staff-list.tsx'
import { openTeamKitsTab } from './team-jump.ts'
import { changeTeamList, type KitsTeam, teamListEditor } from './team-kits.ts'

/** Each panel belongs to one team: give it the team's id as key. */
export function KitsPanel({ team }: { team: KitsTeam }) {
  const { list, failure, replace } = useTeamList('kits', team.id)
  return list ? <KitList kits={list} onChange={replace} /> : <Waiting part="kits" failure={failure} />
}

export function StaffPanel({ team }: { team: KitsTeam }) {
  const { list, failure, replace, flush } = useTeamList('ct', team.id)
  if (!list) return <Waiting part="ct" failure={failure} />
  return (
    <StaffList
      staff={list}
      onChange={replace}
      onAccepted={change => offerUndoOnceSaved(flush(), () => undo(team, change))}
    />
  )
}

/** Takes back a change, and shows the team's staff: "undo" may be pressed on another tab or page. */
async function undo(team: KitsTeam, change: EntryChange<StaffMember>): Promise<string> {
  closeOpenCard()
  const failure = await changeTeamList('ct', team.id, staff => withoutChange(staff, change))
  if (!failure) openTeamKitsTab('ct', team, clubPageState.getState().ir)
  return failure
}

function useTeamList<P extends KitsOrStaff>(part: P, teamId: string) {
  const [editor] = useState(() => teamListEditor(part, teamId))
  // Layout effects end first: an open card hands over its changes before the editor saves for the last time.
  useLayoutEffect(() => closeOpenCard, [])
  useEffect(() => editor.show(), [editor])
  useEffect(() => {
    const listeners = new AbortController()
    document.addEventListener('visibilitychange', editor.flush, listeners)
    window.addEventListener('beforeunload', editor.flush, listeners)
    window.addEventListener('pagehide', editor.flush, listeners)
    window.addEventListener('online', editor.load, listeners)
    document.addEventListener('focusout', () => editor.flush().then(editor.load), listeners)
    return () => listeners.abort()
  }, [editor])
  const { list, failure } = useStore(editor.state)
  const replace = (next: NonNullable<typeof list>, isTyping?: boolean) => editor.change(() => next, isTyping)
  return { list, failure, replace, flush: editor.flush }
}

function Waiting({ part, failure }: { part: KitsOrStaff; failure: string }) {
  return (
    <p className="kcard club-hint" role="status">
      {failure || `Cargando ${PART_WORDS[part].withArticle}…`}
    </p>
  )
}
