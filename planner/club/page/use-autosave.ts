import { useEffect, useLayoutEffect } from 'react'
import { draftStore } from '../base/club-draft.ts'
import { closeOpenCard, clubPageState, isBeingEdited } from '../base/club-page-state.ts'
import { autosaveClub } from '../base/club-saving.ts'
import { clubDoc } from '../base/club-store.ts'

/**
 * Saves each change of the draft at once, but typed text only when its field is left or the page hidden.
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
    // Waits until the focus has moved: if another field has it then, the user is still typing.
    timer = setTimeout(() => isBeingEdited() || autosaveClub())
  }
  const subscriptions = [draftStore, clubDoc, clubPageState].map(store => store.subscribe(restart))
  const listeners = new AbortController()
  document.addEventListener('focusout', restart, listeners)
  document.addEventListener('visibilitychange', autosaveClub, listeners)
  window.addEventListener('beforeunload', autosaveClub, listeners)
  window.addEventListener('pagehide', autosaveClub, listeners)
  restart()

  return () => {
    clearTimeout(timer)
    listeners.abort()
    for (const unsubscribe of subscriptions) unsubscribe()
  }
}
