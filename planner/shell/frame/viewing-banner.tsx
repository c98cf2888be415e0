import { Lock, User } from 'lucide'
import { useEffect, useRef, useState } from 'react'
import './viewing-banner.css'
import { useApp } from '../../core/profile/context.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { classes } from '../base/classes.ts'
import { Button } from '../controls/button.tsx'
import { SvgIcon } from '../pictures/icons.tsx'
import { afterEditor } from './pick-guard.tsx'

const STAYS_MS = 4500

/** Reminds a guest that it can only read, and a profile that works on another's data whose data they are. */
export function ViewingBanner() {
  const { prof, datap, viewAs } = useApp()
  const reads = isViewer(prof)
  const other = datap && datap.id !== prof?.id ? datap : undefined
  const [isOpen, setIsOpen] = useState(true)
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another profile opens the banner again
  useEffect(() => {
    setIsOpen(true)
    closing.current = setTimeout(() => setIsOpen(false), STAYS_MS)
    return () => clearTimeout(closing.current)
  }, [reads, other?.id, prof?.id])

  if (!prof || !(reads || other)) return null
  return (
    <div className={classes('kbf', !reads && 'ed')} role="status">
      <button
        type="button"
        className="viewing-banner-button"
        aria-expanded={isOpen}
        aria-label={reads ? 'Solo lectura' : 'Viendo los datos de otro perfil'}
        onClick={() => {
          // A banner opened by hand stays open: its button must not go from under the finger.
          clearTimeout(closing.current)
          setIsOpen(!isOpen)
        }}
      >
        <SvgIcon d={reads ? Lock : User} size={20} />
      </button>
      {isOpen && (
        <div className="viewing-banner-text">
          {reads ? (
            <span>
              Solo lectura
              {other && ` · fichas de ${other.name}`}
            </span>
          ) : (
            <>
              <span>
                Viendo y editando a <b>{other?.name}</b>
              </span>
              <Button type="button" onClick={() => afterEditor(() => viewAs(prof.id))}>
                Volver a mi espacio
              </Button>
            </>
          )}
        </div>
      )}
    </div>
  )
}
