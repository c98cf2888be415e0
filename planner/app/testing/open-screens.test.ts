import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import { sameJson } from '../../core/base/same-json.ts'
import { MemoryServer } from '../../core/cloud/memory-client.ts'
import { type Planner, startPlanner } from './planner.ts'
import { fillProfile } from './profile.ts'
import {
  type Chance,
  calendar,
  clubPage,
  exerciseEditor,
  kitsOrStaff,
  lists,
  ONLY_ONE,
  type Screen,
  sessionEditor,
  teamCard,
} from './screens.ts'
import { isBelow, readShown, readStored, type Shown } from './shown.ts'

vi.mock('../../shell/dialogs/toast.ts')
// Makes the planner believe that it has already filed the sessions of earlier versions.
vi.stubGlobal('localStorage', { getItem: (key: string) => (key.startsWith('velmar-fijos') ? '1' : null) })

/** To try other seeds: SEEDS=1000 FIRST=500 npm run unit -- planner/app/testing/open-screens.test.ts */
const { SEEDS = 24, FIRST = 1 } = process.env
const seeds = Array.from({ length: Number(SEEDS) }, (_, i) => Number(FIRST) + i)
const ROUNDS = 3
const STEPS = 12
const NAMES = ['phone', 'laptop']
/**
 * Steps begin only at multiples of this many milliseconds. This gives a change time to reach the other device: if both
 * wrote one document at once, one write might be lost. Kits save themselves 800 ms after a change, between two beats.
 */
const BEAT = 320

/** The steps that put cards in another order, and the keys of the numbers that they save. */
const ORDERED: Readonly<Record<string, RegExp>> = {
  order: /^session .*\.mo$/,
  orderExercises: /^exercise .*\.mo$/,
}

/** Two devices, and a third one that only reads what the cloud holds after each round. */
let planners: Planner[]

beforeAll(async () => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 5, 12) })
  planners = [await startPlanner(), await startPlanner(), await startPlanner()]
})
afterAll(() => void vi.useRealTimers())

/** A change by a coach. `value` is what his screen showed afterwards, or `undefined` if the entry was removed. */
interface Edit {
  readonly by: number
  readonly key: string
  /** What the screen showed before. */
  readonly was: Shown
  readonly value: unknown
}

