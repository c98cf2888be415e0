import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import { nextTask } from '../../core/base/pace.ts'
import { sameName } from '../../core/base/text.ts'
import { exerciseCategories } from '../../core/blocks/catalogues.ts'
import { physicalMaterials } from '../../core/blocks/materials.ts'
import { getExerciseStore } from '../../core/exercises/exercise-store.ts'
import { moveItemsToFolder, trashItems } from '../../core/folders/folder-store.ts'
import {
  deletePlace,
  deleteSession,
  getSessionStore,
  patchSession,
} from '../../core/sessions/session-store.ts'
import { serialQueue } from '../../core/teams/team-folders.ts'
import { recordTeamNames } from '../../core/teams/team-names.ts'
import { DAY, type MemoryLibrary, memoryLibrary, TREE } from '../filing/memory-library.ts'
import { readBackup } from './backup-file.ts'
import { importBackup } from './import-backup.ts'
import type { Clash, ClashAnswer } from './import-clashes.ts'
import { backUpSelection } from './write-backup.ts'

let library: MemoryLibrary
let asked: string[]
/** What another device does while a question stands open. */
let meanwhile: () => void

beforeEach(() => {
  library = memoryLibrary()
  asked = []
  meanwhile = () => {}
})
afterEach(() => vi.restoreAllMocks())

const exercise = (name: string) => ({ id: name, ex: { name, mo: 4 }, exb: { name, text: 'Del archivo' } })
const block = (id: unknown, data: object = {}) => ({ id, data })
const session = (name: string, meta: object = {}, blocks = [block('b1')]) => ({
  id: name,
  meta: { name, ...meta },
  blocks,
})

const backupOf = (file: object) =>
  readBackup(new Blob([JSON.stringify({ app: 'VELMAR Norba', trainings: [], exercises: [], ...file })]))

/** Imports a file with these answers to its clashes ("skip", or "skip all"). Cancels at the progress text `cancelAt`. */
async function run(file: object, answers: string[] = [], cancelAt = '') {
  const backup = await backupOf(file)
  const control = new AbortController()
  const ask = async ({ kind, name }: Clash) => {
    const [act, all] = answers[asked.push(`${kind} ${name}`) - 1]!.split(' ')
    meanwhile()
    return { act, all: !!all } as ClashAnswer
  }
  const progress = (text: string) => text === cancelAt && control.abort()
  const { text } = await importBackup(library.store, TREE, backup, { ask, progress }, control.signal)
  await serialQueue(() => library.client.uploaded())
  return text
}

const idOf = (name: string) =>
  [...getSessionStore().saved, ...getExerciseStore().exs].find(item => item.name === name)!.id

function failWritesOf(path: RegExp) {
  const commit = library.client.commit.bind(library.client)
  vi.spyOn(library.client, 'commit').mockImplementation(writes => {
    if (writes.some(([written]) => path.test(written))) throw new Error('refused')
    return commit(writes)
  })
}

