import { type ReactNode, useEffect, useState } from 'react'
import type { StoredRecord } from '../../core/base/stored.ts'
import { useApp } from '../../core/profile/context.ts'
import { dropWork, keepWork, readWork, type WorkKey } from '../../core/profile/device-work.ts'
import { editorLeaveHook } from '../../core/profile/editor-handover.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'

/** What an app in a frame holds and its exercise doesn't have yet. */
export interface KeptWork {
  /** As the app has sent it last, in this page or in one that was ended: what opens it again. */
  readonly work: StoredRecord | undefined
  keep(work: StoredRecord): void
  /** The exercise has it, or it was given up. */
  drop(): void
}

interface OfferKeptWorkProps {
  /** The names of the piece of work, the present one first. */
  names: readonly string[]
  /** Where it was done. */
  where: string
  onClose: () => void
  /** The frame. */
  children: (kept: KeptWork) => ReactNode
}

/** Opens a frame, and before that asks about work that was cut off with its page. */
export function OfferKeptWork({ names, where, onClose, children }: OfferKeptWorkProps) {
  const { prof, dataPath } = useApp()
  const [keys] = useState(() => names.map((name): WorkKey => [dataPath(), prof?.id ?? '', name]))
  const [found, setFound] = useState<StoredRecord>()
  const [kept, open] = useState<KeptWork>()

  useEffect(() => {
    Promise.all(keys.map(readWork)).then(works => {
      const work = works.find(Boolean)
      if (work) setFound(work)
      else open(keptUnder(keys))
    })
  }, [keys])

  function discard() {
    const kept = keptUnder(keys)
    kept.drop()
    open(kept)
  }

  if (kept) return children(kept)
  if (!found) return null
  return (
    <ConfirmDialog
      onClose={onClose}
      titulo="Cambios sin guardar"
      texto={`La app se cerró con cambios sin guardar en ${where}. ¿Quieres recuperarlos?`}
      botones={
        <Button tipo="acento" onClick={() => open(keptUnder(keys, found))}>
          Recuperar
        </Button>
      }
      segunda={<Button onClick={discard}>Descartar</Button>}
    />
  )
}

function keptUnder(keys: readonly WorkKey[], found?: StoredRecord): KeptWork {
  let newest = found
  return {
    get work() {
      return newest
    },
    keep(work) {
      newest = work
      void keepWork(keys[0]!, work)
    },
    drop() {
      newest = undefined
      // Whoever has left the editor has saved the work or given it up.
      if (editorLeaveHook.keep) editorLeaveHook.keep(keys)
      else for (const key of keys) void dropWork(key)
    },
  }
}
