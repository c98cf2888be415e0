import type { LocalCloud } from '../../cloud/server.ts'
import { stockCalendar } from '../calendar/calendar.ts'
import { TODAY } from '../club/teams.ts'
import { addBlock, newSession, save } from '../editing/editor.ts'
import { standInForShell } from '../native-shell.ts'
import { expect, type Page, phone, test } from '../planner/planner.ts'
import { Walker } from './walker.ts'

/**
 * Whatever somebody taps and types, with or without a network, the planner shows something, reports no error and
 * stores nothing broken. `VELMAR_SEEDS=7,8,9` chooses other walks; those with odd seeds use a phone.
 */
const SEEDS = (process.env.VELMAR_SEEDS ?? '1,2').split(',').map(Number)
const STEPS_PER_LEG = Number(process.env.VELMAR_STEPS ?? 15)

/** A screen or profile where a leg of the walk begins. `sign` shows only there; `way` are the controls that lead there. */
interface Destination {
  readonly sign: string
  /** By their names, the one nearest to the goal first. */
  readonly way: readonly RegExp[]
}

const view = (name: string): Destination => ({
  sign: `main[aria-label="${name}"]`,
  way: [new RegExp(`^${name}$`)],
})
const settingsPage = (name: string): Destination => ({
  sign: `main[aria-label="${name}"]`,
  way: [new RegExp(`^${name}[A-Z]`), /^Configuración$/],
})
/** The walk may have typed something behind a profile's name, so only its beginning is compared. */
const profile = (name: string): Destination => ({
  sign: `body:not(:has([aria-label^="Viendo los datos"])) [aria-label^="Perfil: ${name}"]`,
  way: [new RegExp(`^Entrar como ${name}`), /^Volver a mi espacio/, /^Perfil: /, new RegExp(`^\\w*${name}`)],
})

const SESSIONS = view('Entrenamientos')
const MARTA = profile('Marta Ruiz')
const LUIS = profile('Luis Vega')
const SESSION_EDITOR = { sign: '.editor .add-block', way: [/Nuevo Entrenamiento/i, ...SESSIONS.way] }
const EXERCISE_EDITOR = {
  sign: '.editor:not(:has(.add-block)) .block',
  way: [/Nuevo Ejercicio/i, /^Ejercicios$/],
}

const LEGS: readonly (readonly [who: Destination, where: Destination, network?: 'offline'])[] = [
  [MARTA, SESSION_EDITOR],
  [MARTA, view('Calendario')],
  [MARTA, settingsPage('Club')],
  [MARTA, SESSIONS, 'offline'],
  [MARTA, EXERCISE_EDITOR, 'offline'],
  [LUIS, view('Ejercicios')],
  [LUIS, SESSION_EDITOR, 'offline'],
  [LUIS, view('Calendario'), 'offline'],
  [profile('Ana Gil'), SESSIONS],
  [MARTA, view('Configuración')],
]

for (const seed of SEEDS) {
  test.describe(() => {
    if (seed % 2) test.use(phone)

    test(`random walk ${seed}`, async ({ page, context, cloud, planner, consoleErrors }) => {
      consoleErrors.ignore(/net::ERR_(INTERNET_DISCONNECTED|NAME_NOT_RESOLVED|FAILED)|Could not reach/)
      if (seed % 2) await standInForShell(context)
      const trees = [planner.martaTree, planner.luisTree]
      for (const tree of trees) await stockSessions(page, cloud, tree)
      const stocked = trees.flatMap(tree => [...cloud.under(`${tree}/saved/`).keys()])
      await page.clock.setSystemTime(TODAY)
      await planner.enter(page)

      const walker = new Walker(page, seed)
      try {
        for (const [who, where, network] of LEGS) {
          await context.setOffline(false)
          await leadTo(page, walker, who)
          await leadTo(page, walker, where)
          await context.setOffline(network === 'offline')
          walker.trail.push(`at ${where.sign}, ${network ?? 'online'}`)
          for (let step = 0; step < STEPS_PER_LEG; step++) await stepAtRandom(page, walker)
        }
        // On the way to the sessions, the walk may have changed to another profile.
        do {
          await leadTo(page, walker, MARTA)
          await leadTo(page, walker, SESSIONS)
        } while (!(await page.locator(MARTA.sign).isVisible()))
      } finally {
        await test.info().attach('steps', { body: walker.trail.join('\n') })
      }
      expect(walker.range, 'different controls used').toBeGreaterThan(40)

      // Writes arrive in order: once this session is stored, so is everything that the walk wrote.
      await newSession(page)
      await addBlock(page, 'Calentamiento')
      await save(page, 'La última')
      const names = () => [...cloud.under(`${planner.martaTree}/saved/`).values()].map(({ name }) => name)
      await expect.poll(names, { timeout: 90_000 }).toContain('La última')

      const written = cloud.testControls.log.filter(({ kind }) => kind === 'write').map(({ path }) => path)
      const everStored = new Set([...stocked, ...written])
      await expect.poll(() => trees.flatMap(tree => flawsOf(cloud, tree, everStored))).toEqual([])
    })
  })
}

