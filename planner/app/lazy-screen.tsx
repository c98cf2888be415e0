import { type ComponentType, lazy } from 'react'
import { Button } from '../shell/button.tsx'

const screens: (() => Promise<unknown>)[] = []

/** A screen whose code is fetched when it is first shown, or before that by `fetchScreens`. */
export function lazyScreen<P extends object = object>(load: () => Promise<ComponentType<P>>) {
  screens.push(load)
  return lazy(async () => ({ default: await load().catch((): ComponentType<P> => Missing) }))
}

/** Fetches the code of all screens in turn: on a pitch the line may be gone when one is first opened. */
export async function fetchScreens(): Promise<void> {
  for (const load of screens.splice(0)) await load().catch(() => {})
}

/** No line, or a new version of the app has taken the place of this one. */
function Missing() {
  return (
    <div className="missing" role="alert">
      <p>Esta pantalla no se ha podido descargar. Conéctate a Internet y vuelve a abrir la app.</p>
      <Button onClick={() => location.reload()}>Volver a abrir</Button>
    </div>
  )
}
