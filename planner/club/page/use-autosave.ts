import { useEffect, useLayoutEffect } from 'react'
import { draftStore } from '../base/club-draft.ts'
import { closeOpenCard, clubPageState, isBeingEdited } from '../base/club-page-state.ts'
import { autosaveClub } from '../base/club-saving.ts'
import { clubDoc } from '../base/club-store.ts'

const SETTLE_MS = 500

/**
 * Saves the draft a moment after a change has settled, and at once when the page is hidden or left.
 * Call it before `useClubDraft`: the last save needs the draft still open.
 */
export function useAutosave(auto: boolean): void {
  useLayoutEffect(() => {
    if (!auto) return
    clubPageState.setState({ auto })
    return () => {
      closeOpenCard()
      autosaveClub()
      clubPageState.setState({ auto: false })
    }
  }, [auto])

  useEffect(() => (auto ? saveWhenSettled() : undefined), [auto])
}

function saveWhenSettled(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const restart = () => {
    clearTimeout(timer)
    timer = setTimeout(() => isBeingEdited() || autosaveClub(), SETTLE_MS)
  }
  const subscriptions = [draftStore, clubDoc, clubPageState].map(store => store.subscribe(restart))
  const listeners = new AbortController()
  document.addEventListener('focusout', restart, listeners)
  document.addEventListener('visibilitychange', autosaveClub, listeners)
  window.addEventListener('pagehide', autosaveClub, listeners)
  restart()

  return () => {
    clearTimeout(timer)
    listeners.abort()
    for (const unsubscribe of subscriptions) unsubscribe()
  }
}
