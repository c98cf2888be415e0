import { useEffect, useRef, useState } from 'react'
import { glide } from '../../shell/base/screen.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { useUnsavedGuard } from '../../shell/dialogs/edit-guard.tsx'
import { FloatingOkCancel } from '../../shell/dialogs/floating-ok-cancel.tsx'
import { popWarning } from '../../shell/dialogs/toast.ts'
import { clubPageState } from '../base/club-page-state.ts'
import type { Entry } from './entries.ts'

interface EntryCardProps<T> {
  /** The entry when the card opens; a new one has no name. */
  opened: T
  /** Label of the OK button, and what it says about a blank name. */
  ok: string
  nameMissing: string
  /** Gets the entry when it has a name and was changed. */
  onClose: (accepted?: T) => void
}

/**
 * An entry that is edited in place. The card works on its own copy, so a save that runs meanwhile stores the entry as
 * it was. OK, a press outside and leaving the page keep the changes.
 */
export function useEntryCard<T extends Entry>({ opened, ok, nameMissing, onClose }: EntryCardProps<T>) {
  const [entry, setEntry] = useState(opened)
  const nameField = useRef<HTMLInputElement>(null)
  const isNew = !opened.n

  const hasName = !!entry.n.trim()
  const changed = () => JSON.stringify(trimmed(entry)) !== JSON.stringify(trimmed(opened))
  const close = () => onClose(hasName && changed() ? trimmed(entry) : undefined)
  const cancel = () => onClose()
  function accept() {
    if (hasName) return close()
    popWarning(nameMissing)
    nameField.current?.focus()
  }

  useOpenCard(true, close)
  const { zona } = useUnsavedGuard({
    activo: true,
    que: '',
    cambiado: changed,
    guardar: close,
    descartar: cancel,
    alCerrar: close,
  })
  useEffect(() => {
    if (isNew) nameField.current!.focus({ preventScroll: true })
    zona.current!.scrollIntoView({ block: 'start', behavior: glide() })
  }, [isNew, zona])

  return {
    entry,
    change: (fields: Partial<T>) => setEntry(shown => ({ ...shown, ...fields })),
    zona,
    nameField,
    buttons: <FloatingOkCancel ok={ok} cambiado={changed} onOk={accept} onCancel={cancel} />,
  }
}

/** While `open`, `closeOpenCard` calls `close`. */
export function useOpenCard(open: boolean, close: () => void): void {
  const latest = useLatest(close)
  useEffect(() => {
    if (!open) return
    const closeCard = () => latest.current()
    clubPageState.setState({ closeCard })
    return () => {
      if (clubPageState.getState().closeCard === closeCard) clubPageState.setState({ closeCard: undefined })
    }
  }, [open, latest])
}

function trimmed<T extends Entry>(entry: T): T {
  const fields = Object.entries(entry).map(([key, value]) => [
    key,
    typeof value === 'string' ? value.trim() : value,
  ])
  return Object.fromEntries(fields)
}
