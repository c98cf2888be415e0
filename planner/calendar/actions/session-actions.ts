import type { Times } from '../../club/base/times.ts'
import { patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import { newPlaceId } from '../../core/base/ids.ts'
import type { AppContext } from '../../core/profile/context.ts'
import type { Spot } from '../../core/profile/editor-opening.ts'
import {
  type CalendarPlace,
  deletePlace,
  getSessionStore,
  savePlace,
} from '../../core/sessions/session-store.ts'
import { formatDateDMY, isoDate } from '../../core/time/dates.ts'
import { placeIntoTeamFolders } from '../../library/filing/session-copies.ts'
import { messageOf } from '../../shell/base/use-task.ts'
import { popToast, popWarning } from '../../shell/dialogs/toast.ts'
import { currentCalendar, placedSessionLabel } from '../model/calendar.ts'
import { type DaySlot, nextUnpreparedSlot } from '../model/days.ts'
import { recordCalendarStep } from '../model/history.ts'
import { placeById } from '../model/steps.ts'
import { isSamePlacement, teamSlotsOnDate } from '../model/team-slots.ts'
import { openDialog, type TeamDay } from './page-state.ts'

/** What the calendar does with sessions. Each change can be undone as one step. */

/** Where changes are written. */
export type WriteTarget = Pick<AppContext, 'store' | 'dataPath'>

export function spotOf({ iso, q, j }: DaySlot): Spot {
  return { iso, team: q.n, sj: j }
}

export function openPlacedSession({ go }: AppContext, placeId: string): void {
  go('edit', { from: 'cal', id: placeById(placeId)?.tid ?? placeId, pid: placeId })
}

/** A session that the new one replaces (`spot.old`) stays on its day until the new one is saved. */
export function startNewSession({ go }: AppContext, spot: Spot): void {
  go('edit', { from: 'cal', spot })
}

/** Goes to the next slot that has no session, and asks what to put there. */
export function nextUnpreparedSession(): void {
  const now = new Date()
  const slot = nextUnpreparedSlot(currentCalendar().day, isoDate(now), now.getHours() * 60 + now.getMinutes())
  if (!slot) {
    popToast('No hay sesiones sin preparar en los próximos meses')
    return
  }
  patchCalendarStore({ cd: slot.iso })
  openDialog({ k: 'add', spot: spotOf(slot) })
}

/** The team's placements on a day, without those of deleted sessions, which another device may have left there. */
export function dayPlaces({ iso, team }: TeamDay): CalendarPlace[] {
  const { saved, places } = getSessionStore()
  const isLive = (place: CalendarPlace) => saved.some(({ id }) => id === place.tid)
  return places.filter(place => place.date === iso && place.team === team && isLive(place))
}

export async function unassign(
  app: WriteTarget,
  { id, date }: Pick<CalendarPlace, 'id' | 'date'>,
): Promise<void> {
  if (await tryOrWarn('No se pudo quitar', () => removeAsStep(app, [id], date)))
    popToast('Entrenamiento quitado del día (sigue en tu lista)')
}

export async function clearDay(app: WriteTarget, day: TeamDay): Promise<void> {
  const ids = dayPlaces(day).map(place => place.id)
  if (await tryOrWarn('No se pudo quitar', () => removeAsStep(app, ids, day.iso)))
    popToast(
      ids.length === 1 ? 'Entrenamiento quitado del día' : `${ids.length} entrenamientos quitados del día`,
    )
}

function removeAsStep(app: WriteTarget, ids: readonly string[], date: string): Promise<void> {
  const label =
    ids.length === 1
      ? `Quitado ${placedSessionLabel(ids[0]!)}`
      : `Quitados ${ids.length} entrenamientos del ${formatDateDMY(date)}`
  return recordCalendarStep(label, () => deletePlaces(app, ids))
}

export async function deletePlaces({ store, dataPath }: WriteTarget, ids: readonly string[]): Promise<void> {
  const tree = dataPath()
  for (const id of ids) await deletePlace(store, tree, id)
}

export async function copyDayPlacements(
  { store, dataPath }: WriteTarget,
  from: TeamDay,
  to: string,
): Promise<void> {
  if (!from.team || from.iso === to) return
  const tree = dataPath()
  const sources = dayPlaces(from)
  const date = formatDateDMY(to)
  let copies: readonly CalendarPlace[] = []
  const write = async () => {
    // Days of two mesocycles never share a session: what is changed for one of them would change the other.
    const filed: CalendarPlace[] = []
    for (const place of sources)
      filed.push({ ...place, tid: await placeIntoTeamFolders(store, tree, place.tid, place.team, to) })
    copies = copiesOf(filed, { team: from.team, iso: to })
    for (const copy of copies) await savePlace(store, tree, copy)
  }
  const label = `Copiado el ${formatDateDMY(from.iso)} al ${date}`
  if (!(await tryOrWarn('No se pudo copiar', () => recordCalendarStep(label, write)))) return
  if (copies.length > 1) popToast(`${copies.length} entrenamientos copiados al ${date}`)
  else if (copies.length) popToast(`Entrenamiento copiado al ${date}`)
  else popToast(sources.length ? 'Ya estaban en ese día' : 'Este día no tiene entrenamientos que copiar')
}

/** Copies of the placements that the day lacks. A session whose slot the day doesn't have becomes a loose one. */
function copiesOf(sources: readonly CalendarPlace[], day: TeamDay): CalendarPlace[] {
  const slots = teamSlotsOnDate(day.team, day.iso).map(slot => slot.j)
  const existing = dayPlaces(day)
  return sources.flatMap(source => {
    const { tid, team } = source
    const sj = slots.find(j => j === source.sj)
    const extra = source.extra || sj !== source.sj || undefined
    const copy = { id: newPlaceId(), tid, date: day.iso, team, sj, extra }
    return existing.some(place => isSamePlacement(place, copy)) ? [] : copy
  })
}

/** Fails when the placement is gone or can't be written. */
export async function saveSessionTime(
  { store, dataPath }: WriteTarget,
  id: string,
  { a, b }: Times,
): Promise<void> {
  const current = () => {
    const place = placeById(id)
    if (!place) throw new Error('The placement is gone')
    return place
  }
  await recordCalendarStep(`${a ? 'Hora de' : 'Quitada la hora de'} ${placedSessionLabel(id)}`, () =>
    savePlace(store, dataPath(), { ...current(), ts: a || undefined, te: b || undefined }),
  )
  // Fails if another device has cleared the day meanwhile.
  current()
  popToast(a ? 'Hora guardada' : 'Hora quitada')
}

/** Returns whether the work was done. If not, the coach sees a warning that begins with `failed`. */
export async function tryOrWarn(failed: string, work: () => Promise<unknown>): Promise<boolean> {
  try {
    await work()
    return true
  } catch (failure) {
    popWarning(failed + messageOf(failure))
    return false
  }
}
