import { type ReactNode, useEffect, useState } from 'react'
import { newId } from '../../core/base/ids.ts'
import { sameJson } from '../../core/base/same-json.ts'
import type { StoredRecord } from '../../core/base/stored.ts'
import { useApp } from '../../core/profile/context.ts'
import {
  abandonedWorks,
  dropWork,
  keepWork,
  markAsOpen,
  type WorkKey,
} from '../../core/profile/device-work.ts'
import { editorLeaveHook, RESOLVED_ELSEWHERE } from '../../core/profile/editor-handover.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { popWarning } from '../../shell/dialogs/toast.ts'
import { beginDrawing } from './drawing.ts'

/** What was drawn in a frame (the board app or the physical editor) and isn't in its exercise yet. */
export interface KeptWork {
  /** Where the device keeps it. */
  readonly key: WorkKey
  /** What the app in the frame has sent last, in this page or in one that was killed. The frame opens with it again. */
  readonly work: StoredRecord | undefined
  keep(work: StoredRecord): void
  /** Deletes it from the device, once the exercise has it or the coach has discarded it. */
  drop(): void
}

interface OfferKeptWorkProps {
  /** The beginning of the keys under which the device keeps work on this board or sheet. */
  name: string
  /** The board or sheet, as the question names it. */
  where: string
  onClose: () => void
  /** The frame. */
  children: (kept: KeptWork) => ReactNode
}

/** Opens a frame, but first asks about unsaved work of a page that was killed. */
export function OfferKeptWork({ name, where, onClose, children }: OfferKeptWorkProps) {
  const { prof, dataPath } = useApp()
  const [keyParts] = useState(() => ({ tree: dataPath(), profile: prof?.id ?? '', name }))
  const [found, setFound] = useState<KeptWork>()
  const [kept, open] = useState<KeptWork>()

  // While somebody draws, the editor below takes over no changes from other devices. That must hold during the question,
  // too: a change could remove the exercise, and the question with it.
  useEffect(beginDrawing, [])
  useEffect(() => {
    const { tree, profile, name } = keyParts
    abandonedWorks(tree, profile).then(works => {
      const abandoned = works.find(([key]) => key[2].startsWith(`${name}/`))
      if (abandoned) setFound(keptUnder(...abandoned))
      else open(keptUnder([tree, profile, `${name}/${newId('')}`]))
    })
  }, [keyParts])
  useEffect(() => kept && markAsOpen(kept.key), [kept])

  if (kept) return children(kept)
  if (!found) return null

  async function decide(isWanted: boolean) {
    const works = await abandonedWorks(keyParts.tree, keyParts.profile)
    const stillKept = works.find(([key]) => sameJson(key, found!.key))
    if (!stillKept) {
      popWarning(RESOLVED_ELSEWHERE)
      // Opens no frame: the exercise may have a newer drawing by now, which the editor will show.
      return onClose()
    }
    const chosen = keptUnder(...stillKept)
    // Work that another window has added since is opened even after "Descartar": the coach wasn't asked about it.
    if (!isWanted && sameJson(chosen.work, found!.work)) chosen.drop()
    open(chosen)
  }

  return (
    <ConfirmDialog
      onClose={onClose}
      titulo="Cambios sin guardar"
      texto={`La app se cerró con cambios sin guardar en ${where}. ¿Quieres recuperarlos?`}
      botones={
        <Button tipo="acento" onClick={() => decide(true)}>
          Recuperar
        </Button>
      }
      segunda={<Button onClick={() => decide(false)}>Descartar</Button>}
    />
  )
}

function keptUnder(key: WorkKey, abandoned?: StoredRecord): KeptWork {
  let newest = abandoned
  return {
    key,
    get work() {
      return newest
    },
    keep(work) {
      newest = work
      void keepWork(key, work)
    },
    drop() {
      newest = undefined
      // The drawing may be part of the open editor's unsaved work by now. `keep` stores that work, and deletes the drawing's
      // own copy in the same step.
      if (editorLeaveHook.keep) editorLeaveHook.keep([key])
      else void dropWork(key)
    },
  }
}
