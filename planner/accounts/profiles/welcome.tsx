import './welcome.css'
import { Power, Users } from 'lucide'
import { useEffect } from 'react'
import { useApp } from '../../core/profile/context.ts'
import type { Profile } from '../../core/profile/profile.ts'
import { ROLE_LABELS, roleOf } from '../../core/profile/roles.ts'
import { useShownClub } from '../../core/teams/club-services.ts'
import { readClubTeams } from '../../core/teams/team-store.ts'
import { useBackStep } from '../../shell/base/use-back-step.ts'
import { useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { CheckBox } from '../../shell/controls/check-box.tsx'
import { BrandLogo, BrandName } from '../../shell/pictures/brand-logo.tsx'
import { Icon, SvgIcon } from '../../shell/pictures/icons.tsx'
import { ProfileAvatar } from '../../shell/pictures/profile-avatar.tsx'

/** The profile chooser. Each profile is entered with its PIN; the administrator's PIN also allows changing them all. */
export function WelcomeScreen() {
  const { profs, wel, account, keep, gate, setWel, setDlg, setKeep, signOut } = useApp()
  const { manage } = wel
  useBackStep(manage, () => setWel({ manage: false }))
  // The profile editor offers the club's teams. While a profile is being opened (`busy`), nobody needs them.
  useEffect(() => {
    if (!wel.busy) readClubTeams().catch(() => {})
  }, [wel.busy])
  const leaving = useTask()
  const busy = wel.busy || leaving.busy
  const crest = useShownClub(({ identity }) => identity?.logo)
  const clubName = useShownClub(({ identity }) => identity?.name)
  const add = () => gate('add', undefined, () => setDlg({ k: 'pform', mode: 'new' }))

  return (
    <main className={busy ? 'wel busy' : 'wel'}>
      <header>
        {crest ? (
          <span className="welcome-club">
            <img src={crest} alt="Escudo" />
            <b>{clubName || 'Mi club'}</b>
          </span>
        ) : (
          <BrandLogo />
        )}
        {profs.length > 0 && !manage && (
          <button
            type="button"
            title="Gestionar perfiles"
            disabled={busy}
            onClick={() => gate('manage', undefined, () => setWel({ unlocked: true, manage: true }))}
          >
            <SvgIcon d={Users} size={22} />
          </button>
        )}
        {account && (
          <button
            type="button"
            title="Cerrar sesión"
            disabled={busy}
            onClick={() => leaving.run(signOut, () => '')}
          >
            <SvgIcon d={Power} size={22} />
          </button>
        )}
      </header>

      <h1>Bienvenido</h1>
      <p className="welcome-subtitle" role="status">
        {leaving.busy ? 'Cerrando sesión…' : subtitleOf(wel)}
      </p>

      {profs.length > 0 && (
        <>
          <ul className="welcome-grid" inert={leaving.busy}>
            {profs.map(profile => (
              <li key={profile.id}>
                <ProfileCard profile={profile} />
              </li>
            ))}
            {!manage && (
              <li>
                <button type="button" className="welcome-card welcome-add" disabled={busy} onClick={add}>
                  <Icon k="pl" z={34} />
                  <b>Añadir perfil</b>
                </button>
              </li>
            )}
          </ul>
          {manage && (
            <Button tipo="acento" className="welcome-done" onClick={() => setWel({ manage: false })}>
              Listo
            </Button>
          )}
          {/* This applies to the profile that is entered next, not to the one used last. */}
          <CheckBox checked={keep.on} disabled={busy} onChange={on => setKeep({ on })}>
            Mantener sesión abierta en este dispositivo
          </CheckBox>
        </>
      )}

      <footer>
        <small>{account?.email}</small>
        {crest && <BrandName />}
      </footer>
    </main>
  )
}

function ProfileCard({ profile }: { profile: Profile }) {
  const { wel, gate, setDlg } = useApp()
  const { id, name } = profile
  const edit = () => setDlg({ k: 'pform', mode: 'edit', pid: id })
  const remove = () => setDlg({ k: 'pdel', pid: id })
  return (
    <>
      <button
        type="button"
        className="welcome-card"
        disabled={wel.manage || wel.busy}
        onClick={() => setDlg({ k: 'ppin', purpose: 'enter', pid: id })}
      >
        <ProfileAvatar profile={profile} size={76} />
        <b>{name}</b>
        <small>{ROLE_LABELS[roleOf(profile)]}</small>
      </button>
      {wel.manage && (
        <div className="welcome-tools">
          <Button aria-label={`Editar ${name}`} onClick={() => gate('edit', id, edit)}>
            Editar
          </Button>
          {!profile.admin && (
            <Button peligro aria-label={`Eliminar ${name}`} onClick={() => gate('del', id, remove)}>
              Eliminar
            </Button>
          )}
        </div>
      )}
    </>
  )
}

function subtitleOf({ busy, manage }: { busy: boolean; manage: boolean }): string {
  if (busy) return 'Abriendo perfil…'
  return manage ? 'Edita o elimina perfiles. Pulsa «Listo» al terminar.' : 'Elige tu perfil para entrar'
}