/** Two coaches work at once, on random screens. Each screen stays open while the other device changes the same data. */
test.each(seeds)('what one device does is not undone by a screen open on the other (seed %i)', async seed => {
  const random = randomNumbers(seed)
  const below = (limit: number) => Math.floor(random() * limit)
  let words = 0
  const chance: Chance = { below, pick: list => list[below(list.length)], word: () => `w${++words}` }
  const log = [`seed ${seed}`]

  const server = new MemoryServer()
  fillProfile(server)
  server.rule({ only: 'read', delay: 150 })
  const [reader, ...devices] = planners.toReversed() as [Planner, ...Planner[]]
  const read = async () => {
    await settle(reader.enter(server))
    return settle(readStored(reader))
  }
  // With even seeds, the devices learn nothing of each other's changes. Still, each may save only what was edited on it.
  const hears = seed % 2 > 0
  for (const device of devices) await settle(device.enter(server, hears))
  await passTime(20_000)

  const screens: (Screen | undefined)[] = []
  const shownBy = (at: number) => {
    const shown = readShown(devices[at]!)
    screens[at]?.show?.(shown)
    return shown
  }
  const save = async (at: number) => screens[at]?.save?.()
  const removed = new Set<string>()
  const begunSeasons = new Set<number>()
  let before = await read()
  await passBeats(1)

  for (let round = 0; round < ROUNDS; round++) {
    const edits: Edit[] = []
    // Makes both coaches open the same screen most of the time.
    const subject = random()
    const choose: Choice = list => list[Math.floor(subject * 97) % list.length]
    for (let step = 0; step < STEPS; step++) {
      const at = below(2)
      const screen = screens[at]
      if (!screen || !below(9)) {
        await settle(save(at))
        screen?.close?.()
        screens[at] = await settle(open(devices[at]!, chance, below(4) ? choose : chance.pick))
        log.push(`${NAMES[at]} opens ${screens[at].name}`)
      } else if (!below(6)) {
        log.push(`${NAMES[at]} saves`)
        const saving = save(at)
        if (below(2)) await settle(saving)
      } else {
        const name = chance.pick(Object.keys(screen.steps))!
        await passTime(0)
        const was = shownBy(at)
        const done = Promise.resolve(screen.steps[name]!())
        // The result of these steps shows only once the server has answered.
        if (/^restore|^newSeason/.test(name)) await settle(done)
        await passTime(0)
        const made = changes(name, was, shownBy(at)).map(([key, value]) => ({ by: at, key, was, value }))
        edits.push(...made)
        for (const { key, value } of made) if (!value) removed.add(key)
        if (made.some(({ key }) => /^team \w+\.t$/.test(key))) begunSeasons.add(at)
        const texts = made.map(({ key, value }) => `${key}=${JSON.stringify(value)}`)
        log.push([NAMES[at], screen.name, name, ...texts].join(' '))
      }
      const beats = chance.pick([1, 1, 2, 4, 16])!
      log.push(`  ${beats} beats`)
      await passBeats(beats)
    }
    log.push('both save')
    for (const at of [0, 1]) {
      await settle(save(at))
      await passBeats(chance.pick([1, 3])!)
    }
    // If one device has left something under a team's former name, the other one renames it within 40 s.
    await passTime(60_000)

    const now = await read()
    const wrong = faults(before, now, edits, removed)
    for (const at of [0, 1]) {
      const shown = shownBy(at)
      const keys = new Set([...shown.keys(), ...readShown(reader).keys()])
      for (const key of keys)
        if (hears && !sameJson(shown.get(key), now.get(key)))
          wrong.push(`${NAMES[at]} shows ${key}: ${texts(shown.get(key), now.get(key))}`)
      // The message "Otro dispositivo ha pasado…" is right if the other device has begun a new season, perhaps rounds ago.
      const isOver = begunSeasons.has(1 - at)
      const messages = devices[at]!.messages.splice(0)
      wrong.push(...messages.filter(text => !isOver || !/^Otro dispositivo ha pasado/.test(text)))
    }
    expect(wrong.join('\n'), log.join('\n')).toBe('')
    before = now
    await passBeats(1)
  }
  for (const screen of screens) screen?.close?.()
})

type Choice = <T>(list: readonly T[]) => T | undefined

async function open(planner: Planner, chance: Chance, choose: Choice): Promise<Screen> {
  const sessions = planner.sessions.getSessionStore().saved.filter(({ tcopy }) => !tcopy)
  const session = choose(sessions.map(({ id }) => id).sort())
  const exercise = choose(
    planner.exercises
      .getExerciseStore()
      .exs.map(({ id }) => id)
      .sort(),
  )
  const { id: team } = choose(planner.teams.allTeams())!
  const screens: (() => Screen | Promise<Screen>)[] = [
    () => lists(planner, chance),
    () => (exercise ? exerciseEditor(planner, chance, exercise) : lists(planner, chance)),
    () => (session ? sessionEditor(planner, chance, session) : lists(planner, chance)),
    () => calendar(planner, chance),
    () => teamCard(planner, chance, team),
    () => clubPage(planner, chance),
    () => kitsOrStaff(planner, chance, 'kits', team),
    () => kitsOrStaff(planner, chance, 'ct', team),
  ]
  return choose(screens)!()
}

const passTime = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
const passBeats = (beats: number) => passTime(beats * BEAT - (Date.now() % BEAT))

/** Moves the fake clock forward until the answer is there. */
async function settle<T>(answer: Promise<T>): Promise<T> {
  let isDone = false
  const end = () => {
    isDone = true
  }
  answer.then(end, end)
  for (let i = 0; i < 6000 && !isDone; i++) await passTime(10)
  expect(isDone).toBe(true)
  return answer
}

