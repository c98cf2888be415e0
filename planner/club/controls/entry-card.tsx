import { useEffect, useRef, useState } from 'react'
import { glide } from '../../shell/base/screen.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { useUnsavedGuard } from '../../shell/dialogs/edit-guard.tsx'
import { FloatingOkCancel } from '../../shell/dialogs/floating-ok-cancel.tsx'
import { popWarning } from '../../shell/dialogs/toast.ts'
import { clubPageState } from '../base/club-page-state.ts'
import { type Entry, indexOfEntry } from './entries.ts'

interface EntryCardProps<T> {
  /** The entry when the card opens; a new one has no name. */
  opened: T
  /** The label of the OK button. */
  ok: string
  /** The warning that the OK button shows if the name is blank. */
  nameMissing: string
  /** Gets the entry when it has a name and was changed. */
  onClose: (accepted?: T) => void
}

/**
 * Returns the index of the entry whose card is open, and a function that opens the card at an index, or closes it if it gets
 * none. A new entry has the index after the last one. Until something is changed in the card, it moves along with its entry,
 * and closes if another device deletes the entry.
 */
export function useEditedIndex(list: readonly Entry[]) {
  const [edited, setEdited] = useState<{ index: number; name: string | undefined }>()
  const edit = (index?: number) =>
    setEdited(index === undefined ? undefined : { index, name: list[index]?.n })
  if (!edited) return [undefined, edit] as const
  const index = edited.name === undefined ? list.length : indexOfEntry(list, edited.index, edited.name)
  if (index < 0) edit()
  return [index < 0 ? undefined : index, edit] as const
}

/**
 * An entry that is edited in place. The card keeps its changes to itself, so a save that runs meanwhile stores the entry
 * as it was. The changes are accepted by the OK button, by a press outside the card and by leaving the page.
 */
export function useEntryCard<T extends Entry>({ opened, ok, nameMissing, onClose }: EntryCardProps<T>) {
  const [changes, setChanges] = useState<Partial<T>>({})
  const entry = { ...opened, ...changes }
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

  useCardCloser(changed(), close)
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
    change: (fields: Partial<T>) => setChanges(made => ({ ...made, ...fields })),
    zona,
    nameField,
    buttons: <FloatingOkCancel ok={ok} cambiado={changed} onOk={accept} onCancel={cancel} />,
  }
}

/** While `open` is true, `closeOpenCard` of `club-page-state.ts` calls `close`. */
export function useCardCloser(open: boolean, close: () => void): void {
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
