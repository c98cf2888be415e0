import { type ReactNode, type RefObject, useEffect, useRef, useState } from 'react'
import { useLatest } from '../base/use-latest.ts'
import { Button } from '../controls/button.tsx'
import { ConfirmDialog } from './confirm-dialog.tsx'
import { FloatingOkCancel } from './floating-ok-cancel.tsx'

/** A press on these doesn't count as outside the zone: they lie over the page, or end the edit themselves. */
const GUARD_EXEMPT_SELECTOR = '.ovl,#klk,.kmenu,.kddx,.ktoast,.toast,.drx,.drpw,.drov,.kflot-ok,.kflot-no'

interface GuardProps {
  activo: boolean
  cambiado: () => boolean
  /** Returns false when the zone stays open. */
  guardar: () => unknown
  descartar: () => void
  /** What was edited, in the words of the question: "«Juvenil A»". */
  que: string
  /** If this is given, a press outside calls it instead of asking. `changed` tells whether there are changes. */
  alCerrar?: (changed: boolean) => void
  /** Selector of further areas that belong to the zone. */
  tambien?: string
}

interface Guard<E> {
  zona: RefObject<E | null>
  aviso: ReactNode
  /**
   * For buttons that lead away from the edit: asks about changes or, if there are none, calls `descartar`. Afterwards `then`
   * runs, unless the zone stays open. `alCerrar` isn't called.
   */
  salir: (then: () => void) => void
}

/** When the user presses outside the zone that was edited, asks whether to keep the changes. */
export function useUnsavedGuard<E extends HTMLElement = HTMLDivElement>(props: GuardProps): Guard<E> {
  const zona = useRef<E>(null)
  const latest = useLatest(props)
  const [asking, setAsking] = useState<{ next?: () => void }>()
  const isAsking = useLatest(asking)
  const { activo } = props

  useEffect(() => {
    if (!activo) return
    const isInside = (target: Element) => {
      const { tambien } = latest.current
      const exempt = tambien ? `${GUARD_EXEMPT_SELECTOR},${tambien}` : GUARD_EXEMPT_SELECTOR
      return !!zona.current?.contains(target) || !!target.closest(exempt)
    }
    // Selecting text may begin inside the zone and end outside it: that doesn't count as a press outside.
    let beganInside = false
    const press = ({ target }: Event) => {
      beganInside = isInside(target as Element)
    }
    const click = (event: MouseEvent) => {
      const target = event.target as Element
      const { alCerrar, cambiado, descartar } = latest.current
      if (!target.isConnected || isAsking.current || !zona.current) return
      // A click by a key or by code (`detail` 0) has no press before it.
      if (isInside(target) || (event.detail > 0 && beganInside)) return
      if (alCerrar) alCerrar(cambiado())
      else if (cambiado()) {
        event.preventDefault()
        event.stopImmediatePropagation()
        setAsking({})
      } else descartar()
    }
    window.addEventListener('pointerdown', press, true)
    window.addEventListener('click', click, true)
    return () => {
      window.removeEventListener('pointerdown', press, true)
      window.removeEventListener('click', click, true)
      setAsking(undefined)
    }
  }, [activo, latest, isAsking])

  const answer = (end: () => unknown) => () => {
    setAsking(undefined)
    if (end() !== false) asking?.next?.()
  }
  const salir = (next: () => void) => {
    if (props.cambiado()) return setAsking({ next })
    props.descartar()
    next()
  }
  const aviso = asking && (
    <ConfirmDialog
      titulo="Hay cambios sin aceptar"
      texto={`Has cambiado cosas en ${props.que}. ¿Quieres guardarlas o descartarlas?`}
      onClose={() => setAsking(undefined)}
      botones={
        <Button tipo="acento" onClick={answer(props.guardar)}>
          Guardar
        </Button>
      }
      segunda={<Button onClick={answer(props.descartar)}>Descartar</Button>}
    />
  )
  return { zona, aviso, salir }
}

interface InlineEditZoneProps {
  activo: boolean
  /** The zone's values as one text. */
  values: () => string
  /** Ends the edit. `before` holds the values from before the changes, for an undo; it is absent if nothing has changed. */
  alCerrar: (before?: string) => void
  tambien?: string
  /** Label of the OK button. */
  ok: string
  /** Puts values back. */
  restaurar: (before: string) => void
  children: ReactNode
}

/** A part of a page that is edited in place. A press outside keeps the changes and ends the edit. */
export function InlineEditZone({
  activo,
  values,
  alCerrar,
  tambien,
  ok,
  restaurar,
  children,
}: InlineEditZoneProps) {
  const before = useRef<string>(undefined)
  if (!activo) before.current = undefined

  const changed = () => before.current !== undefined && before.current !== values()
  const end = (how: (before: string | undefined) => void) => {
    const kept = changed() ? before.current : undefined
    before.current = undefined
    how(kept)
  }
  // Notes the values when the user first does something in the zone: changes from before that aren't part of his edit.
  const remember = () => {
    if (activo) before.current ??= values()
  }
  const { zona } = useUnsavedGuard({
    activo,
    que: '',
    tambien,
    cambiado: changed,
    guardar: () => {},
    descartar: () => {},
    alCerrar: () => end(alCerrar),
  })

  return (
    <>
      <div
        ref={zona}
        style={{ display: 'contents' }}
        onPointerDownCapture={remember}
        onFocusCapture={remember}
        onKeyDownCapture={remember}
      >
        {children}
      </div>
      {activo && (
        <FloatingOkCancel
          ok={ok}
          cambiado={changed}
          onOk={() => end(alCerrar)}
          onCancel={() =>
            end(kept => {
              if (kept !== undefined) restaurar(kept)
              alCerrar()
            })
          }
        />
      )}
    </>
  )
}
