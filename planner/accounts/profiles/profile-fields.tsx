import './profile-fields.css'
import type { ReactNode } from 'react'
import { isDataImage } from '../../../common/image.ts'
import { profilePalette } from '../../core/profile/profile.ts'
import { classes } from '../../shell/base/classes.ts'
import { Button } from '../../shell/controls/button.tsx'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { usePicturePicker } from '../../shell/pictures/use-picture-picker.tsx'
import { photoToAvatar } from './avatar-photo.ts'

interface PhotoFieldProps {
  photo: string | undefined
  color: string
  /** Shown while there is no photo. */
  initials: string
  onChange: (photo: string | undefined) => void
  onError: (error: string) => void
}

export function PhotoField({ photo, color, initials, onChange, onError }: PhotoFieldProps) {
  const picker = usePicturePicker(async file => onChange(await photoToAvatar(file)), onError)
  return (
    <FieldGroup label="Foto">
      <div className="profile-field-photo">
        <span style={{ background: color }} aria-hidden="true">
          {isDataImage(photo) ? <img src={photo} alt="" /> : initials}
        </span>
        <Button type="button" tipo="contorno" onClick={picker.open}>
          {photo ? 'Cambiar foto' : 'Añadir foto'}
        </Button>
        {photo && (
          <Button type="button" onClick={() => onChange(undefined)}>
            Quitar
          </Button>
        )}
        {picker.field}
      </div>
      <small>Opcional. Sin foto se usan las iniciales y el color.</small>
    </FieldGroup>
  )
}

export function ColourField({ color, onChange }: { color: string; onChange: (color: string) => void }) {
  return (
    <FieldGroup label="Color">
      <RadioGroup clase="profile-field-colours" etiqueta="Color">
        {profilePalette.map(choice => (
          <RadioButton
            key={choice}
            on={choice === color}
            aria-label={`Color ${choice}`}
            style={{ background: choice }}
            onClick={() => onChange(choice)}
          />
        ))}
      </RadioGroup>
    </FieldGroup>
  )
}

interface ToggleListProps {
  label: string
  /** The buttons' `name`, by which the form finds and focuses them if the choice isn't valid. */
  name: string
  /** Shown instead of the list if there are no items. */
  empty: string
  items: readonly { readonly id: string; readonly name: string }[]
  chosen: readonly string[]
  onChange: (chosen: string[]) => void
}

/** A list in which any number of items can be chosen. */
export function ToggleList({ label, name: field, empty, items, chosen, onChange }: ToggleListProps) {
  const toggled = (id: string) =>
    chosen.includes(id) ? chosen.filter(other => other !== id) : [...chosen, id]
  return (
    <FieldGroup label={label}>
      {!items.length && <small>{empty}</small>}
      <div className="profile-field-toggles">
        {items.map(({ id, name }) => (
          <button
            key={id}
            type="button"
            name={field}
            className={classes('chip', chosen.includes(id) && 'on')}
            aria-pressed={chosen.includes(id)}
            onClick={() => onChange(toggled(id))}
          >
            {name}
          </button>
        ))}
      </div>
    </FieldGroup>
  )
}

/** Controls that belong under one label. */
export function FieldGroup({ label, children }: { label: string; children: ReactNode }) {
  return (
    <fieldset className="profile-field">
      <legend>{label}</legend>
      {children}
    </fieldset>
  )
}
