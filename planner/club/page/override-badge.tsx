import { useRef, useState } from 'react'
import './override-badge.css'
import { type ClubSection, clubSections } from '../../core/teams/club-sections.ts'
import { classes } from '../../shell/base/classes.ts'
import { useOutsideClose } from '../../shell/base/outside-press.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { clubDraft } from '../base/club-draft.ts'
import { restoreClubSections } from '../base/club-saving.ts'
import { clubOverrideMode, overriddenSections } from '../base/club-store.ts'
import { useClubStore } from '../base/shown-club.ts'

/** Tells a coach with club rights whether these sections follow the club or are the coach's own. */
export function ClubOverrideBadge({ sections }: { sections: readonly ClubSection[] }) {
  useClubStore()
  const box = useRef<HTMLSpanElement>(null)
  const [open, setOpen] = useState(false)
  useOutsideClose(box, open, () => setOpen(false))
  if (!clubOverrideMode()) return null

  const isOwn = (id: ClubSection) => overriddenSections().includes(id) && !clubDraft()?.resetSecs.includes(id)
  const own = clubSections.filter(({ id }) => sections.includes(id) && isOwn(id))
  const label = own.length ? 'Cambiado por mí' : 'Del club'
  function giveBack() {
    setOpen(false)
    for (const { id } of own) restoreClubSections(id)
  }

  return (
    <span ref={box} className={classes('override-badge', own.length > 0 && 'own')}>
      <button type="button" aria-expanded={open} onClick={() => setOpen(!open)}>
        <Icon k="sd" z={16} />
        {label}
      </button>
      {open && (
        <span className="club-tip" role="tooltip">
          {own.length ? (
            <>
              <span>
                <b>Cambiado por mí:</b> {own.map(({ title }) => title).join(', ')}. Solo cambia para ti.
              </span>
              <Button onClick={giveBack}>Volver a lo del club</Button>
            </>
          ) : (
            <span>
              <b>Del club.</b> Sigue lo que ponga el club.
            </span>
          )}
        </span>
      )}
    </span>
  )
}