/** What a step has changed on its screen. */
function changes(step: string, was: Shown, is: Shown): [key: string, value: unknown][] {
  // Ordering the cards saves a number for each. All of them count as changed, since the other device may have other ones.
  const isGiven = (key: string) => ORDERED[step]?.test(key)
  const keys = [...new Set([...was.keys(), ...is.keys()])].filter(
    key => isGiven(key) || !isSame(key, was.get(key), is.get(key)),
  )
  // While an item is restored, changes to other items may arrive from the other device: these don't count.
  const restored = keys.filter(key => key.endsWith('.trashed')).map(key => key.replace('.trashed', ''))
  const isOwn = (key: string) => !step.startsWith('restore') || restored.some(item => isBelow(key, item))
  return keys.filter(isOwn).map(key => [key, is.get(key)])
}

/** Two orders count as the same if the entries that they share are in the same order. */
function isSame(key: string, one: unknown, other: unknown): boolean {
  if (!key.endsWith('.order') || !Array.isArray(one) || !Array.isArray(other)) return sameJson(one, other)
  return sameJson(
    one.filter(id => other.includes(id)),
    other.filter(id => one.includes(id)),
  )
}

/** Lists what is wrong: each value must be as one of the coaches has left it or, if neither has changed it, as before. */
function faults(before: Shown, now: Shown, edits: readonly Edit[], removed: ReadonlySet<string>): string[] {
  const first = new Map(edits.toReversed().map(edit => [`${edit.by} ${edit.key}`, edit]))
  const last = new Map(edits.map(edit => [`${edit.by} ${edit.key}`, edit]))
  const editsOf = (key: string) => [0, 1].flatMap(by => last.get(`${by} ${key}`) ?? [])
  const isEdited = (key: string) => editsOf(key).length > 0
  /** Whether a coach has taken back his change. In an order, entries that were added since don't count. */
  const isTakenBack = ({ by, key, value }: Edit) => {
    const was = first.get(`${by} ${key}`)!.was.get(key)
    const isOld = (id: string) => before.has(key.replace('.order', `/${id}`))
    return isSame(key, Array.isArray(was) ? was.filter(isOld) : was, value)
  }
  /** Whether the cloud has `value` now. In an order, entries once removed don't count: they may come back elsewhere. */
  const isNow = (key: string, value: unknown) => {
    const is = now.get(key)
    const isStanding = (id: string) => !removed.has(key.replace('.order', `/${id}`))
    return isSame(key, value, Array.isArray(is) ? is.filter(isStanding) : is)
  }

  const isRight = (key: string): boolean => {
    const entry = key.replace(/\.\w+$/, '')
    if (isAsLeft(key)) return true
    // The fields of an entry that is gone, or was added by the planner itself, aren't judged one by one.
    const isNew = !before.has(entry) && !isEdited(entry)
    if (key !== entry && (isNew || !now.has(entry))) return true
    if (mayComeBack(entry)) return key === entry || wasShown(key) || inheritsFromRemoved(key, entry)
    return isAnotherSlot(key, entry) || inheritsFromRemoved(key, entry) || followsFrom(key, entry, isNew)
  }

  const isAsLeft = (key: string): boolean => {
    const made = editsOf(key)
    if (made.some(({ value }) => isNow(key, value))) return true
    // Once all changes of a value are taken back, it may also be as before.
    return made.every(isTakenBack) && isNow(key, before.get(key))
  }

  /** A coach who changes an entry that the other removes may bring it back as he saw it, even after removing it himself. */
  const mayComeBack = (entry: string): boolean => {
    const removals = editsOf(entry).filter(({ value }) => !value)
    const isGone = ({ by, value }: Edit, at: number) =>
      removals.some(removal => removal.by === by && !(value && edits.indexOf(removal) < at))
    return removed.has(entry) && edits.some((edit, at) => isBelow(edit.key, entry) && !isGone(edit, at))
  }

  const wasShown = (key: string): boolean =>
    edits.some(edit => isNow(key, edit.was.get(key)) || isNow(key, edit.key === key && edit.value))

  /**
   * A slot of the timetable has neither id nor name. If a device removes one without having heard of its latest
   * changes, the stored slot counts as another one, and stays.
   */
  const isAnotherSlot = (key: string, entry: string): boolean => {
    const isOld = ({ value, was }: Edit) =>
      !value && [...before].some(([key, value]) => isBelow(key, entry) && !sameJson(was.get(key), value))
    return (
      /^team \w+\/s /.test(entry) && editsOf(entry).some(isOld) && isSame(key, before.get(key), now.get(key))
    )
  }

  /**
   * If one save removes an entry without an id and adds another, the new one may count as the old one renamed: it then gets
   * what the other device has written to the old one.
   */
  const inheritsFromRemoved = (key: string, entry: string): boolean => {
    const list = /^(kits \w+|ct \w+|club\/cp|team \w+\/s) /.exec(key)?.[0]
    const field = key.slice(entry.length)
    if (!list || !field) return false
    const written = [...before, ...edits.map(({ key, value }) => [key, value] as const)]
    const gone = new Set([...removed].filter(other => other.startsWith(list)).map(other => other + field))
    return written.some(([other, value]) => gone.has(other) && value === now.get(key))
  }

  /** Whether the planner itself makes this change after an edit. */
  const followsFrom = (key: string, entry: string, isNew: boolean): boolean => {
    const [kind, id] = entry.split(/[ /]/) as [string, string]
    const owner = entry.slice(0, entry.lastIndexOf('/'))
    if (!now.has(key) && owner && !now.has(owner)) return true
    // A session's exercises are added to the library, in folders like the session's. A session without exercises gets one
    // when it is saved. A new season takes over the timetable that the screen shows.
    if (isNew)
      return (
        /^(exercise|folder ex|past)\b/.test(key) ||
        entry.includes(`/${ONLY_ONE}`) ||
        edits.some(edit => edit.value && isBelow(edit.key, entry)) ||
        editsOf(`team ${id}.t`).some(({ was }) => was.has(key))
      )
    // A new season brings its own dates, mesocycles and slots, without changes made to the old one's.
    if (kind === 'team') {
      const seasons = [before, ...editsOf(key).map(({ was }) => was)].map(shown => shown.get(`team ${id}.t`))
      return seasons.some(season => season !== now.get(`team ${id}.t`)) && /\.t[ab]$|\/ms |\/s /.test(key)
    }
    // Saving what is in the trash takes it out.
    if (key.endsWith('.trashed')) return edits.some(edit => isBelow(edit.key, entry) && edit.key !== key)
    if (kind === 'place') {
      const session = [before, now].map(shown => shown.get(`${entry}.session`)).find(Boolean)
      const made = edits.find(edit => edit.key === `${entry}.session` && edit.value)?.value
      return isEdited(`session ${session ?? made}.trashed`)
    }
    // From its first save on, a session has the season of its team's day.
    if (key.endsWith('.season') && !before.has(key)) return true
    return (
      kind === 'session' && /\.(folder|season)$/.test(key) && edits.some(edit => edit.key.startsWith('place'))
    )
  }

  const keys = new Set([...before.keys(), ...now.keys(), ...edits.map(({ key }) => key)])
  const wrong = [...keys].filter(key => !isRight(key))
  return wrong.map(key => {
    const wanted = isEdited(key) ? editsOf(key).map(({ value }) => value) : [before.get(key)]
    return `${key}: ${texts(now.get(key), ...wanted)}`
  })
}

function texts(is: unknown, ...wanted: unknown[]): string {
  return `${JSON.stringify(is)}, not ${wanted.map(value => JSON.stringify(value)).join(' or ')}`
}
