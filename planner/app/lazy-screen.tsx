import { type ComponentType, lazy } from 'react'
import { ScreenFailure } from '../shell/views/screen-failure.tsx'

const unfetchedScreens: (() => Promise<unknown>)[] = []

/** A screen whose code is fetched when it is first shown, or before that by `fetchScreens`. */
export function lazyScreen<P extends object = object>(load: () => Promise<ComponentType<P>>) {
  let fetched: ComponentType<P> | undefined
  unfetchedScreens.push(async () => {
    fetched = await load()
  })
  return lazy(() => {
    if (fetched) return atOnce({ default: fetched })
    return load().then(
      screen => ({ default: screen }),
      () => ({ default: Missing }),
    )
  })
}

/** Not a real promise: while waiting for one, React would show the placeholder for a third of a second. */
function atOnce<T>(value: T): Promise<T> {
  // biome-ignore lint/suspicious/noThenProperty: it takes the place of a promise
  return { then: (done: (value: T) => void) => done(value) } as Promise<T>
}

/**
 * Fetches the code of all screens in turn: on a pitch the network may be gone when one is first opened. What fails is
 * tried again at the next call.
 */
export async function fetchScreens(): Promise<void> {
  for (const load of unfetchedScreens.splice(0)) await load().catch(() => unfetchedScreens.push(load))
}

/** Shown when a screen's code can't be fetched: without a network, or once the server has only a newer version. */
function Missing() {
  return (
    <ScreenFailure>
      Esta pantalla no se ha podido descargar. Conéctate a Internet y vuelve a abrir la app.
    </ScreenFailure>
  )
}