async function stepAtRandom(page: Page, walker: Walker): Promise<void> {
  const controls = await usableControls(page, walker)
  const asksForPin = await page.locator(PIN_PAD).count()
  await (asksForPin || walker.random() < 0.1 ? walker.back() : walker.tapAny(controls))
}

/** The controls that can be used now. Fails if the screen is empty or broken. */
async function usableControls(page: Page, walker: Walker) {
  let controls = await walker.controls()
  if (!controls.length)
    await expect(async () => {
      // A list that was opened while the page was still scrolling may be out of sight, but blocks everything else.
      if (await page.getByRole('listbox').count()) await walker.back()
      controls = await walker.controls()
      expect(controls, 'what can be used on the screen').not.toEqual([])
    }).toPass({ timeout: 45_000, intervals: [100] })
  expect(await page.locator('.screen-failure, main:empty').allTextContents()).toEqual([])
  return controls
}

const PIN_PAD = '[aria-label$=" de 4 dígitos"][role=img]'
const COVERS = '[role=dialog], [role=menu], [role=listbox], .loading-overlay, iframe:visible'

/** Leads the walker to a screen or profile from anywhere. If no control leads there, it goes back or taps any control. */
async function leadTo(page: Page, walker: Walker, { sign, way }: Destination): Promise<void> {
  const leads = [/^(Descartar|Desbloquear)/, ...way]
  const isThere = async () => (await page.locator(sign).isVisible()) && !(await page.locator(COVERS).count())
  for (let tries = 0; tries < 400; tries++) {
    const controls = await usableControls(page, walker)
    if (await isThere()) {
      // What was tapped last may open a moment later.
      await page.waitForTimeout(300)
      if (await isThere()) return
    }
    const lead = leads.flatMap(lead => controls.filter(({ name }) => lead.test(name)))[0]
    if (await page.locator(PIN_PAD).count()) await walker.type('0042')
    else if (lead && walker.random() < 0.9) await walker.tap(lead)
    else if (walker.random() < 0.7) await walker.back()
    else await walker.tapAny(controls)
    await walker.awaitChange(controls)
  }
  throw new Error(`No way leads to ${sign}`)
}

/** Sessions with more or fewer blocks than their summary says, and days with a session that was never stored. */
function flawsOf(cloud: LocalCloud, tree: string, everStored: ReadonlySet<string>): string[] {
  const sessions = [...cloud.under(`${tree}/saved/`)].filter(([path]) => !path.includes('/blocks/'))
  const miscounted = sessions.filter(([path, { count }]) => cloud.under(`${path}/blocks/`).size !== count)
  const days = [...cloud.under(`${tree}/cal/`)]
  const dangling = days.filter(([, { tid }]) => tid && !everStored.has(`${tree}/saved/${tid}`))
  return [...miscounted, ...dangling].map(flaw => JSON.stringify(flaw))
}

async function stockSessions(page: Page, cloud: LocalCloud, tree: string): Promise<void> {
  const library = await stockCalendar(page, cloud, tree)
  const blocks = ['Rondo', 'Blocajes'].map(name => ({ name, type: 'principal', dur: 10 }))
  // `stockCalendar` stores these sessions without their blocks.
  for (const id of ['centros', 'caidas', 'partido'])
    library.session(id, `Sesión de ${id}`, { total: 20 }, blocks)
  for (const { name } of blocks) library.exercise(name, name)
}
