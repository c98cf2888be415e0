import './club-logo.css'
import { isDataImage } from '../../../common/image.ts'
import { useShownClub } from '../../core/teams/club-services.ts'
import { BrandLogo } from '../pictures/brand-logo.tsx'

/** The club's crest and name; the app's own mark until there is a crest. */
export function NavClubLogo() {
  const logo = useShownClub(({ identity }) => identity?.logo)
  const name = useShownClub(({ identity }) => identity?.name)
  return (
    <div className="club-logo">
      {isDataImage(logo) ? (
        <>
          <img src={logo} alt="Escudo" />
          <span className="club-logo-name">{name || 'Mi club'}</span>
        </>
      ) : (
        <BrandLogo height={38} />
      )}
    </div>
  )
}