describe('items whose names the profile has already', () => {
  beforeEach(async () => {
    library.exercise('Blocaje')
    library.session('Lunes', 'Plan', {}, { b1: {}, old: {} })
    await library.enter()
  })

  test('"replace all" holds for one kind of item only; the message counts what was done', async () => {
    const file = {
      exercises: [{ ...exercise('BLOCÁJE'), id: 'Blocaje' }, exercise('Saque')],
      trainings: ['Lunes', 'Martes', 'Jueves'].map(name => session(name)),
      folders: {
        tr: [
          { name: 'A' },
          { name: 'B', path: ['A', 'B'], items: ['Lunes', 'Martes'] },
          { name: 'a' },
          { name: 'plan' },
        ],
      },
    }
    expect(await run(file, ['replace all', 'skip'])).toBe(
      'Importado: 2 entrenamientos y 2 ejercicios · 1 omitidos · 1 reemplazados · 2 carpetas nuevas.',
    )
    expect(asked).toEqual(['ex BLOCÁJE', 'tr Lunes'])
    expect(await library.stored()).toMatchObject({
      folders: ['A', 'A/B', 'Plan'],
      sessions: [': Jueves', 'A/B: Martes', 'Plan: Lunes'],
    })
    expect(library.read('exb/Blocaje')).toMatchObject({ name: 'BLOCÁJE', text: 'Del archivo' })
    expect(library.read('ex/Blocaje')).not.toHaveProperty('mo')
  })

  test('after the answer "add", only items from the file that clash get a number', async () => {
    const others = ['Blocaje', 'Blocaje (2)', 'Saque', 'Saque'].map((name, id) => ({
      ...exercise(name),
      id: `x${id}`,
    }))
    await run({ exercises: [exercise('Blocaje'), ...others] }, ['add', 'add'])
    expect(
      library
        .ids('exb')
        .map(id => library.read(`exb/${id}`)!.name)
        .sort(),
    ).toEqual(['Blocaje', 'Blocaje (2)', 'Blocaje (3)', 'Blocaje (4)', 'Saque', 'Saque'])
  })

  test('"skip all" holds for sessions too; blocks keep links to skipped and missing exercises', async () => {
    const blocks = ['Blocaje', 'Saque', 'Ausente'].map(xid => block(xid, { xid }))
    const file = {
      exercises: ['Blocaje', 'Saque'].map(exercise),
      trainings: [session('Lunes'), session('Martes', {}, blocks)],
    }
    expect(await run(file, ['skip all'])).toBe('Importado: 1 entrenamientos y 1 ejercicios · 2 omitidos.')
    const links = blocks.map(({ id }) => library.read(`saved/${idOf('Martes')}/blocks/${id}`)!.xid)
    expect(links).toEqual(['Blocaje', idOf('Saque'), expect.stringMatching(/^x/)])
  })

  test('what another device changes while a question stands open is not replaced', async () => {
    for (const id of ['Martes', 'Jueves']) library.session(id, '', {}, { b1: {} })
    meanwhile = () => {
      library.write('ex/Blocaje', { name: 'Blocaje', savedAt: 9 })
      library.write('saved/Martes', { name: 'Martes', savedAt: 9 })
      library.write('saved/Martes/blocks/b1', { text: 'Del móvil' })
    }
    const trainings = ['Lunes', 'Martes', 'Jueves'].map(name =>
      session(name, {}, [block('b1', { text: 'Del archivo' })]),
    )
    const answers = ['replace', 'replace all']
    expect(await run({ exercises: [exercise('Blocaje')], trainings }, answers)).toBe(
      'Importado: 2 entrenamientos y 0 ejercicios · 2 reemplazados. Sin tocar, porque ha cambiado mientras tanto: Blocaje, Martes.',
    )
    expect(asked).toEqual(['ex Blocaje', 'tr Lunes'])
    const textOf = (id: string) => library.read(`saved/${id}/blocks/b1`)!.text
    expect(['Lunes', 'Martes', 'Jueves'].map(textOf)).toEqual(['Del archivo', 'Del móvil', 'Del archivo'])
  })

  test('a replaced session changes in one step, and gets no day twice', async () => {
    const cal = [{ date: DAY.autumn, team: 'Juvenil', sj: 0, fc: 'Campo 2' }]
    const file = { trainings: [session('Lunes', { cal }, [block('b1'), block('new')])] }
    const commit = vi.spyOn(library.client, 'commit')
    await run(file, ['replace'])
    const commits = commit.mock.calls.map(([writes]) => writes.map(([path]) => path.slice(TREE.length + 1)))
    expect(commits.map(paths => paths.sort())).toEqual([
      [
        `cal/${library.ids('cal')[0]}`,
        'saved/Lunes',
        ...['b1', 'new', 'old'].map(id => `saved/Lunes/blocks/${id}`),
      ],
    ])
    expect(library.ids('saved/Lunes/blocks')).toEqual(['b1', 'new'])
    await run(file, ['', 'replace'])
    // The same holds when the file has a former name of the team.
    await recordTeamNames(library.store, TREE, [{ id: 'q1', n: 'Sub-18' }])
    const old = [{ ...cal[0], team: 'Sub-18' }]
    await run({ trainings: [session('Lunes', { cal: old })] }, ['', '', 'replace'])
    expect(library.ids('cal').map(id => library.read(`cal/${id}`))).toEqual([{ tid: 'Lunes', ...cal[0] }])
  })
})

