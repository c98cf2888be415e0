import { CornerUpLeft, Lock, LogOut, Plus, Settings, User, Users } from 'lucide'
import type { ReactNode } from 'react'
import './profile-menu.css'
import { useApp } from '../../core/profile/context.ts'
import type { Profile } from '../../core/profile/profile.ts'
import { firstLetters, isViewer, ROLE_LABELS, roleOf, viewableProfiles } from '../../core/profile/roles.ts'
import { classes } from '../base/classes.ts'
import { Button } from '../controls/button.tsx'
import { Popover } from '../dialogs/popover.tsx'
import { type IconNode, SvgIcon } from '../pictures/icons.tsx'
import { ProfileAvatar, profileColour } from '../pictures/profile-avatar.tsx'
import { afterEditor, guardPickLeave } from './pick-guard.tsx'

/** Everything about who uses the planner: other profiles, their data, one's own profile, locking and leaving. */
export function ProfileMenu({ onClose }: { onClose: () => void }) {
  const { prof: me, profs, datap, viewAs, setDlg, switchProfile, setWel, go, lock } = useApp()
  if (!me) return null

  const shown = datap ?? me
  const isVisiting = shown.id !== me.id
  const mayReturn = isVisiting && !isViewer(me)
  const others = profs.filter(({ id }) => id !== me.id)
  const closeThen = (action: () => void) => () => {
    onClose()
    action()
  }
  const leaveEditorThen = (action: () => void) => closeThen(() => afterEditor(action))
  const lookAt = (id: string) => {
    onClose()
    afterEditor(() => viewAs(id))
  }
  const backToMine = () => lookAt(me.id)

  return (
    <Popover onClose={onClose} fondo="kpbg" clase="kpm" role="menu" aria-label="Perfil">
      <div className="profile-menu-me">
        {mayReturn ? (
          <button
            type="button"
            role="menuitem"
            aria-label="Volver a mi espacio"
            title="Volver a mi espacio"
            style={{ background: profileColour(me) }}
            onClick={backToMine}
          >
            {firstLetters(me.name)}
          </button>
        ) : (
          <ProfileAvatar profile={me} size={44} />
        )}
        <span>
          <b>{me.name}</b>
          <small>
            {ROLE_LABELS[roleOf(me)].replace(' Principal', '')}
            {isVisiting && ` · viendo a ${shown.name}`}
          </small>
        </span>
      </div>

      <QuickLook profiles={viewableBy(me, profs)} shownId={shown.id} onLook={lookAt} />

      {(others.length > 0 || me.admin) && (
        <>
          <p className="profile-menu-title">Perfiles</p>
          <div className="profile-menu-people">
            {others.map(profile => (
              <button
                key={profile.id}
                type="button"
                role="menuitem"
                aria-label={`Entrar como ${profile.name}`}
                onClick={leaveEditorThen(() => setDlg({ k: 'ppin', purpose: 'enter', pid: profile.id }))}
              >
                <ProfileAvatar profile={profile} size={36} />
                <span>{profile.name}</span>
              </button>
            ))}
            {me.admin && (
              <>
                <Tile icon={Plus} onClick={closeThen(() => setDlg({ k: 'pform', mode: 'new' }))}>
                  Añadir
                </Tile>
                <Tile
                  icon={Users}
                  onClick={leaveEditorThen(() => {
                    switchProfile()
                    setWel({ unlocked: true, manage: true })
                  })}
                >
                  Gestionar
                </Tile>
              </>
            )}
          </div>
        </>
      )}

      <hr className="menu-rule" />
      <Entry
        icon={User}
        onClick={closeThen(() => setDlg({ k: 'pform', mode: 'edit', pid: me.id, self: true }))}
      >
        Editar
      </Entry>
      <Entry icon={Settings} onClick={closeThen(() => guardPickLeave('settings', () => go('settings')))}>
        Configuración
      </Entry>
      <Entry icon={Lock} onClick={closeThen(() => guardPickLeave('lock', lock))}>
        Bloquear
      </Entry>
      {mayReturn ? (
        <Entry icon={CornerUpLeft} onClick={backToMine}>
          Volver
        </Entry>
      ) : (
        <Entry
          icon={LogOut}
          onClick={closeThen(() => guardPickLeave('salir', () => afterEditor(switchProfile)))}
        >
          Salir
        </Entry>
      )}
    </Popover>
  )
}

/** The other profiles whose data `me` may look at. */
function viewableBy(me: Profile, profiles: readonly Profile[]): Profile[] {
  if (isViewer(me)) return viewableProfiles(me, profiles).map(id => profiles.find(other => other.id === id)!)
  return me.admin ? profiles.filter(other => other.id !== me.id && !isViewer(other)) : []
}

interface QuickLookProps {
  profiles: readonly Profile[]
  shownId: string
  onLook: (id: string) => void
}

function QuickLook({ profiles, shownId, onLook }: QuickLookProps) {
  if (!profiles.length) return null
  return (
    <>
      <p className="profile-menu-title">Ver datos de</p>
      <div className="profile-menu-others">
        {profiles.map(profile => (
          <button
            key={profile.id}
            type="button"
            role="menuitem"
            className={classes(profile.id === shownId && 'on')}
            title={`Ver datos de ${profile.name}`}
            onClick={() => onLook(profile.id)}
          >
            <ProfileAvatar profile={profile} size={36} />
          </button>
        ))}
      </div>
    </>
  )
}

interface EntryProps {
  icon: IconNode
  onClick: () => void
  children: ReactNode
}

function Tile({ icon, onClick, children }: EntryProps) {
  return (
    <button type="button" role="menuitem" onClick={onClick}>
      <span className="profile-menu-item">
        <SvgIcon d={icon} size={20} />
      </span>
      <span>{children}</span>
    </button>
  )
}

function Entry({ icon, onClick, children }: EntryProps) {
  return (
    <Button type="button" tipo="menu" role="menuitem" onClick={onClick}>
      <SvgIcon d={icon} />
      {children}
    </Button>
  )
}
