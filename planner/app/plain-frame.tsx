import { useEffect } from 'react'
import { MyProfilePage } from '../accounts/my-profile.tsx'
import { isAdmin } from '../accounts/roles.ts'
import { UsersPage } from '../accounts/users-page.tsx'
import { useApp } from '../core/app/context.ts'
import { loadSessions, useSessionStore } from '../core/session-store.ts'
import { Button } from '../shell/button.tsx'
import { loadKey, markLoaded } from '../shell/loading-gate.ts'

/** The app without its frame: whose data are shown, and the way to the pages about profiles. */
export function PlainFrame() {
  const { prof, datap, view, store, dataPath, go, lock, switchProfile } = useApp()
  const sessions = useSessionStore(state => state.saved)
  const key = loadKey(datap!.id, prof!.id)
  const tree = dataPath()
  useEffect(() => {
    const end = () => {
      markLoaded(key, 'club')
      markLoaded(key, 'datos')
    }
    loadSessions(store, tree).then(end, end)
  }, [store, tree, key])

  return (
    <main className="kcfg">
      {view === 'setme' && <MyProfilePage />}
      {view === 'setusers' && <UsersPage />}
      {!view.startsWith('set') && (
        <>
          <h1>Entrenamientos</h1>
          <p>{datap!.name}</p>
          <ul>
            {sessions.map(session => (
              <li key={session.id}>{session.name}</li>
            ))}
          </ul>
          <Button onClick={() => go('setme')}>Mi perfil</Button>
          {isAdmin(prof) && <Button onClick={() => go('setusers')}>Usuarios</Button>}
          <Button onClick={lock}>Bloquear</Button>
          <Button onClick={switchProfile}>Salir</Button>
        </>
      )}
    </main>
  )
}
