import { useState } from 'react'
import { useApp } from '../../core/profile/context.ts'
import type { PlannerBackup } from './backup-file.ts'
import { type ImportResult, importBackup } from './import-backup.ts'
import type { Clash, ClashAnswer } from './import-clashes.ts'

/** An import in progress: what it is doing and, in `clash`, the question that it has for the coach. */
export interface ImportRun {
  readonly progress: string
  readonly clash?: ItemClash
  cancel(): void
}

export interface ItemClash extends Clash {
  answer(answer: ClashAnswer): void
}

export function useImport() {
  const { store, dataPath } = useApp()
  const [run, setRun] = useState<ImportRun>()

  async function start(backup: PlannerBackup): Promise<ImportResult> {
    const control = new AbortController()
    const show = (progress: string, clash?: ItemClash) =>
      setRun({ progress: control.signal.aborted ? 'Cancelando…' : progress, clash, cancel })
    const cancel = () => {
      control.abort()
      show('')
    }
    const ask = async (clash: Clash) => {
      const answer = await new Promise<ClashAnswer>(answer => show('Importando…', { ...clash, answer }))
      show('Importando…')
      return answer
    }

    show('Importando…')
    const result = await importBackup(store, dataPath(), backup, { ask, progress: show }, control.signal)
    setRun(undefined)
    return result
  }
  return { run, start }
}
