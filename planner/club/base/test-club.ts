import { sleep } from '../../core/base/pace.ts'
import { lastSegment } from '../../core/cloud/encode.ts'
import { MemoryServer } from '../../core/cloud/memory-client.ts'
import type { OwnTeamList } from '../../core/teams/team-model.ts'
import { provideClubOutput } from './club-output.ts'
import { loadClubForProfile, resetClubStore, setClubCloud } from './club-store.ts'
import { seasonArchive } from './season-archive.ts'

const TREE = 'data/users/u1/a_u1_plan'

/** For tests: loads these teams as their administrator, from a cloud in memory. Those with `of` are also the club's. */
export async function openTestClub(teams: readonly { id?: string; of?: string }[], archive: object = {}) {
  const server = new MemoryServer()
  const messages: string[] = []
  provideClubOutput({
    alert: text => void messages.push(`! ${text}`),
    toast: text => void messages.push(text),
    warn: text => void messages.push(text),
    theme() {},
    keepCard() {},
  })
  resetClubStore()

  const path = (name: string) => `${TREE}/opts/${name}`
  const eq = teams.filter(({ of }) => of)
  server.write(path('eqclub'), { v: 1, t: 1, eq: eq.map(team => ({ ...team, id: team.of })), igual: {} })
  server.write(path('equipos'), { v: 1, t: 1, eq, gr: teams.filter(({ of }) => !of), ap: [] })
  server.write(path('temporadas'), { v: 1, t: 1, eq: archive, av: {} })
  const { store } = server.device()
  setClubCloud(store)
  const rights = { root: true, admin: true, power: false, actorAdmin: true, canWrite: true }
  await loadClubForProfile('u1', { base: TREE, ...rights })
  // Reading the archive waits until the previous test's changes of it are written.
  await seasonArchive.reload(store)

  return {
    /** Toasts, and alerts with a "!". */
    messages,
    /** Replaces a document, as another device would. */
    writeElsewhere: (name: string, document: Record<string, unknown>) => server.write(path(name), document),
    /** Makes every read and write of the document fail, until the returned function is called. */
    breakDown: (name: string) => server.rule({ path: path(name), refuse: 'permission-denied' }),
    slowDown: (name: string) => server.rule({ path: path(name), only: 'read', delay: 50 }),
    /** The names of the documents that this device has written, in order. */
    written: () => server.log.filter(({ kind }) => kind === 'write').map(entry => lastSegment(entry.path)),
    async storedTeams() {
      await sleep(0)
      const { eq, gr } = server.read(path('equipos')) as unknown as OwnTeamList
      return [...eq, ...gr]
    },
    /** "Juvenil 2024-25" for each archived season. */
    async storedSeasons() {
      await sleep(0)
      const { eq } = server.read(path('temporadas')) as { eq: Record<string, { t: string }[]> }
      return Object.entries(eq).flatMap(([team, seasons]) => seasons.map(({ t }) => `${team} ${t}`))
    },
  }
}
