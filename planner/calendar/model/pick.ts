import { type CalendarPick, getCalendarStore, patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import { newPlaceId } from '../../core/base/ids.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import type { AppContext } from '../../core/profile/context.ts'
import { isViewer } from '../../core/profile/roles.ts'
import {
  deletePlace,
  getSessionStore,
  patchSessionStore,
  placeStillOn,
  placesOfSession,
  savePlace,
} from '../../core/sessions/session-store.ts'
import { formatDateDMY } from '../../core/time/dates.ts'
import { placeIntoTeamFolders } from '../../library/filing/session-copies.ts'
import { messageOf } from '../../shell/base/use-task.ts'
import { popToast, popWarning } from '../../shell/dialogs/toast.ts'
import { queueForTree } from '../../shell/frame/follow-teams.ts'
import { recordCalendarStep } from './history.ts'
import { sessionName } from './placed-sessions.ts'
import { isSamePlacement } from './team-slots.ts'

/** How a day gets a session that already exists: the coach picks one in the list of sessions. */

type Navigation = Pick<AppContext, 'go'>

export function startPick({ go }: Navigation, cpick: CalendarPick): void {
  patchCalendarStore({ cpick })
  patchSessionStore({ dq: '' })
  go('dash')
  window.scrollTo({ top: 0 })
}

/** Returns to the calendar without changing the date that it shows. */
export function endPick({ go }: Navigation): void {
  patchCalendarStore({ cpick: undefined, keepCd: true })
  go('cal')
  window.scrollTo({ top: 0 })
}

/** Puts the picked session on its day, and shows a message. After a failure the coach can pick another one. */
export async function placePickedSession(
  app: Pick<AppContext, 'store' | 'prof' | 'dataPath' | 'go'>,
  sessionId: string,
): Promise<void> {
  const pick = getCalendarStore().cpick
  if (!pick || pick.busy || isViewer(app.prof)) return
  const busy = { ...pick, busy: true }
  const isStillOpen = () => getCalendarStore().cpick === busy
  patchCalendarStore({ cpick: busy })
  try {
    const tree = app.dataPath()
    await queueForTree(app.store, tree, () => putOnDay(app.store, tree, pick, sessionId))
    if (!isStillOpen()) return
    patchCalendarStore({ cd: pick.iso })
    endPick(app)
  } catch (failure) {
    if (isStillOpen()) patchCalendarStore({ cpick: pick })
    popWarning(`No se pudo añadir${messageOf(failure)}`)
  }
}

async function putOnDay(
  store: CloudStore,
  tree: string,
  pick: CalendarPick,
  sessionId: string,
): Promise<void> {
  const session = getSessionStore().saved.find(({ id }) => id === sessionId)
  if (!session) throw new Error('el entrenamiento ya no existe')
  const { iso: date, sj } = pick
  const team = pick.team.trim()
  const label = `${pick.old ? 'Cambiado por «' : 'Añadido «'}${sessionName(session)}» al ${formatDateDMY(date)}`

  await recordCalendarStep(label, async () => {
    const tid = team ? await placeIntoTeamFolders(store, tree, sessionId, team, date) : sessionId
    const old = placeStillOn(date, pick.old)
    const made = { id: newPlaceId(), tid, date, team, sj, extra: pick.x || undefined }
    const others = placesOfSession(tid).filter(({ id }) => id !== old)
    if (others.some(other => isSamePlacement(other, made))) {
      if (old) await deletePlace(store, tree, old)
      return popToast('Ya estaba en ese día')
    }
    await savePlace(store, tree, made, { old })
    popToast(`Entrenamiento añadido al ${formatDateDMY(date)}`)
  })
}
