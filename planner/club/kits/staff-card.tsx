import { useState } from 'react'
import type { StaffMember } from '../../core/teams/team-model.ts'
import { Button } from '../../shell/controls/button.tsx'
import { TextField } from '../../shell/controls/field.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { IconButton } from '../controls/buttons.tsx'
import { useEntryCard } from '../controls/entry-card.tsx'
import { ChipField, FieldRow } from '../controls/form.tsx'
import { initialsOf, isCustomRole, OTHER_ROLE, STAFF_ROLES } from './staff.ts'

interface StaffCardProps {
  opened: StaffMember
  onClose: (accepted?: StaffMember) => void
  onRemove: () => void
}

/** One person while being edited. */
export function StaffCard({ opened, onClose, onRemove }: StaffCardProps) {
  const { entry, change, zona, nameField, buttons } = useEntryCard({
    opened,
    ok: 'Guardar persona',
    nameMissing: 'Escribe el nombre',
    onClose,
  })
  const [picksOther, setPicksOther] = useState(() => isCustomRole(opened))
  const writesRole = picksOther || isCustomRole(entry)
  const [asking, setAsking] = useState(false)
  const name = entry.n.trim()

  function pickRole(role: string) {
    setPicksOther(role === OTHER_ROLE)
    change({ r: role === OTHER_ROLE ? '' : role })
  }

  return (
    <div ref={zona} className="club-form">
      <header className="staff-card-head">
        <span className="staff-avatar" aria-hidden="true">
          {initialsOf(name)}
        </span>
        <div className="staff-name">
          <b>{name || 'Persona nueva'}</b>
          {entry.r && <small>{entry.r}</small>}
        </div>
        <IconButton k="tr" label="Quitar a esta persona" onClick={() => setAsking(true)} />
      </header>
      <TextField
        ref={nameField}
        label="Nombre"
        placeholder="Nombre y apellido"
        maxLength={40}
        autoCapitalize="words"
        value={entry.n}
        onChange={event => change({ n: event.target.value })}
      />
      <ChipField
        label="Cargo"
        options={STAFF_ROLES}
        value={writesRole ? OTHER_ROLE : entry.r}
        onChange={pickRole}
      />
      {writesRole && (
        <TextField
          label="Otro cargo"
          placeholder="Ej. Analista de vídeo"
          maxLength={30}
          value={entry.r}
          onChange={event => change({ r: event.target.value })}
        />
      )}
      <FieldRow>
        <TextField
          label="Teléfono"
          placeholder="Ej. 600 123 456"
          maxLength={20}
          inputMode="tel"
          value={entry.t}
          onChange={event => change({ t: event.target.value })}
        />
        <TextField
          label="Correo"
          placeholder="nombre@miclub.com"
          maxLength={60}
          inputMode="email"
          autoCapitalize="none"
          spellCheck={false}
          value={entry.e}
          onChange={event => change({ e: event.target.value })}
        />
      </FieldRow>
      {buttons}
      {asking && (
        <ConfirmDialog
          titulo={`¿Quitar a ${name ? `«${name}»` : 'esta persona'}?`}
          texto="Dejará de salir en el cuerpo técnico."
          onClose={() => setAsking(false)}
          botones={
            <>
              <Button peligro onClick={onRemove}>
                Quitar
              </Button>
              <Button onClick={() => setAsking(false)}>Cancelar</Button>
            </>
          }
        />
      )}
    </div>
  )
}
