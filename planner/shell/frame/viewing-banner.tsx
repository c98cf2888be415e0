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

/** Reminds guests that they can only read, and coaches that the data they work on belong to another profile. */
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
          // A banner opened by hand doesn't close by itself: the button in it must not vanish just before it is pressed.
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
