import { useStore } from 'zustand'
import type { ClubIdentity } from '../../core/teams/club-sections.ts'
import { shownClub } from '../../core/teams/club-services.ts'
import { teamStore } from '../../core/teams/team-store.ts'
import { closeClubDraft, clubDraft, draftStore, refreshClubDraft, syncDraftLists } from './club-draft.ts'
import { clubOutput } from './club-output.ts'
import { clubPageState } from './club-page-state.ts'
import { clubDoc, clubIdentity, clubInfo, clubSession, ownClubDoc } from './club-store.ts'
import { seasonArchive } from './season-archive.ts'

/** The club as the screens show it: its draft while it is being edited, else what is stored. */
export function shownClubIdentity(): ClubIdentity | null {
  return clubDraft() ?? clubIdentity()
}

/** Renders a screen again at every change of the club, its teams or the draft. */
export function useClubStore(): void {
  useStore(shownClub)
}

/** Call it once, at the start: it keeps the draft up to date with the stored club, and the screens with both. */
export function watchClub(): void {
  clubSession.subscribe((now, before) => now.visit !== before.visit && closeClubDraft())
  for (const store of [clubDoc, ownClubDoc, clubPageState]) store.subscribe(refreshClubDraft)
  teamStore.subscribe(
    (now, before) => (now.own !== before.own || now.common !== before.common) && syncDraftLists(),
  )
  // What came from other devices while a card was open shows once it is closed.
  clubPageState.subscribe((now, before) => before.closeCard && !now.closeCard && syncDraftLists())
  for (const store of [clubDoc, ownClubDoc, teamStore, seasonArchive, draftStore]) store.subscribe(showClub)
}

function showClub(): void {
  const identity = shownClubIdentity()
  clubOutput.theme(identity)
  shownClub.setState({ identity, info: clubInfo() })
}
