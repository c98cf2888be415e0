import './choice-cards.css'
import './profile-picker.css'
import type { Profile } from '../../core/profile/profile.ts'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { ProfileAvatar } from '../../shell/pictures/profile-avatar.tsx'

interface PickerEntry {
  readonly id: string
  readonly title: string
  readonly line?: string
  readonly profile?: Profile
}

interface ProfilePickerListProps {
  label: string
  current: string | undefined
  entries: readonly PickerEntry[]
  onPick: (id: string) => void
}

export function ProfilePickerList({ label, current, entries, onPick }: ProfilePickerListProps) {
  return (
    <RadioGroup clase="choices profile-picker" etiqueta={label}>
      {entries.map(({ id, title, line, profile }) => (
        <RadioButton key={id} on={id === current} onClick={() => onPick(id)}>
          {profile && <ProfileAvatar profile={profile} size={38} />}
          <span>
            <b>{title}</b>
            {line && <small>{line}</small>}
          </span>
          <i aria-hidden="true" />
        </RadioButton>
      ))}
    </RadioGroup>
  )
}