test.each([
  ['replace', []],
  ['add', [`${DAY.autumn} A (2) - Juvenil`, `${DAY.winter} A (2)`]],
])('after an import, no session has days in different mesocycles (%s)', async (act, coming) => {
  const folder = 'Juvenil/2025-26/Invierno'
  library.session('A', folder)
  library.session('Copia', 'Juvenil/2025-26', { tcopy: 'A' })
  library.place('A', 'Juvenil', DAY.winter)
  library.place('Copia', 'Juvenil', DAY.autumn)
  library.session('Otra', 'Juvenil/2025-26')
  library.place('Otra', 'Juvenil', DAY.summer)
  await library.enter()
  const { folders: before } = await library.stored()
  const cal = [DAY.autumn, DAY.winter].map(date => ({ date, team: 'Juvenil' }))
  const folders = { tr: [{ name: 'Invierno', path: folder.split('/'), items: ['A'], auto: 'meso' }] }
  await run({ trainings: [session('A', { cal })], folders }, [act])
  const days = [`${DAY.summer} Otra`, `${DAY.autumn} Copia`, `${DAY.winter} A`, ...coming]
  const stored = await library.stored()
  expect(stored.days).toEqual(days.map(day => `Juvenil ${day}`).sort())
  expect(stored.folders).toEqual(before)
})

test('each item stays in its own folder, even if several folders have the same name', async () => {
  library.session('A', 'Plan')
  library.session('B', 'Otra')
  const { fold, fmap } = library.read('opts/lists') as { fold: { tr: object[] }; fmap: object }
  library.write('opts/lists', { fmap, fold: { tr: fold.tr.map(folder => ({ ...folder, name: 'Plan' })) } })
  await library.enter()
  const folders = { tr: ['A', 'B'].map(item => ({ name: 'Plan', items: [item] })) }
  await run({ trainings: ['B', 'A'].map(name => session(name)), folders }, ['replace all'])
  expect(library.read('opts/lists')!.fmap).toEqual(fmap)
})

describe("a profile's own backup", () => {
  const days = [`Juvenil ${DAY.autumn} Saques`, `Juvenil ${DAY.winter} Blocajes`]
  let file: object

  beforeEach(async () => {
    library.exercise('X', '', { name: 'Rondo', type: 'calma', savedAt: 1, mo: 2 })
    library.session('A', 'Juvenil/2025-26', { name: 'Saques', savedAt: 2, mo: 1 }, { b1: { xid: 'X' } })
    library.session('B', 'Juvenil/2025-26/Invierno', { name: 'Blocajes', savedAt: 3, mo: 5 })
    library.place('A', 'Juvenil', DAY.autumn, { sj: 0 })
    library.place('B', 'Juvenil', DAY.winter, { sj: 0 })
    await library.enter()
    const all = { tr: new Set('AB'), ex: new Set('X') }
    file = JSON.parse(await (await backUpSelection(library.store, TREE, 'Ana', all)).blob.text())
  })

  test('brings nothing twice, and asks nothing', async () => {
    expect(await run(file)).toBe('Importado: 0 entrenamientos y 0 ejercicios · 3 ya estaban.')
    expect(await library.writes()).toEqual(['write opts/lists'])
  })

  test('puts sessions back on their days and into their folders, if the coach agrees', async () => {
    await deletePlace(library.store, TREE, `A Juvenil ${DAY.autumn}`)
    await moveItemsToFolder(library.store, TREE, 'tr', ['B'], 'Juvenil')
    const before = await library.stored()
    expect(await run(file, ['skip all'])).toMatch(/ · 1 ya estaba · 2 omitidos\.$/)
    expect(await library.stored()).toEqual(before)
    expect(await run(file, ['', 'replace', 'replace'])).toMatch(/ · 1 ya estaba · 2 reemplazados\.$/)
    expect(await library.stored()).toMatchObject({
      days,
      sessions: ['Juvenil/2025-26/Invierno: Blocajes', 'Juvenil/2025-26: Saques'],
    })
    expect(asked).toEqual(['tr Blocajes', 'tr Blocajes', 'tr Saques'])
  })

  test('brings back what another device has just deleted', async () => {
    for (const path of ['saved/A', 'ex/X', `cal/A Juvenil ${DAY.autumn}`])
      library.server.documents.delete(`${TREE}/${path}`)
    expect(await run(file)).toBe('Importado: 1 entrenamientos y 1 ejercicios · 1 ya estaba.')
    expect((await library.stored()).days).toEqual(days)
  })

  test.each(['trash', 'gone'])('brings back a deleted session (%s), but only once', async state => {
    await (state === 'gone'
      ? deleteSession(library.store, TREE, 'A')
      : trashItems(library.store, TREE, 'tr', ['A']))
    expect(await run(file)).toMatch(/^Importado: 1 entrenamientos/)
    expect(await run(file)).toMatch(/^Importado: 0 entrenamientos/)
    expect((await library.stored()).days).toEqual(days)
  })

  test('brings back a session that was renamed since, beside the renamed one', async () => {
    await patchSession(library.store, TREE, 'A', { name: 'Con lluvia' })
    expect(await run(file)).toMatch(/^Importado: 1 entrenamientos/)
    expect((await library.stored()).days).toEqual([`Juvenil ${DAY.autumn} Con lluvia`, ...days])
  })

  test('can be imported into another profile in several attempts, without duplicates', async () => {
    library = memoryLibrary()
    library.session('Prueba')
    await library.enter()
    // The first import is broken off in the middle.
    expect(await run(file, [], 'Importando 2 de 3…')).toContain('Se importaron 2 de 3')
    await run(file)
    expect((await library.stored()).days).toEqual(days)
    expect(['ex/X', 'saved/A', 'saved/B'].map(path => library.read(path)!.mo)).toEqual([2, 1, 5])
    expect(await run(file)).toMatch(/0 entrenamientos y 0 ejercicios · 3 ya estaban\.$/)
  })
})

