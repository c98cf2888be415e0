import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import { MemoryServer } from '../../core/cloud/memory-client.ts'
import { profilesDocument, profilesPath } from '../../core/profile/account-docs.ts'
import { type Coach, IMPOSSIBLE, sharedTooWidely, startCoach, TEAMS } from './coach.ts'
import { stepsOf } from './coach-steps.ts'
import { faultsOf, type Plan, storedPlan } from './plan.ts'
import { ADMIN, TREE, UID } from './planner.ts'
import type { Chance } from './screens.ts'

vi.mock('../../shell/dialogs/toast.ts')
// Makes the planner believe that it has already filed the sessions of earlier versions.
vi.stubGlobal('localStorage', { getItem: (key: string) => (key.startsWith('velmar-fijos') ? '1' : null) })
vi.stubGlobal('window', { scrollTo() {} })

/** To try other seeds: SEEDS=1000 FIRST=500 npm run unit -- planner/app/testing/planned-days.test.ts */
const { SEEDS = 30, FIRST = 1 } = process.env
const seeds = Array.from({ length: Number(SEEDS) }, (_, i) => Number(FIRST) + i)
const STEPS = 60
const DEVICES = ['phone', 'laptop']
/** After this time, a device has received the other one's changes and brought its folders up to date. */
const HEARD_MS = 8000

/** What is done on which device, with the seed for its random choices. */
type Step = readonly [name: string, at: number, seed: number]

/** What a coach does every day comes more often than what he does with teams, seasons and folders. */
const EVERY_DAY =
  /^(plan|pickReadyOne|change.*|moveDay|copyDay|takeOff|saveCopy.*|leaveOpen|comeBack|undo|improveExercise|moveBoundary|backUp|importBackup)$/
const STEP_NAMES = Object.keys(stepsOf({} as Coach, {} as Chance, {} as Plan)).flatMap(name =>
  Array<string>(EVERY_DAY.test(name) ? 5 : 1).fill(name),
)

let coaches: Coach[]

beforeAll(async () => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 1, 12) })
  coaches = [await startCoach(), await startCoach()]
})
afterAll(() => void vi.useRealTimers())

/**
 * A coach reuses his sessions and exercises, on two devices. What is planned for a day changes only when he edits that day,
 * and an exercise of the library only when he edits it. Both may also take over a change from elsewhere, if he agrees.
 */
test.each(seeds)('a step changes only what it is meant to (seed %i)', { timeout: 600_000 }, async seed => {
  // Multiplied, as the random numbers of neighbouring seeds begin alike.
  const { below, pick } = chanceOf(seed * 7919)
  const steps = Array.from({ length: STEPS }, (): Step => [pick(STEP_NAMES)!, below(2), below(2 ** 32)])
  const fault = await play(steps)
  if (fault) expect.fail((await play(await shortest(steps, fault.step)))?.text ?? fault.text)
})

/** Plays the steps, except those that have become impossible. Returns the first fault. */
async function play(steps: readonly Step[]): Promise<{ step: string; text: string } | undefined> {
  const server = new MemoryServer()
  server.write(profilesPath(UID), profilesDocument({ list: [ADMIN], cats: [] }))
  server.write(`${TREE}/opts/equipos`, { gr: TEAMS })
  // With the same ids in every run, all lists to choose from have the same order.
  vi.spyOn(Math, 'random').mockImplementation(randomNumbers(1))
  for (const coach of coaches) {
    coach.open?.close()
    coach.open = undefined
    coach.backup = undefined
    coach.undoable = undefined
    await settle(coach.enter(server))
  }
  await vi.advanceTimersByTimeAsync(HEARD_MS)

  const log: string[] = []
  for (const [step, at, seed] of steps) {
    const coach = coaches[at]!
    // An open editor covers the other screens: the coach can only go on with it.
    if (coach.open && step !== 'comeBack') continue
    const [before, plan] = [storedPlan(server), storedPlan(server)]
    const { undoSteps } = coach.calendarHistory.getState()
    const failure: unknown = await settle(stepsOf(coach, chanceOf(seed), plan)[step]!()).then(
      () => undefined,
      error => error,
    )
    if (failure === IMPOSSIBLE) continue
    await vi.advanceTimersByTimeAsync(HEARD_MS)

    log.push(`${DEVICES[at]}: ${step}`)
    const faults = failure
      ? [failure instanceof Error ? failure.stack! : String(failure)]
      : [...faultsOf(plan, storedPlan(server)), ...sharedTooWidely(coach)]
    if (faults.length) return { step, text: [...log, ...faults].join('\n') }
    for (const other of coaches) {
      other.undoable = undefined
      // The coach takes his backup along to the other device.
      other.backup = coach.backup
    }
    if (coach.calendarHistory.getState().undoSteps.length > undoSteps.length) coach.undoable = before
  }
  return undefined
}

/** Leaves out steps as long as the rest still ends with a fault in the same step. */
async function shortest(steps: readonly Step[], step: string): Promise<readonly Step[]> {
  let least = steps
  for (let size = steps.length >> 1; size >= 1; size >>= 1)
    for (let at = least.length - size; at >= 0; at -= size) {
      const fewer = least.toSpliced(at, size)
      if ((await play(fewer))?.step === step) least = fewer
    }
  return least
}

let words = 0

function chanceOf(seed: number): Chance {
  const random = randomNumbers(seed)
  const below = (limit: number) => Math.floor(random() * limit)
  return { below, pick: list => list[below(list.length)], word: () => `w${++words}` }
}

/** Moves the fake clock forward until the answer is there. */
async function settle<T>(answer: Promise<T>): Promise<T> {
  let isDone = false
  const end = () => {
    isDone = true
  }
  answer.then(end, end)
  for (let i = 0; i < 3000 && !isDone; i++) await vi.advanceTimersByTimeAsync(20)
  expect(isDone, 'it never ends').toBe(true)
  return answer
}
