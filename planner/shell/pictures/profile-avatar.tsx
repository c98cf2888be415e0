import './profile-avatar.css'
import { isDataImage } from '../../../common/image.ts'
import { isHexColour } from '../../../common/text.ts'
import { type Profile, profilePalette } from '../../core/profile/profile.ts'
import { profileInitials } from '../../core/profile/roles.ts'

interface ProfileAvatarProps {
  profile: Pick<Profile, 'name' | 'color' | 'photo'>
  /** Pixels. */
  size: number
}

export function ProfileAvatar({ profile, size }: ProfileAvatarProps) {
  const { name, photo } = profile
  const style = {
    width: size,
    height: size,
    fontSize: Math.round(size * 0.36),
    background: profileColour(profile),
  }
  return (
    <span className="profile-avatar" style={style} aria-hidden="true">
      {isDataImage(photo) ? <img src={photo} alt="" /> : profileInitials(name)}
    </span>
  )
}

export function profileColour({ color }: Pick<Profile, 'color'>): string {
  return isHexColour(color) ? color : profilePalette[0]
}
