import { useLayoutEffect } from 'react'
import { session } from '../../model/session.ts'
import { uiStore } from '../../model/ui-store.ts'
import { isOnBlankPaper } from '../sketch/sketch-layer.ts'

/** Classes of the body that tell the styles about the session's state. */
const CLASSES: Readonly<Record<string, () => boolean>> = {
  fs: () => session.fs,
  fsmin: () => session.fs && session.fsmin,
  // Without a class, the dock lies at the bottom.
  'dk-t': () => session.dock === 'dk-t',
  'dk-l': () => session.dock === 'dk-l',
  'dk-r': () => session.dock === 'dk-r',
  tcone: () => session.tool === 'cone:shot',
  'in-norba': () => session.embed,
  'gate-off': () => session.gateOff,
  sk: () => session.lapiz.on,
  skblank: isOnBlankPaper,
}

/** Keeps the classes up to date while the calling component is on the page, without rendering it again. */
export function useBodyClasses(): void {
  useLayoutEffect(() => {
    const apply = () => {
      for (const [name, holds] of Object.entries(CLASSES)) document.body.classList.toggle(name, holds())
    }
    apply()
    return uiStore.subscribe(apply)
  }, [])
}
