import { useEffect, useState } from 'react'
import { useApp } from '../../core/profile/context.ts'
import { editorLeaveHook } from '../../core/profile/editor-handover.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { clearReviewCache } from '../../report/review/review-cache.ts'
import { dropDestination, type EditorHost, leaveEditor } from './editor-host.ts'
import { endTyping } from './end-typing.ts'
import type { Recovery } from './recovery.ts'

/** What the session editor and the exercise editor have in common. */
interface OpenEditor {
  readonly recovery: Recovery
  isDirty(): boolean
  requestLeave(): void
  /** Starts storing unsaved work on the device, and following other devices' changes. Returns how to end both. */
  start(): () => void
}

/**
 * Opens an editor once, and makes it react to "back", to closing the tab and to going to the background. While the editor is
 * loading, or if that has failed, "back" leaves at once.
 */
export function useOpenEditor<E extends OpenEditor>(
  open: (host: EditorHost) => Promise<E>,
): { editor?: E; failed?: true } {
  const { store, dataPath, prof, datap, prefProf, go, opening } = useApp()
  const [opened, setOpened] = useState<{ editor?: E; failed?: true }>({})

  // biome-ignore lint/correctness/useExhaustiveDependencies: an editor opens once, for the profile shown then
  useEffect(() => {
    const by = prof?.id === datap?.id ? '' : prof?.id
    const host = {
      store,
      tree: dataPath(),
      readOnly: isViewer(prof),
      prefs: prefProf?.prefs,
      by,
      go,
      opening,
    }
    const mounted = new AbortController()
    dropDestination()
    editorLeaveHook.leave = () => leaveEditor(host)

    open(host).then(
      editor => {
        if (mounted.signal.aborted) return
        tieToPage(editor, mounted.signal)
        setOpened({ editor })
      },
      () => setOpened({ failed: true }),
    )
    return () => {
      mounted.abort()
      clearReviewCache()
      for (const call of ['leave', 'release', 'keep', 'flush'] as const) editorLeaveHook[call] = undefined
    }
  }, [])

  return opened
}

function tieToPage(editor: OpenEditor, signal: AbortSignal): void {
  const holdPage = (event: BeforeUnloadEvent) => {
    if (editor.isDirty()) event.preventDefault()
  }
  signal.addEventListener('abort', editor.start())
  signal.addEventListener('abort', editor.recovery.hold())
  window.addEventListener('beforeunload', holdPage, { signal })
  // All three are needed: browsers may drop what a page writes after `beforeunload`, iPhones lack that event, and a phone
  // may kill a page in the background without a further event.
  window.addEventListener('beforeunload', editor.recovery.flush, { signal })
  window.addEventListener('pagehide', editor.recovery.flush, { signal })
  document.addEventListener('visibilitychange', editor.recovery.flush, { signal })
  editorLeaveHook.leave = () => {
    endTyping()
    editor.requestLeave()
  }
  editorLeaveHook.keep = editor.recovery.keep
  editorLeaveHook.flush = editor.recovery.flush
  editorLeaveHook.release = () => {
    window.removeEventListener('beforeunload', holdPage)
    // A frame with an unsaved drawing would also stop the page from closing.
    for (const frame of document.querySelectorAll('iframe')) frame.remove()
  }
}
