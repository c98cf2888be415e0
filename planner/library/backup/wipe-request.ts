import { createStore } from 'zustand/vanilla'
import type { Profile } from '../../core/profile/profile.ts'

/** A wipe of these profiles, which waits until their backup has been saved. */
export interface WipeRequest {
  readonly profiles: readonly Profile[]
  readonly verb: 'eliminar' | 'reiniciar'
  /** True lets the wipe go on. */
  answer(goOn: boolean): void
}

export const wipeRequest = createStore<WipeRequest | undefined>(() => undefined)

export function askForBackup(profiles: readonly Profile[], verb: WipeRequest['verb']): Promise<boolean> {
  return new Promise(resolve => {
    const answer = (goOn: boolean) => {
      wipeRequest.setState(undefined, true)
      resolve(goOn)
    }
    wipeRequest.setState({ profiles, verb, answer }, true)
  })
}
