import './loading-overlay.css'
import type { Profile } from '../core/profile/profile.ts'
import { firstLetters } from '../core/profile/roles.ts'
import { profileColour } from '../shell/pictures/profile-avatar.tsx'

interface LoadingOverlayProps {
  profile: Profile
  /** The profile whose data are loading, when that is another one. */
  viewed: Profile | undefined
}

/** Covers everything while a profile is being entered. */
export function LoadingOverlay({ profile, viewed }: LoadingOverlayProps) {
  const other = viewed && viewed.id !== profile.id ? viewed : undefined
  const shown = other ?? profile
  return (
    <div className="loading-overlay" role="status">
      <span className="loading-overlay-who" style={{ background: profileColour(shown) }} aria-hidden="true">
        {firstLetters(shown.name)}
      </span>
      <h1>{other ? `Datos de ${other.name}` : `Hola, ${profile.name}`}</h1>
      <p>{other ? 'Cargando su espacio…' : 'Cargando tus entrenamientos…'}</p>
    </div>
  )
}