test.each(Array.from({ length: 30 }, (_, seed) => seed))(
  'only "replace" removes exercises of the profile, only "skip" leaves out those of the file (seed %i)',
  async seed => {
    const random = randomNumbers(seed)
    const one = <T>(list: readonly T[]) => list[Math.floor(random() * list.length)]!
    const some = () =>
      [...'abcd']
        .filter(() => random() < 0.7)
        .map(id => ({ id, name: one(['Rondo', 'RONDÓ', 'Saque']), text: id + one([1, 2]) }))
    const mine = some()
    for (const { id, name, text } of mine) {
      library.exercise(id, '', { name })
      library.write(`exb/${id}`, { name, text })
    }
    await library.enter()
    const texts = () => library.ids('exb').map(id => library.read(`exb/${id}`)!.text)
    const before = texts()
    const coming = some().reverse()
    const file = { exercises: coming.map(({ id, ...exb }) => ({ id, ex: exb, exb })) }

    const act = one(['add', 'replace', 'skip'])
    await run(file, [`${act} all`])
    const after = texts()
    if (act !== 'replace') expect(after).toEqual(expect.arrayContaining(before))
    if (act !== 'skip') expect(after).toEqual(expect.arrayContaining(coming.map(({ text }) => text)))
    if (act !== 'replace') return
    for (const { id, name, text } of coming)
      if (mine.some(own => own.id === id && sameName(own.name, name)))
        expect(library.read(`exb/${id}`)!.text).toBe(text)
    expect(await run(file)).toMatch(/^Importado: 0 entrenamientos y 0 ejercicios/)
  },
)

