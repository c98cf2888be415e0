import { foldText } from '../../../../common/text.ts'
import type { Block } from '../../../core/blocks/block.ts'
import { getFolderStore } from '../../../core/folders/folder-store.ts'
import { folderAncestry } from '../../../core/folders/folder-tree.ts'
import { allTeams } from '../../../core/teams/team-store.ts'
import { typedTeam } from '../../../core/time/seasons.ts'
import {
  chainOfFolder,
  folderMatchesTeam,
  folderOfSession,
  sameTeamFolder,
} from '../../../library/filing/chains.ts'
import {
  ensureSeasonFolders,
  ensureTeamFolders,
  mirrorExerciseFolders,
} from '../../../library/filing/ensure-folders.ts'
import { queueForTree } from '../../../shell/frame/follow-teams.ts'
import type { EditorHost } from '../../editor/editor-host.ts'
import type { SessionHeader } from './session-state.ts'

/** Where a saved session lies among the folders. */

/** Whether a session from outside its team's folders is moved or copied into them. `undefined` cancels the save. */
export type MoveOrCopy = 'move' | 'copy' | undefined

/** The team's folder into which a session is moved, or in which it gets a copy. Neither if the session just stays. */
interface Filing {
  readonly moveTo?: string
  readonly copyTo?: string
}

/**
 * Decides by its header where to file a session that is now in `folder`. From no folder, or from one of its own team's, it
 * moves without a question. Returns nothing when the coach cancels.
 */
export async function chooseFolder(
  host: EditorHost,
  session: SessionHeader,
  folder: string,
  ask: (path: string) => Promise<MoveOrCopy>,
): Promise<Filing | undefined> {
  const wanted = await wantedTeamFolder(host, session, folder)
  if (!wanted) return {}
  const isForeign = folder && foldText(chainOfFolder(folder)?.team ?? '') !== foldText(session.team.trim())
  const choice = isForeign ? await ask(folderPathText(wanted)) : 'move'
  return choice && (choice === 'move' ? { moveTo: wanted } : { copyTo: wanted })
}

/** The team in whose folders a session is filed; none if it is switched off: nobody would find the session there. */
export function filingTeam({ team }: Pick<SessionHeader, 'team'>): string {
  return typedTeam(allTeams(), team)?.hid ? '' : team.trim()
}

/** The automatic folder that the header asks for, made if need be; empty when the session lies there already. */
async function wantedTeamFolder(
  { store, tree }: EditorHost,
  { team, date, ses, mes }: SessionHeader,
  folder: string,
): Promise<string> {
  if (!filingTeam({ team }) || (!date && folderMatchesTeam(folder, team, ses, mes))) return ''
  const wanted = date
    ? await ensureTeamFolders(store, tree, team, date)
    : await ensureSeasonFolders(store, tree, team, ses, mes)
  return sameTeamFolder(folder, wanted) ? '' : wanted
}

/** "Juvenil A › 2025-26" */
export function folderPathText(folder: string): string {
  return folderAncestry(getFolderStore(), 'tr', folder)
    .map(({ name }) => name)
    .join(' › ')
}

/** New exercises go into folders named like their session's. */
export async function fileExercises(
  { store, tree }: EditorHost,
  sessionId: string,
  blocks: readonly Block[],
): Promise<void> {
  const folder = folderOfSession(sessionId)
  if (!folder || !blocks.length) return
  const ids = blocks.map(({ xid }) => xid!)
  const mirror = async () => void (await mirrorExerciseFolders(store, tree, folder, ids))
  // The session itself is already saved, so a failure here isn't reported.
  await queueForTree(store, tree, mirror).catch(() => {})
}
