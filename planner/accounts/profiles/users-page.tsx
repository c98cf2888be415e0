import './settings-pages.css'
import { useApp } from '../../core/profile/context.ts'
import { countViewers, MAX_VIEWERS } from '../../core/profile/roles.ts'
import { useTeamStore } from '../../core/teams/team-store.ts'
import { Button } from '../../shell/controls/button.tsx'
import { TextField } from '../../shell/controls/field.tsx'
import { CollapsibleSection } from '../../shell/controls/section.tsx'
import { Switch } from '../../shell/controls/switch.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { ProfileAvatar } from '../../shell/pictures/profile-avatar.tsx'
import { SettingsHeader } from '../../shell/settings/settings-header.tsx'
import { authService } from '../sign-in/auth.ts'
import { coachProfiles } from './admin-change.ts'
import { roleLine } from './profile-texts.ts'

/** Where the administrator manages the account's profiles. */
export function UsersPage() {
  return (
    <>
      <SettingsHeader t="Gestión de Usuarios y Permisos" />
      <div className="settings-page">
        <ProfilesSection />
        <KeepSection />
        <AccountSection />
      </div>
    </>
  )
}

function ProfilesSection() {
  const { profs, setDlg } = useApp()
  const clubTeams = useTeamStore(state => state.club.eq)
  return (
    <CollapsibleSection cls="kcard" t="Perfiles">
      <p className="account-page-muted">
        Toca un perfil para cambiar su nombre, color, PIN, rol y los equipos que lleva.
      </p>
      <ul className="account-page-rows">
        {profs.map(profile => (
          <li key={profile.id}>
            <button type="button" onClick={() => setDlg({ k: 'pform', mode: 'edit', pid: profile.id })}>
              <ProfileAvatar profile={profile} size={44} />
              <span className="account-page-text">
                <b>{profile.name}</b>
                <small>{roleLine(profile, profs, clubTeams)}</small>
              </span>
              <Icon k="cr" z={20} />
            </button>
          </li>
        ))}
      </ul>
      <div className="account-page-buttons">
        <Button tipo="contorno" onClick={() => setDlg({ k: 'pform', mode: 'new' })}>
          + Nuevo perfil
        </Button>
        {coachProfiles(profs).length > 0 && (
          <Button onClick={() => setDlg({ k: 'atrans' })}>Transferir administrador</Button>
        )}
      </div>
      <p className="account-page-muted">
        {countViewers(profs)} de {MAX_VIEWERS} invitados.
      </p>
    </CollapsibleSection>
  )
}

function KeepSection() {
  const { keep, prof, setKeep } = useApp()
  return (
    <CollapsibleSection cls="kcard" t="Sesión en este dispositivo">
      <div className="account-page-switch">
        <span className="account-page-text">
          <b>Mantener sesión abierta</b>
          <small>
            {keep.on
              ? 'Este dispositivo entra directo con el último perfil, sin pedir PIN.'
              : 'Al abrir la app se pide elegir perfil e introducir el PIN.'}
          </small>
        </span>
        <Switch
          on={keep.on}
          aria-label="Mantener sesión abierta"
          onClick={() => setKeep({ on: !keep.on, pid: prof?.id })}
        />
      </div>
    </CollapsibleSection>
  )
}

function AccountSection() {
  const { account, setDlg } = useApp()
  if (!account)
    return (
      <CollapsibleSection cls="kcard" t="Cuenta de usuario">
        <p className="account-page-muted">No hay una cuenta con sesión iniciada en este dispositivo.</p>
      </CollapsibleSection>
    )
  const hasPassword = authService.methods().password
  return (
    <CollapsibleSection cls="kcard" t="Cuenta de usuario">
      <p className="account-page-muted">
        Cuenta con la que has iniciado sesión en este dispositivo. Solo lo ve el administrador. Por seguridad
        la contraseña no se puede mostrar, solo cambiarla.
      </p>
      <TextField label="Email" readOnly aria-label="Email de la cuenta" value={account.email} />
      {hasPassword ? (
        <TextField
          label="Contraseña"
          type="password"
          readOnly
          autoComplete="off"
          aria-label="Contraseña de la cuenta"
          value="••••••••"
        />
      ) : (
        <p className="account-page-muted">Esta cuenta entra con Google.</p>
      )}
      <div className="account-page-buttons">
        {hasPassword && (
          <Button tipo="contorno" onClick={() => setDlg({ k: 'pwchg' })}>
            Cambiar contraseña
          </Button>
        )}
        <Button peligro onClick={() => setDlg({ k: 'acdel' })}>
          Eliminar mi cuenta
        </Button>
      </div>
    </CollapsibleSection>
  )
}
