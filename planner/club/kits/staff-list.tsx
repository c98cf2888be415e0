import './staff-list.css'
import { otherAppTarget } from '../../../common/home-screen.ts'
import { MAX_STAFF, type StaffMember } from '../../core/teams/team-model.ts'
import { classes } from '../../shell/base/classes.ts'
import { SectionCard } from '../../shell/controls/section.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { LinkButton, RemoveButton } from '../controls/buttons.tsx'
import { type EntryChange, withEntry } from '../controls/entries.ts'
import { useEditedIndex } from '../controls/entry-card.tsx'
import { initialsOf, KEEPER_COACH, mailLink, phoneLink } from './staff.ts'
import { StaffCard } from './staff-card.tsx'

interface StaffListProps {
  staff: readonly StaffMember[]
  onChange: (staff: StaffMember[]) => void
  /** Called after `onChange` if a card has made the change, so that it can be undone. */
  onAccepted: (change: EntryChange<StaffMember>) => void
}

/** A team's staff, with the goalkeeper coaches first. While a person is being edited, only that person shows. */
export function StaffList({ staff, onChange, onAccepted }: StaffListProps) {
  const [editedIndex, setEditedIndex] = useEditedIndex(staff)
  const remove = (position: number) => onChange(staff.toSpliced(position, 1))

  function close(position: number, after?: StaffMember) {
    setEditedIndex()
    if (!after) return
    onChange(withEntry(staff, position, after))
    onAccepted({ position, before: staff[position], after })
  }

  if (editedIndex !== undefined)
    return (
      <SectionCard>
        <StaffCard
          opened={staff[editedIndex] ?? { n: '', r: '', t: '', e: '' }}
          onClose={after => close(editedIndex, after)}
          onRemove={() => {
            setEditedIndex()
            remove(editedIndex)
          }}
        />
      </SectionCard>
    )

  const keeperCoachesFirst = [...staff.entries()].sort(
    ([, a], [, b]) => Number(isKeeperCoach(b)) - Number(isKeeperCoach(a)),
  )
  return (
    <SectionCard cls="staff-list">
      {staff.length ? (
        <ul>
          {keeperCoachesFirst.map(([i, person]) => (
            <Person key={i} person={person} onEdit={() => setEditedIndex(i)} onRemove={() => remove(i)} />
          ))}
        </ul>
      ) : (
        <p className="club-hint">Aún no has añadido a nadie.</p>
      )}
      {staff.length < MAX_STAFF && (
        <LinkButton onClick={() => setEditedIndex(staff.length)}>+ Añadir persona</LinkButton>
      )}
    </SectionCard>
  )
}

const isKeeperCoach = ({ r }: StaffMember) => r === KEEPER_COACH

function Person({
  person,
  onEdit,
  onRemove,
}: {
  person: StaffMember
  onEdit: () => void
  onRemove: () => void
}) {
  const { n, r, t, e } = person
  return (
    <li className={classes('staff-person', isKeeperCoach(person) && 'staff-lead')}>
      <span className="staff-avatar" aria-hidden="true">
        {initialsOf(n)}
      </span>
      <div className="staff-name">
        <b>{n}</b>
        {r && <small>{r}</small>}
      </div>
      <LinkButton aria-label={`Editar a ${n}`} onClick={onEdit}>
        Editar
      </LinkButton>
      <RemoveButton label={`Quitar a ${n}`} title="Quitar" onRemove={onRemove} />
      {(t || e) && (
        <div className="staff-contacts">
          {t && (
            <a
              href={phoneLink(t)}
              target={otherAppTarget()}
              rel="noopener noreferrer"
              aria-label={`Llamar a ${n}`}
            >
              <Icon k="ph" z={17} />
              <span>{t}</span>
            </a>
          )}
          {e && (
            <a
              href={mailLink(e)}
              target={otherAppTarget()}
              rel="noopener noreferrer"
              aria-label={`Escribir a ${n}`}
            >
              <Icon k="ml" z={17} />
              <span>{e}</span>
            </a>
          )}
        </div>
      )}
    </li>
  )
}