describe('a file with unusual contents', () => {
  beforeEach(() => library.enter())

  test('unsafe block ids, impossible dates and wrong figures are corrected or left out', async () => {
    const blocks = ['../../../opts/lists', 'a/b/c', '', 'same', 'same', undefined].map(id =>
      block(id, { dur: 'x' }),
    )
    const cal = [{ date: '20/02/2025' }, { date: '2025-02-30' }, { date: 5 }, null, { date: DAY.autumn }]
    await run({ trainings: [session('Raro', { cal, count: 99, tcopy: {}, delAt: 1, cats: 3 }, blocks)] })
    const path = `saved/${idOf('Raro')}`
    const { count, tcopy, delAt, cats, cal: days } = library.read(path)!
    expect([count, tcopy, delAt, cats, days]).toEqual([6, undefined, undefined, [], undefined])
    expect(library.ids(`${path}/blocks`)).toHaveLength(6)
    expect(library.read(`${path}/blocks/same`)).toMatchObject({ dur: 0, ord: 3 })
    expect(library.ids('cal')).toHaveLength(1)
    expect(await library.writes()).toHaveLength(9)
  })

  test('a thousand items that are imported within a millisecond all get ids of their own', async () => {
    vi.spyOn(Date, 'now').mockReturnValue(1e12)
    await run({ exercises: Array.from({ length: 1000 }, (_, i) => exercise(`E${i}`)) })
    expect(library.ids('ex')).toHaveLength(1000)
  })

  test('a slot listed twice is filled once; another team’s copy stays linked to its original', async () => {
    const cal = [0, 1, 1].map(sj => ({ date: DAY.autumn, team: 'Juvenil', sj }))
    await run({ trainings: [session('S - Cadete', { tcopy: 'S' }), session('S', { cal })] })
    expect(
      library
        .ids('cal')
        .map(id => library.read(`cal/${id}`)!.sj)
        .sort(),
    ).toEqual([0, 1])
    expect(library.read(`saved/${idOf('S - Cadete')}`)).toMatchObject({ tcopy: idOf('S') })
  })

  test('a path of seven levels is cut to five, and the last one gets the colour and the team', async () => {
    const marks = { auto: 'meso', team: 'Juvenil', col: '#1565C0' }
    const folder = { name: 'g', path: [...'abcdefg'], items: ['S'], ...marks }
    await run({ trainings: [session('S')], folders: { tr: [folder] } })
    expect((await library.stored()).sessions).toEqual(['a/b/c/d/e: S'])
    const { tr } = library.read('opts/lists')!.fold as { tr: { auto?: string }[] }
    expect(tr.map(({ auto }) => auto ?? '')).toEqual(['', '', '', '', 'meso'])
    expect(tr.at(-1)).toMatchObject(marks)
  })

  test('a folder that is listed after its subfolder keeps its colour', async () => {
    const marks = { name: 'Altos', col: '#1565C0' }
    await run({ folders: { tr: [{ name: 'Saques', path: ['Altos', 'Saques'] }, marks] } })
    const { tr } = library.read('opts/lists')!.fold as { tr: object[] }
    expect(tr[0]).toMatchObject(marks)
  })

  test('categories and materials join those that another device has stored meanwhile', async () => {
    const [category] = exerciseCategories
    const goma = { name: 'Goma', e: '', g: 1 }
    const stored = { cats: ['Manos'], mats: [goma], subs: { Manos: ['Altas'] }, other: 1 }
    library.write('opts/lists', stored)
    const cats = ['Manos', 'Pies', 'Pies', category]
    const mats = [{ name: 'Goma', g: 2 }, { name: 'Tabla rusa' }, {}]
    const subs = { Manos: ['Altas', 'Bajas'], [category!]: ['Propia'], Pies: [] }
    await run({ lists: { cats, mats, subs, matsF: ['Neumático', physicalMaterials[0]] } })
    expect(library.read('opts/lists')).toEqual({
      ...stored,
      cats: ['Manos', 'Pies'],
      mats: [goma, { name: 'Tabla rusa', e: '' }],
      subs: { Manos: ['Altas', 'Bajas'], [category!]: ['Propia'] },
      matsF: [{ name: 'Neumático', e: '' }],
    })
  })
})

