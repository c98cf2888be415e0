import { requestSeasonDialog } from '../../club/base/team-card-request.ts'
import {
  activateSeasonFromCalendar,
  createMesocycleOnCalendar,
  deleteMesocycleOnCalendar,
  planBoundaryMove,
  renameMesocycleOnCalendar,
  toggleDayOff,
} from '../../club/base/team-edits.ts'
import { patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import type { AppContext } from '../../core/profile/context.ts'
import { freeMesocycleName } from '../../core/teams/team-model.ts'
import { allTeams } from '../../core/teams/team-store.ts'
import { formatDateDMY } from '../../core/time/dates.ts'
import { findTeamByName, type Mesocycle } from '../../core/time/seasons.ts'
import { popOutcome, popWarning } from '../../shell/dialogs/toast.ts'
import { recordTeamStep } from '../model/history.ts'
import type { BoundaryMarker } from '../model/milestones.ts'
import { quoted } from '../model/texts.ts'
import { zoomIn } from '../model/view-stack.ts'
import {
  type BoundaryMove,
  beginMove,
  endMove,
  getPageState,
  openDialog,
  type PendingChange,
  type PendingMesocycle,
  type TeamDay,
} from './page-state.ts'
import { dayPlaces, deletePlaces, tryOrWarn, type WriteTarget } from './session-actions.ts'

/** What the calendar does with a team's season. Each change can be undone as one step, except activating a past season. */

/** Asks first when mesocycles would be deleted. */
export function requestBoundaryMove(marker: BoundaryMarker, iso: string): void {
  const move = { plan: planBoundaryMove(marker, iso), label: marker.t, iso }
  if (move.plan.er) popWarning(move.plan.er)
  else if (move.plan.del.length) openDialog({ k: 'boundary', move })
  else void applyBoundaryMove(move)
}

export async function applyBoundaryMove({ plan, label, iso }: BoundaryMove): Promise<void> {
  const { short, del } = plan
  const date = formatDateDMY(iso)
  const done = [
    `«${label}» movido al ${date}`,
    short.length &&
      `Se ${short.length === 1 ? 'ha acortado el mesociclo' : 'han acortado los mesociclos'} ${quoted(short)}`,
    del.length && `${del.length === 1 ? 'Eliminado' : 'Eliminados'}: ${quoted(del)}`,
  ]
  popOutcome(await recordTeamStep(`«${label}» al ${date}`, plan.run), done.filter(Boolean).join('. '))
}

/** Called when a day is tapped in a view. If a change waits for a day, this is the one; otherwise the calendar zooms in. */
export function chooseDay(iso: string): void {
  const { move } = getPageState()
  if (move) applyPendingChange(move, iso)
  else zoomIn(iso)
}

/** Does what waited for a day: moves the start or end to `iso`, or creates the new mesocycle, which ends on that day. */
export function applyPendingChange(move: PendingChange, iso: string): void {
  endMove()
  if (move.k === 'new') void createMesocycle(move, iso)
  else if (iso !== move.iso) requestBoundaryMove(move, iso)
}

async function createMesocycle(pending: PendingMesocycle, end: string): Promise<void> {
  const { team, a, c } = pending
  const n = nameToStore(team, { id: '', n: pending.n })
  const edit = () => createMesocycleOnCalendar(team, a, end, n, c)
  const failure = await recordTeamStep(`Nuevo mesociclo «${n}»`, edit)
  if (failure) reopenMoveBar(pending)
  popOutcome(failure, `Mesociclo «${n}» creado del ${formatDateDMY(a)} al ${formatDateDMY(end)}`)
}

/**
 * Brings the move bar back after a refusal, unless something else has been begun. The bar disappears before the server
 * answers, so that on a slow connection nobody does the same twice.
 */
export function reopenMoveBar(move: PendingChange): void {
  const { dialog, move: other } = getPageState()
  if (!dialog && !other) beginMove(move)
}

/** The name that a mesocycle is stored with: the given one, with a number if another one has it. */
export function nameToStore(team: string, cycle: Pick<Mesocycle, 'id' | 'n'>): string {
  return freeMesocycleName(findTeamByName(allTeams(), team)?.ms ?? [], cycle)
}

/** Returns an empty text, or why it was not saved. */
export function saveMesocycle(team: string, { id, n, c }: Mesocycle): Promise<string> {
  return recordTeamStep(`Mesociclo «${n}»`, () => renameMesocycleOnCalendar(team, id, n, c))
}

export async function removeMesocycle(team: string, { id, n }: Mesocycle): Promise<void> {
  const failure = await recordTeamStep(`Eliminado el mesociclo «${n}»`, () =>
    deleteMesocycleOnCalendar(team, id),
  )
  popOutcome(failure, `Mesociclo «${n}» eliminado`)
}

export async function unmarkDayOff({ team, iso }: TeamDay): Promise<void> {
  const label = `Quitado el día libre del ${formatDateDMY(iso)}`
  popOutcome(await recordTeamStep(label, () => toggleDayOff(team, iso)), 'Día con entrenamiento otra vez')
}

/** Also removes the team's sessions from that day. */
export async function markDayOff(app: WriteTarget, day: TeamDay): Promise<void> {
  const ids = dayPlaces(day).map(place => place.id)
  await tryOrWarn('No se pudo hacer', async () => {
    const failure = await recordTeamStep(
      `Día libre el ${formatDateDMY(day.iso)}`,
      () => toggleDayOff(day.team, day.iso),
      () => deletePlaces(app, ids),
    )
    popOutcome(
      failure,
      ids.length ? 'Día libre marcado y entrenamientos quitados' : 'Día marcado sin entrenamiento',
    )
  })
}

export async function activateSeason(team: string, label: string): Promise<void> {
  const failure = await activateSeasonFromCalendar(team, label)
  // The calendar showed this season as an archived one. From now on it is the current one.
  if (!failure) patchCalendarStore({ sv: undefined })
  popOutcome(failure, `Temporada ${label} activada`)
}

/** With `sfrom`, the calendar shows the same date again when the coach comes back from that page. */
export function openTeamsPage({ go }: AppContext): void {
  patchCalendarStore({ sfrom: 'cal' })
  go('setteams')
  window.scrollTo({ top: 0 })
}

export function startNewSeason(app: AppContext, team: string): void {
  requestSeasonDialog(team)
  openTeamsPage(app)
}
