import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import { type Planner, startPlanner, TREE } from '../../app/testing/planner.ts'
import { MemoryServer } from '../../core/cloud/memory-client.ts'

vi.mock('../../shell/dialogs/toast.ts')
// The migration of earlier versions' sessions counts as done.
vi.stubGlobal('localStorage', { getItem: (key: string) => (key.startsWith('velmar-fijos') ? '1' : null) })

const SEEDS = [1, 2, 3]
const SECOND = 1000

let planners: Planner[]

beforeAll(async () => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 5, 12) })
  planners = [await startPlanner(), await startPlanner()]
})
afterAll(() => void vi.useRealTimers())

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

/** Each team takes the name of another one, while that one's days and notes may still bear it. */
test.each(
  [
    ['one after the other', 'is open'],
    ['one after the other', 'is opened meanwhile'],
    ['one after the other', 'is open, and this one goes offline'],
    ['all at once', 'is open'],
    ['all at once', 'is opened meanwhile'],
  ].flatMap(([how, other = '']) => [2, 4].flatMap(slow => SEEDS.map(seed => ({ how, other, slow, seed })))),
)(
  'teams that swap names $how keep their days (answers take $slow s, another device $other, seed $seed)',
  async ({ how, other, slow, seed }) => {
    const random = randomNumbers(seed)
    // The first number is nearly the same for all small seeds.
    random()
    const below = (limit: number) => Math.floor(random() * limit)

    const server = new MemoryServer()
    const write = (path: string, document: object) => server.write(`${TREE}/${path}`, document)
    const teams = ['Juvenil', 'Cadete', 'Infantil'].map((n, i) => ({ id: `q${i}`, n, t: '2025-26' }))
    write('opts/equipos', { gr: teams })
    write('saved/s', { name: 'Saques' })
    for (const { id, n } of teams) {
      for (const day of ['10', '11']) {
        write(`cal/${id} ${day}`, { tid: 's', team: n, date: `2026-03-${day}` })
        write(`wk/dn|${n}|2026-03-${day}`, { goal: id })
      }
      write(`wk/${n}|2026-03-0${id[1]}`, { goal: id })
    }
    const enter = async ({ enter }: Planner) => {
      const entering = enter(server)
      await pass(5 * SECOND)
      await entering
    }
    const [laptop, phone] = planners as [Planner, Planner]
    await enter(laptop)
    if (other !== 'is opened meanwhile') await enter(phone)
    await pass(60 * SECOND)

    const { client } = laptop.device()
    client.answerMs = slow * SECOND
    const names = new Map([
      ['q0', how === 'all at once' ? 'Infantil' : 'Sénior'],
      ['q1', 'Juvenil'],
      ['q2', 'Cadete'],
    ])
    const rename = (...ids: string[]) => {
      const { own } = laptop.teams.getTeamStore()
      const gr = own.gr.map(team => (ids.includes(team.id) ? { ...team, n: names.get(team.id)! } : team))
      void laptop.saving.saveOwnTeamList({ ...own, gr })
    }
    const gap = (2 + below(6)) * SECOND
    if (how === 'all at once') rename(...names.keys())
    else for (const [i, id] of [...names.keys()].entries()) setTimeout(rename, i * gap, id)
    // No days are planned where the phone has to rename for an offline laptop: it couldn't tell them from the older ones.
    const isPlanned = how !== 'all at once' && !other.endsWith('goes offline')
    if (isPlanned) {
      // These days and notes belong to the teams that have the names now.
      await pass(2 * gap + SECOND)
      for (const [id, n] of names) {
        const day = { id: `${id} 12`, tid: 's', team: n, date: '2026-03-12' }
        void laptop.sessions.savePlace(laptop.store, TREE, day)
        void laptop.goals.saveWeekGoal(laptop.store, TREE, `dn|${n}|2026-03-10`, `${id} later`)
      }
    }
    await pass(below(40 * SECOND))
    if (other === 'is opened meanwhile') await enter(phone)
    if (other.endsWith('goes offline')) {
      client.online = false
      await pass(100 * SECOND)
      client.online = true
    }
    await pass(200 * SECOND)

    const stored = (collection: string) => server.below(`${TREE}/${collection}`)
    const days = stored('cal').map(
      path => `${path.split('/').at(-1)!.slice(0, 2)} ${server.read(path)!.team}`,
    )
    const notes = stored('wk').flatMap(path =>
      `${server.read(path)!.goal}`
        .split('\n')
        .map(line => `${line.slice(0, 2)} ${path.split(/[/|]/).at(-2)}`),
    )
    const later = isPlanned ? 1 : 0
    const each = (times: number) =>
      [...names].flatMap(([id, n]) => Array.from({ length: times }, () => `${id} ${n}`))
    expect(server.read(`${TREE}/opts/equipos`)!.gr).toMatchObject([...names].map(([id, n]) => ({ id, n })))
    expect(days.sort()).toEqual(each(2 + later))
    expect(notes.sort()).toEqual(each(3 + later))
  },
)