describe('days and folders go to the team that they were for', () => {
  const file = {
    trainings: [session('S', { cal: [{ date: DAY.past, team: 'Juvenil' }] })],
    folders: {
      tr: [
        { name: '2024-25', path: ['Juvenil', '2024-25'], items: ['S'], auto: 'season', team: 'Juvenil' },
        { name: 'Ideas', path: ['Cadete', 'Ideas'] },
      ],
    },
  }
  const teamsInFile = [
    { id: 'q1', n: 'Juvenil' },
    { id: 'q2', n: 'Cadete', of: 'c2' },
  ]

  // `teams` are those of the profile, each as "id name", some with the id of their club team.
  test.each([
    ['under its new name', 'q1 Sénior, q2 Juvenil', 'Sénior', 'Juvenil'],
    ['under a numbered name, if another team has its name now', 'q2 Juvenil', 'Juvenil (2)', 'Juvenil'],
    ['in another profile, found by its club team', 'e7 Juvenil c2, e8 Cadete', 'Juvenil (2)', 'Juvenil'],
    ['in another club, found by its name', 'z1 Juvenil, z2 Cadete', 'Juvenil', 'Cadete'],
  ])('%s', async (_, teams, juvenil, cadete) => {
    const eq = teams.split(', ').map(team => team.split(' '))
    library.write('opts/equipos', { eq: eq.map(([id, n, of]) => ({ id, n, of })) })
    await library.enter()
    await run({ ...file, teams: teamsInFile })
    expect(await library.stored()).toMatchObject({
      days: [`${juvenil} ${DAY.past} S`],
      sessions: [`${juvenil}/2024-25: S`],
      folders: [cadete, `${cadete}/Ideas`, juvenil, `${juvenil}/2024-25`].sort(),
    })
  })

  test.each([
    ["a team's days do not go to another team that once had its name", false, 'Alevín (2)'],
    ['a team that has a new id since a reset is recognised by one of its days', true, 'Juvenil'],
  ])('%s', async (_, isHere, team) => {
    if (isHere) {
      library.session('S')
      library.place('S', 'Juvenil', DAY.autumn)
    }
    await library.enter()
    await recordTeamNames(library.store, TREE, [{ id: 'q1', n: 'Alevín' }])
    const cal = [{ date: DAY.autumn, team: 'Alevín' }]
    await run({ trainings: [session('S', { cal })], teams: [{ id: 'z1', n: 'Alevín' }] }, ['replace'])
    expect((await library.stored()).days).toEqual([`${team} ${DAY.autumn} S`])
  })

  test('the message names a team that is switched off', async () => {
    library.write('opts/equipos', { eq: [{ id: 'q1', n: 'Juvenil', hid: true }] })
    await library.enter()
    const message = /\. «Juvenil» está apagado: enciéndelo en «Equipos y horarios» para ver lo importado\.$/
    expect(await run(file)).toMatch(message)
    // The second time everything is there already, and the coach is still told why he doesn't see it.
    expect(await run(file)).toMatch(message)
  })
})

describe('an import that ends early', () => {
  const file = {
    exercises: ['X', 'Y'].map(exercise),
    trainings: ['A', 'B'].map(name => session(name, {}, [block(name)])),
  }

  test.each(['saved', 'ex', 'opts/lists', 'opts/equipos'])(
    'writes nothing while %s cannot be read',
    async path => {
      library.server.rule({ path: `${TREE}/${path}`, refuse: 'unavailable' })
      await library.enter().catch(() => {})
      expect(await run(file)).toBe(
        'La importación se interrumpió. Lo ya importado se conserva. Puedes volver a intentarlo.',
      )
      expect(await library.writes()).toEqual([])
    },
  )

  test('finishes the item at hand when it is cancelled', async () => {
    await library.enter()
    expect(await run(file, [], 'Importando 3 de 4…')).toBe(
      'Importación cancelada. Se importaron 3 de 4; lo ya importado se conserva.',
    )
    expect((await library.stored()).sessions).toEqual([': A'])
  })

  test('is cancelled by a press that comes while its first items are being written', async () => {
    await library.enter()
    const backup = await backupOf({ exercises: Array.from({ length: 60 }, (_, i) => exercise(`E${i}`)) })
    const control = new AbortController()
    const progress = () => void nextTask().then(() => control.abort())
    const dialogue = { ask: vi.fn(), progress }
    const { text } = await importBackup(library.store, TREE, backup, dialogue, control.signal)
    expect(text).toMatch(/^Importación cancelada\. Se importaron \d+ de 60;/)
  })

  test('leaves no session outside its folder', async () => {
    await library.enter()
    const folders = { tr: [{ name: 'Plan', items: ['A', 'B'] }] }
    await run({ ...file, folders }, [], 'Importando 3 de 4…')
    expect((await library.stored()).sessions).toEqual(['Plan: A'])
    await run({ ...file, folders }, ['skip all'])
    expect((await library.stored()).sessions).toEqual(['Plan: A', 'Plan: B'])
  })

  test.each([
    ['blocks', /blocks\/B$/],
    ['days', /\/cal\//],
  ])('leaves no session without its %s', async (_, refused) => {
    await library.enter()
    failWritesOf(refused)
    const placed = session('B', { cal: [{ date: DAY.autumn, team: '' }] }, [block('B')])
    expect(await run({ ...file, trainings: [file.trainings[0], placed] })).toBe(
      'La importación se interrumpió. Se importaron 3 de 4; lo ya importado se conserva. Puedes volver a intentarlo.',
    )
    expect((await library.stored()).sessions).toEqual([': A'])
  })
})
