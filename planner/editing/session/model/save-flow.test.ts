import { describe, expect, test, vi } from 'vitest'
import { CloudError } from '../../../core/cloud/cloud-error.ts'
import { loadExerciseBody } from '../../../core/exercises/exercise-library.ts'
import { trashItems } from '../../../core/folders/folder-store.ts'
import { loadSessions, updateSession } from '../../../core/sessions/session-store.ts'
import { DAY, JUVENIL, TREE } from '../../../library/filing/memory-library.ts'
import { popToast } from '../../../shell/dialogs/toast.ts'
import { updateLibrary } from '../../editor/library-sync.ts'
import { library, recover, refuseWrites, views, wait } from '../../editor/test-host.ts'
import { beginDrawing } from '../../frames/drawing.ts'
import { aBlock } from '../../widgets/test-blocks.ts'
import { TEAM_FOLDER } from './session-screen.ts'
import { editSession } from './test-session.ts'

vi.mock('../../../shell/dialogs/toast.ts')

const WINTER = 'Juvenil/2025-26/Invierno'

async function exerciseNames() {
  await library.client.uploaded()
  return library
    .ids('ex')
    .map(id => library.read(`ex/${id}`)!.name)
    .sort()
}

describe('what a save writes', () => {
  test('filled exercises enter the library once, and a session without a team keeps its day', async () => {
    library.session('t0', '', { name: 'Entrenamiento 05/03/2026' })
    library.exercise('Rondo')
    const editor = await editSession()
    await editor.save()
    expect(editor.note()).toBe('No hay ejercicios que guardar.')

    editor.set({ date: DAY.winter, ts: '18:00' })
    editor.add('a', { name: 'Rondo' })
    expect(editor.note()).toBe('')
    editor.add('b', { dur: 10, vars: '3 series' })
    await editor.save()
    await editor.saveNew((await editor.dialog('save')).form)
    await editor.dialog(undefined)
    const { cur, blocks, ...header } = editor.state()
    expect(header).toMatchObject({ title: 'Entrenamiento 05/03/2026 (2)', date: DAY.winter, ts: '18:00' })
    expect((await library.stored()).days).toEqual([` ${DAY.winter} Entrenamiento 05/03/2026 (2)`])
    expect(blocks.map(({ name, xid }) => [name, !!xid])).toEqual([
      ['Rondo', true],
      ['', false],
    ])
    expect(library.read(`saved/${cur}`)).toMatchObject({ count: 2, total: 10, team: '', date: '', ses: '' })

    editor.change('a', { dur: 5 })
    await editor.save()
    await editor.dialog(undefined)
    expect(editor.isDirty()).toBe(false)
    expect(await exerciseNames()).toEqual(['Rondo', 'Rondo (2)'])
  })

  test("saving again keeps the session's marks and the exercises that another device has added", async () => {
    const marks = { fav: true, ccol: '#C62828', mo: 3, extra: true, hand: true, later: 'x' }
    library.session('Lunes', '', { ...marks, tcopy: 't0' }, { a: { dur: 10 }, b: {} })
    const editor = await editSession('Lunes')
    library.write('saved/Lunes/blocks/theirs', { name: 'De otro', dur: 15, ord: 2 })
    editor.add('c')
    await editor.save()
    editor.remove('b')
    editor.remove('c')
    await editor.save()
    await wait()
    expect(library.ids('saved/Lunes/blocks')).toEqual(['a', 'theirs'])
    expect(library.read('saved/Lunes')).toMatchObject({ name: 'Lunes', count: 2, total: 25, ...marks })
    expect(library.read('saved/Lunes')).not.toHaveProperty('tcopy')
  })

  test.each([
    ["made on a day takes the original's place there", 'cal', 'Lunes (2)'],
    ['made among the favourites is a favourite without a day', 'favs', 'Lunes'],
  ] as const)('a copy %s, and has exercises of its own', async (_, from, held) => {
    library.exercise('Rondo')
    library.session('Lunes', WINTER, {}, { a: { name: 'Rondo', xid: 'Rondo' } })
    library.place('Lunes', 'Juvenil', DAY.winter)
    const editor = await editSession('Lunes', { opening: { from } })
    await editor.saveSession({ asCopy: true })
    expect(await library.stored()).toMatchObject({
      sessions: [`${WINTER}: Lunes`, `${WINTER}: Lunes (2)`],
      days: [`Juvenil ${DAY.winter} ${held}`],
    })
    expect(library.read(`saved/${editor.state().cur}`)?.fav).toBe(from === 'favs')
    expect(await exerciseNames()).toEqual(['Rondo', 'Rondo (2)'])
  })

  test.each(['at once', 'in addition to the first', 'with its next save'])(
    'a copy that gets another day %s leaves the original on its day',
    async when => {
      library.session('Lunes', WINTER, {}, { a: {} })
      library.place('Lunes', 'Juvenil', DAY.winter, { ts: '18:00' })
      const editor = await editSession('Lunes')
      const isLater = when === 'with its next save'
      if (isLater) await editor.saveSession({ asCopy: true })
      editor.set({ date: '2026-01-17', ...(when === 'in addition to the first' && { pid: '' }) })
      await editor.saveSession({ asCopy: !isLater })
      const days = [`Juvenil ${DAY.winter} Lunes`, 'Juvenil 2026-01-17 Lunes (2)']
      expect(await library.stored()).toMatchObject({ days })
      expect(library.read(`cal/Lunes Juvenil ${DAY.winter}`)?.ts).toBe('18:00')
    },
  )

  test('an edit for one day of a session does not reach its day in another mesocycle', async () => {
    const days = [DAY.winter, DAY.summer]
    library.session('Lunes', WINTER, {}, { a: { text: 'De enero' } })
    for (const date of days) library.place('Lunes', 'Juvenil', date)
    const editor = await editSession('Lunes', { opening: { pid: `Lunes Juvenil ${DAY.summer}` } })
    editor.change('a', { text: 'De agosto' })
    await editor.saveSession({ quiet: true })
    await library.client.uploaded()
    const texts = days.map(date => {
      const { tid } = library.read(`cal/Lunes Juvenil ${date}`)!
      return library.read(`saved/${tid}/blocks/a`)?.text
    })
    expect(texts).toEqual(['De enero', 'De agosto'])
  })

  test.each([
    ['has put a copy on', 'in an open editor', 'Lunes (2)', ['Base', 'Hoy']],
    ['has put a copy on', 'before the page was killed', 'Lunes (2)', ['Base', 'Hoy']],
    ['has cleared', 'in an open editor', '', ['Base', 'Base', 'Hoy']],
    ['has cleared', 'before the page was killed', '', ['Base', 'Base', 'Hoy']],
  ])(
    'if another device %s a day, edits made for that day %s change no other day',
    async (_, when, tid, texts) => {
      for (const id of ['Lunes', 'Lunes (2)']) library.session(id, WINTER, {}, { a: { text: 'Base' } })
      for (const date of [DAY.winter, '2026-01-17']) library.place('Lunes', 'Juvenil', date)
      const pid = `Lunes Juvenil ${DAY.winter}`
      let editor = await editSession('Lunes', { opening: { from: 'cal', pid } })
      editor.change('a', { text: 'Hoy' })
      await wait(300)
      if (when !== 'in an open editor') editor.close()
      if (tid) library.write(`cal/${pid}`, { ...library.read(`cal/${pid}`), tid })
      else library.server.documents.delete(`${TREE}/cal/${pid}`)
      await loadSessions(library.store, TREE)
      if (when !== 'in an open editor') {
        await recover('tr')
        editor = await editSession('Lunes')
      }
      await wait(10)
      expect(editor.note()).toMatch(tid ? /tiene ahora/ : /lo ha quitado/)
      await editor.saveSession({ quiet: true })
      await library.client.uploaded()
      expect(library.ids('saved').map(id => library.read(`saved/${id}/blocks/a`)?.text)).toEqual(texts)
    },
  )

  test('changes saved offline for a day go into the copy that another device has put there', async () => {
    const blocks = { a: { text: 'Base' }, b: { text: 'Base' } }
    library.session('Lunes', WINTER, { tcopy: 'Cualquiera' }, blocks)
    for (const date of [DAY.winter, '2026-01-17']) library.place('Lunes', 'Juvenil', date)
    const pid = `Lunes Juvenil ${DAY.winter}`
    const editor = await editSession('Lunes', { opening: { from: 'cal', pid } })
    library.client.online = false
    for (const id of ['a', 'b']) {
      editor.change(id, { text: 'Hoy' })
      await editor.saveSession({ quiet: true })
    }
    library.session('Lunes (2)', WINTER, { tcopy: 'Cualquiera' }, { ...blocks, b: { text: 'De otro' } })
    library.client.online = true
    for (const tid of ['Lunes', 'Lunes (2)']) {
      library.write(`cal/${pid}`, { ...library.read(`cal/${pid}`), tid })
      await loadSessions(library.store, TREE)
      await wait(10_000)
    }
    const texts = editor.state().blocks.map(({ text }) => text)
    expect([editor.note(), texts, editor.isDirty()]).toEqual([
      expect.stringMatching(/tiene ahora/),
      ['Hoy', 'De otro'],
      true,
    ])
  })

  test.each([
    ['', { title: 'Martes' }],
    [DAY.summer, { date: DAY.summer }],
  ])(
    'a copy that another device has put on a day stays there when the original is saved on "%s"',
    async (date, change) => {
      library.session('Lunes', WINTER, {}, { a: {} })
      library.session('Lunes (2)', WINTER, {}, { a: {} })
      library.place('Lunes', 'Juvenil', DAY.winter)
      const path = `cal/Lunes Juvenil ${DAY.winter}`
      library.write(path, { ...library.read(path), ts: '19:00' })
      const editor = await editSession('Lunes')
      editor.set(change)
      library.write(path, { ...library.read(path), tid: 'Lunes (2)' })
      await loadSessions(library.store, TREE)
      await editor.save()
      expect(library.read(path)?.tid).toBe('Lunes (2)')
      expect(editor.state()).toMatchObject({ cur: 'Lunes', date, ts: date && '19:00' })
      if (!date) expect(editor.note()).toMatch(/lo ha quitado del [\d/]+\.$/)
    },
  )

  test('what another device changes on the day while a save runs is kept and shown', async () => {
    library.session('Lunes', WINTER, {}, { a: {} })
    library.place('Lunes', 'Juvenil', DAY.winter, { ts: '18:00' })
    const path = `Lunes Juvenil ${DAY.winter}`
    const editor = await editSession('Lunes')
    editor.change('a', { dur: 20 })
    editor.set({ fc: 'Campo 2' })
    library.client.queueMs = 100
    for (const ts of ['19:00', '20:00']) {
      const saving = editor.save()
      await wait(50)
      library.write(`cal/${path}`, { ...library.read(`cal/${path}`), ts })
      await loadSessions(library.store, TREE)
      await wait(5000)
      await saving
      expect(library.read(`cal/${path}`)).toMatchObject({ ts, fc: 'Campo 2' })
      expect(editor.state()).toMatchObject({ ts, fc: 'Campo 2' })
      expect(editor.isDirty()).toBe(false)
      editor.change('a', { dur: 30 })
    }
  })

  test('an offline save is completed on the device, and uploaded later', async () => {
    const editor = await editSession()
    library.client.online = false
    editor.set({ title: 'Lunes', team: 'Juvenil', date: DAY.winter })
    editor.add('a', { name: 'Rondo' })
    expect(await editor.saveSession()).toBe(true)
    library.client.online = true
    expect(await library.stored()).toMatchObject({
      sessions: [`${WINTER}: Lunes`],
      days: [`Juvenil ${DAY.winter} Lunes`],
    })
  })

  test('leaving waits for a save that is under way; if that fails, the editor stays open', async () => {
    library.session('Lunes', '', {}, { b: {} })
    const editor = await editSession('Lunes')
    editor.change('b', { dur: 20 })
    const mend = refuseWrites(/saved/)
    const failing = editor.save()
    editor.requestLeave()
    await failing
    expect([views, editor.screen.getState().dialog]).toEqual([[], undefined])
    mend()

    const saving = editor.save()
    editor.requestLeave()
    expect(editor.screen.getState().dialog).toBeUndefined()
    await saving
    expect(views).toEqual(['dash'])
  })

  test('on a slow connection, saving and leaving first shows that it is busy, and then leaves', async () => {
    library.exercise('Rondo')
    library.session('Lunes', '', {}, { a: { name: 'Rondo', text: 'Cómo se hace Rondo', xid: 'Rondo' } })
    const editor = await editSession('Lunes')
    editor.change('a', { dur: 5 })
    library.server.rule({ only: 'read', delay: 60_000 })
    void editor.saveAndLeave()
    await wait(1000)
    expect(editor.screen.getState().saving).toBe(true)
    await wait(11_000)
    expect([views, library.read('saved/Lunes/blocks/a')?.dur]).toEqual([['dash'], 5])
  })

  test('ten new exercises are saved within 3 s where a read takes 200 ms', async () => {
    const editor = await editSession()
    editor.set({ team: 'Juvenil', date: DAY.winter })
    for (let i = 0; i < 10; i++) editor.add(`b${i}`, { name: `Rondo ${i}` })
    library.server.rule({ only: 'read', delay: 200 })
    const saving = editor.saveSession()
    await wait(3000)
    expect(await Promise.race([saving, 'still saving'])).toBe(true)
  })
})

describe('the folder and the day of a saved session', () => {
  test.each([
    ["the folder of the session's team", false, 'Juvenil', TEAM_FOLDER, 'Juvenil/2025-26'],
    ['no folder if the team is switched off', true, '', '', ''],
  ])('the save dialog proposes %s', async (_, hid, team, fid, folder) => {
    library.write('opts/equipos', { gr: [{ ...JUVENIL, hid }] })
    const opening = { from: 'dash', folder: 'deleted meanwhile' } as const
    const editor = await editSession(undefined, { prefs: { team: 'Juvenil' }, opening })
    expect(editor.state().team).toBe(team)
    editor.set({ team: 'Juvenil' })
    editor.add('a', { name: 'Rondo' })
    await editor.save()
    const { form } = await editor.dialog('save')
    await editor.saveNew({ ...form, name: 'Lunes' })
    expect([form.fid, (await library.stored()).sessions]).toEqual([fid, [`${folder}: Lunes`]])
  })

  test.each([
    ["goes into its team's folders", '', undefined, [`${WINTER}: Lunes`]],
    [
      "leaves another of its team's folders without a question",
      'Juvenil/2025-26/Verano',
      undefined,
      [`${WINTER}: Lunes`],
    ],
    ['leaves a plain folder if the coach chooses to move it', 'Varios', 'move', [`${WINTER}: Lunes`]],
    [
      'stays in a plain folder if the coach chooses a copy for the day',
      'Varios',
      'copy',
      [`${WINTER}: Lunes - Juvenil`, 'Varios: Lunes'],
    ],
  ] as const)('a session that is saved for a day %s', async (_, fid, choice, sessions) => {
    library.folder(fid)
    const spot = { team: 'Juvenil', iso: DAY.winter, sj: 0, x: true }
    const editor = await editSession(undefined, { opening: { spot } })
    editor.add('a', { name: 'Rondo' })
    const saving = editor.saveNew({ name: ' Lunes ', fid, leaving: false })
    if (choice) (await editor.dialog('move')).answer(choice)
    await saving

    const { title, pid, cur } = editor.state()
    expect(await library.stored()).toMatchObject({ sessions, days: [`Juvenil ${DAY.winter} ${title}`] })
    expect(library.read(`cal/${pid}`)).toMatchObject({ tid: cur, sj: 0, extra: true })
    expect(library.folderOf('ex', library.ids('ex')[0]!)).toBe(WINTER)
    expect(editor.isDirty()).toBe(false)
    if (choice === 'copy')
      expect(popToast).toHaveBeenCalledWith('Copia creada en «Juvenil › 2025-26 › Invierno»')
  })

  test('a recovered session is saved on the day that it was begun for, even with a slow server', async () => {
    const killed = await editSession(undefined, { opening: { spot: { team: 'Juvenil', iso: DAY.winter } } })
    killed.add('a', { name: 'Rondo' })
    await wait(300)
    killed.close()
    await recover('tr')

    const editor = await editSession()
    editor.set({ title: 'Lunes' })
    library.client.answerMs = 4000
    const saved = editor.saveSession({ quiet: true })
    await wait(60_000)
    expect(await saved).toBe(true)
    library.client.answerMs = 0
    const { days } = await library.stored()
    expect([days, library.ids(`saved/${editor.state().cur}/blocks`)]).toEqual([
      [`Juvenil ${DAY.winter} Lunes`],
      ['a'],
    ])
    expect(editor.state().blocks).toHaveLength(1)
  })

  test('a recovered session without a team also keeps its day, until that is cleared', async () => {
    const spot = { team: '', iso: DAY.winter }
    const killed = await editSession(undefined, { opening: { spot } })
    killed.add('a', { name: 'Rondo' })
    await wait(300)
    killed.close()
    await recover('tr')

    const editor = await editSession()
    const daysOnceSaved = async (fields: Parameters<typeof editor.set>[0]) => {
      editor.set(fields)
      await editor.saveSession()
      return (await library.stored()).days
    }
    expect(await daysOnceSaved({ title: 'Lunes' })).toEqual([` ${DAY.winter} Lunes`])
    expect(await daysOnceSaved({ date: '' })).toEqual([])
    editor.undo()
    expect(await daysOnceSaved({ title: 'Martes' })).toEqual([` ${DAY.winter} Martes`])
    expect(await daysOnceSaved({ team: 'Juvenil' })).toEqual([`Juvenil ${DAY.winter} Martes`])
  })

  test.each([
    ['put on', [], { team: 'Juvenil', date: DAY.winter }, [`Juvenil ${DAY.winter} Lunes`]],
    ['moved to', [DAY.summer], { date: DAY.winter }, [`Juvenil ${DAY.winter} Lunes`]],
    ['taken off', [DAY.winter], { date: '' }, []],
  ])('if the device was full, a session is %s a day by the next save', async (_, before, fields, after) => {
    library.session('Lunes', WINTER)
    for (const date of before) library.place('Lunes', 'Juvenil', date)
    const editor = await editSession('Lunes')
    editor.set(fields)
    editor.change('b1', { dur: 25 })
    const makeRoom = refuseWrites(/\/cal\//, new CloudError('velmar/device-full'))
    expect(await editor.saveSession()).toBe(false)
    expect(editor.note()).toBe('No queda espacio para guardar más.')
    expect([editor.isDirty(), editor.state()]).toMatchObject([true, fields])
    expect(library.read('saved/Lunes/blocks/b1')?.dur).toBe(25)

    makeRoom()
    await editor.save()
    expect((await library.stored()).days).toEqual(after)
    expect(editor.isDirty()).toBe(false)
  })

  test('a new session replaces the one on its day only once it is saved; the next new one is added beside it', async () => {
    library.session('Lunes', WINTER)
    library.place('Lunes', 'Juvenil', DAY.winter)
    const spot = { team: 'Juvenil', iso: DAY.winter, old: `Lunes Juvenil ${DAY.winter}` }
    const editor = await editSession(undefined, { opening: { spot } })
    editor.add('a', { name: 'Rondo' })
    const days = [(await library.stored()).days]
    for (const name of ['Martes', 'Miércoles']) {
      await editor.saveNew({ name, fid: '', leaving: false })
      days.push((await library.stored()).days)
      editor.resetToNewSession()
      editor.add('a', { name: 'Salidas' })
    }
    const [lunes, martes, both] = [['Lunes'], ['Martes'], ['Martes', 'Miércoles']]
    expect(days).toEqual(
      [lunes, martes, both].map(names => names.map(name => `Juvenil ${DAY.winter} ${name}`)),
    )
  })

  test('a new session is saved with its name even if the device has no room for its day', async () => {
    const editor = await editSession(undefined, { opening: { spot: { team: 'Juvenil', iso: DAY.winter } } })
    editor.add('a', { name: 'Rondo' })
    const makeRoom = refuseWrites(/\/cal\//, new CloudError('velmar/device-full'))
    await editor.saveNew({ name: 'Lunes', fid: '', leaving: true })
    await editor.dialog(undefined)
    expect([editor.note(), views]).toEqual(['No queda espacio para guardar más.', []])
    makeRoom()
    await editor.save()
    const { sessions, days } = await library.stored()
    expect([sessions, days]).toEqual([[`${WINTER}: Lunes`], [`Juvenil ${DAY.winter} Lunes`]])
  })

  test('if the device had no room for the chosen folder, the next save files the session there', async () => {
    library.folder('Varios')
    const editor = await editSession()
    editor.add('a', { name: 'Rondo' })
    editor.add('b', { name: 'Salidas' })
    const makeRoom = refuseWrites(/lists/, new CloudError('velmar/device-full'))
    const form = { name: 'Lunes', fid: 'Varios', leaving: false }
    await editor.saveNew(form)
    expect((await editor.dialog('save')).status).toBe('failed')
    makeRoom()
    editor.remove('b')
    await editor.saveNew(form)
    await editor.dialog(undefined)
    expect((await library.stored()).sessions).toEqual(['Varios: Lunes'])
    expect(library.ids(`saved/${editor.state().cur}/blocks`)).toEqual(['a'])
  })

  test('a session whose team is only the preferred one goes into the chosen folder unasked', async () => {
    library.folder('Varios')
    const editor = await editSession(undefined, { prefs: { team: 'Juvenil' } })
    editor.add('a', { name: 'Rondo' })
    await editor.saveNew({ name: 'Lunes', fid: 'Varios', leaving: false })
    await editor.dialog(undefined)
    expect((await library.stored()).sessions).toEqual(['Varios: Lunes'])
    // The team wasn't stored: the editor shows none, as it will when the session is opened again.
    expect(editor.state().team).toBe('')
  })

  test.each([
    ['a date', undefined],
    ['a replaced session’s day', { spot: { team: '', iso: DAY.summer, old: `Martes  ${DAY.summer}` } }],
  ])('%s without a team is for the team whose folder is chosen', async (_, opening) => {
    library.folder(WINTER)
    if (opening) library.place('Martes', '', DAY.summer)
    const editor = await editSession(undefined, { opening })
    editor.set({ date: DAY.summer })
    editor.add('a', { name: 'Rondo' })
    await editor.saveNew({ name: 'Lunes', fid: WINTER, leaving: false })
    expect(await library.stored()).toMatchObject({
      sessions: ['Juvenil/2025-26/Verano: Lunes'],
      days: [`Juvenil ${DAY.summer} Lunes`],
    })
  })

  test('nothing is saved if the question about the folder is cancelled', async () => {
    library.folder('Varios')
    const editor = await editSession()
    editor.set({ team: 'Juvenil' })
    editor.add('a', { name: 'Rondo' })
    void editor.saveNew({ name: '', fid: 'Varios', leaving: true })
    ;(await editor.dialog('move')).answer(undefined)
    expect((await editor.dialog('save')).status).toBe('failed')
    expect([library.ids('saved'), library.ids('ex'), views]).toEqual([[], [], []])
  })

  test('a session that gets a day goes into the folder for that day; its season and mesocycle stay automatic', async () => {
    library.session('Lunes')
    const editor = await editSession('Lunes')
    editor.set({ team: 'Juvenil', date: DAY.winter })
    await editor.save()
    expect(library.folderOf('tr', 'Lunes')).toBe(WINTER)
    expect(editor.state()).toMatchObject({ ses: '', mes: '' })
  })

  test("a session whose day moves to another mesocycle moves to that mesocycle's folder", async () => {
    library.session('Lunes', 'Juvenil/2025-26/Verano')
    library.place('Lunes', 'Juvenil', DAY.summer)
    const editor = await editSession('Lunes')
    editor.set({ date: DAY.winter })
    await editor.save()
    expect(await library.stored()).toMatchObject({
      sessions: [`${WINTER}: Lunes`],
      days: [`Juvenil ${DAY.winter} Lunes`],
    })
  })
})

describe('nothing is lost or made twice', () => {
  test('a block that is too large stops the save before its first write', async () => {
    const editor = await editSession()
    editor.add('a', { name: 'Rondo' })
    editor.add('b', { text: 'ñ'.repeat(500_000) })
    expect(await editor.saveSession()).toBe(false)
    await wait()
    expect(editor.note()).not.toBe('')
    expect([library.ids('ex'), library.server.below(`${TREE}/saved`)]).toEqual([[], []])
  })

  test.each([
    ['No se pudo guardar el entrenamiento.', new Error('refused')],
    ['No queda espacio para guardar más.', new CloudError('velmar/device-full')],
  ])('saving again after "%s" makes no duplicates', async (note, reason) => {
    const editor = await editSession()
    editor.add('a', { name: 'Rondo' })
    const accept = refuseWrites(/saved/, reason)
    expect(await editor.saveSession()).toBe(false)
    expect(editor.note()).toBe(note)
    accept()
    editor.change('a', { text: 'Mejorado' })
    expect(await editor.saveSession()).toBe(true)
    await editor.dialog(undefined)
    expect(await exerciseNames()).toEqual(['Rondo'])
  })

  const spot = { team: 'Juvenil', iso: DAY.winter }
  test.each(
    [4, 5, 6, 7, 8, 9, 10, 11, 12, 13].flatMap(step => [
      { step, begun: 'in the list', spot: undefined },
      { step, begun: 'on a day', spot },
    ]),
  )(
    'saving again makes no duplicates after the page was killed at step $step of the first save (begun $begun)',
    async ({ step, spot }) => {
      const editor = await editSession(undefined, { opening: { spot } })
      editor.set({ title: 'Lunes', team: 'Juvenil', date: DAY.winter })
      for (const name of ['Rondo', 'Salidas', 'Centros']) editor.add(name, { name })
      await wait(300)
      let steps = 0
      const revive = refuseWrites({ test: path => /saved|ex|cal|lists/.test(path) && ++steps > step })
      await editor.saveSession({ quiet: true })
      editor.close()
      revive()
      await recover('tr')

      const recovered = await editSession()
      recovered.remove('Salidas')
      expect(await recovered.saveSession({ quiet: true })).toBe(true)
      expect(await library.stored()).toMatchObject({
        sessions: [`${WINTER}: Lunes`],
        days: [`Juvenil ${DAY.winter} Lunes`],
      })
      expect(library.ids(`saved/${recovered.state().cur}/blocks`)).toEqual(['Centros', 'Rondo'])
      expect(new Set(await exerciseNames()).size).toBe(library.ids('ex').length)
      expect(library.ids('ex').length).toBeLessThanOrEqual(3)
    },
  )

  test('if the server refuses one part of a save, none of it is stored', async () => {
    library.session('Lunes', '', {}, { a: { xid: 'x', dur: 10 }, b: { xid: 'y', dur: 10 } })
    const editor = await editSession('Lunes')
    editor.change('a', { dur: 5 })
    editor.remove('b')
    library.server.rule({ path: `${TREE}/saved/Lunes/blocks/b`, only: 'write', refuse: 'permission-denied' })
    await editor.saveSession({ quiet: true })
    await wait(1000)
    expect(['a', 'b'].map(id => library.read(`saved/Lunes/blocks/${id}`)?.dur)).toEqual([10, 10])
  })

  test('a text that another device has changed stays until it is changed here, too', async () => {
    library.session('Lunes', '', {}, { a: { text: 'Uno' }, b: { text: 'Dos' } })
    const editor = await editSession('Lunes')
    library.write('saved/Lunes/blocks/b', { ...library.read('saved/Lunes/blocks/b'), text: 'De otro' })
    const textsAfterSave = async () => {
      await editor.saveSession({ quiet: true })
      await wait()
      return ['a', 'b'].map(id => library.read(`saved/Lunes/blocks/${id}`)?.text)
    }
    for (const text of ['Mío', 'Uno']) {
      editor.change('a', { text })
      expect(await textsAfterSave()).toEqual([text, 'De otro'])
    }
    editor.change('b', { text: 'Mío' })
    expect(await textsAfterSave()).toEqual(['Uno', 'Mío'])
  })

  test("another device's changes to name, marks, day and exercises stay, and show after a save here", async () => {
    library.session('Lunes', '', { title: 'Lunes' }, { a: { cats: ['Uno'] }, b: {}, c: {} })
    library.place('Lunes', 'Juvenil', DAY.winter)
    const editor = await editSession('Lunes')
    const path = (id: string) => `saved/Lunes/blocks/${id}`
    library.write('saved/Lunes', { ...library.read('saved/Lunes'), title: 'Martes', fav: true, tag: 'Rondo' })
    library.write(path('a'), { ...library.read(path('a')), text: 'De otro', cats: ['Uno', 'Dos'], ord: 5 })
    library.server.documents.delete(`${TREE}/${path('b')}`)
    const day = `cal/Lunes Juvenil ${DAY.winter}`
    library.write(day, { ...library.read(day), date: DAY.summer })

    editor.change('a', { dur: 5, cats: ['Uno', 'Tres'] })
    expect(await editor.saveSession({ quiet: true })).toBe(true)
    await wait()
    const a = { id: 'a', text: 'De otro', dur: 5, cats: ['Uno', 'Dos', 'Tres'] }
    expect(editor.state()).toMatchObject({ title: 'Martes', blocks: [{ id: 'c' }, a] })
    expect(editor.isDirty()).toBe(false)
    expect(library.ids('saved/Lunes/blocks')).toEqual(['a', 'c'])
    expect(library.read('saved/Lunes')).toMatchObject({ title: 'Martes', fav: true, tag: 'Rondo', count: 2 })
    expect(library.read(day)).toMatchObject({ date: DAY.summer })
  })

  test('a time that another device has set stays, even if this one saves the day without knowing of it', async () => {
    library.session('Lunes')
    library.place('Lunes', 'Juvenil', DAY.winter)
    const editor = await editSession('Lunes')
    const day = `cal/Lunes Juvenil ${DAY.winter}`
    library.write(day, { ...library.read(day), ts: '19:00' })
    editor.set({ fc: 'Campo 2' })
    await editor.save()
    await wait()
    expect(library.read(day)).toMatchObject({ ts: '19:00', fc: 'Campo 2' })
  })

  test('exercises that another device has moved can be moved back', async () => {
    library.session('Lunes', '', {}, { a: {}, b: {}, c: {} })
    const editor = await editSession('Lunes')
    editor.change('a', { dur: 5 })
    await editor.save()
    await wait()
    library.write('saved/Lunes/blocks/c', { ...library.read('saved/Lunes/blocks/c'), ord: -1 })
    await updateSession(library.store, TREE, 'Lunes', session => ({ ...session, savedAt: 1 }))
    await wait()
    expect(editor.state().blocks.map(({ id }) => id)).toEqual(['c', 'a', 'b'])
    editor.updateBlocks(([c, a, b]) => [a!, b!, c!])
    await editor.save()
    await wait()
    expect(editor.state().blocks.map(({ id }) => id)).toEqual(['a', 'b', 'c'])
  })

  test('an offline save writes only what was changed here; a wrong count is corrected at the next opening', async () => {
    const block = { dur: 10, xid: 'Rondo' }
    library.session('Lunes', '', {}, { a: block, b: block, c: block, d: block })
    const editor = await editSession('Lunes')
    const stored = (id: string) => library.read(`saved/Lunes/blocks/${id}`)
    library.write('saved/Lunes/blocks/b', { ...stored('b'), text: 'De otro', dur: 30 })
    library.server.documents.delete(`${TREE}/saved/Lunes/blocks/c`)

    library.client.online = false
    editor.updateBlocks(([a, b, c, d]) => [d!, a!, aBlock({ id: 'new' }), b!, c!])
    editor.change('a', { dur: 5 })
    expect(await editor.saveSession({ quiet: true })).toBe(true)
    library.client.online = true
    const written = (await library.writes()).filter(write => write.includes('saved/Lunes/blocks'))
    expect(written.map(write => write.split('/').at(-1))).toEqual(['d', 'a', 'new'])
    expect(library.read('saved/Lunes')).toMatchObject({ count: 5, total: 35 })
    editor.close()

    const { state } = await editSession('Lunes')
    await wait()
    expect(state().blocks.map(({ id }) => id)).toEqual(['d', 'a', 'new', 'b'])
    expect(library.read('saved/Lunes')).toMatchObject({ name: 'Lunes', count: 4, total: 45 })
  })

  test('edits made while a save runs are kept, and count as unsaved', async () => {
    const editor = await editSession()
    editor.add('a', { name: 'Rondo' })
    const saving = editor.saveSession({ quiet: true })
    expect(await editor.saveSession()).toBe(false)
    editor.change('a', { text: 'Después' })
    editor.set({ title: 'Martes' })
    await saving
    await wait()
    const [cur] = library.ids('saved')
    const [xid] = library.ids('ex')
    expect(editor.state()).toMatchObject({ cur, title: 'Martes', blocks: [{ text: 'Después', xid }] })
    expect(library.read(`saved/${cur}/blocks/a`)?.text).toBe('')
    expect(editor.isDirty()).toBe(true)
  })

  test('after undoing past a save, the next save updates the same session, day and exercises', async () => {
    const editor = await editSession()
    editor.set({ team: 'Juvenil', date: DAY.winter })
    editor.add('a', { name: 'Rondo', dur: 10 })
    await wait(900)
    editor.change('a', { dur: 20 })
    await editor.saveNew({ name: 'Lunes', fid: '', leaving: false })
    editor.undo()
    expect(editor.state().blocks[0]?.dur).toBe(10)
    await editor.save()
    expect(await library.stored()).toMatchObject({
      sessions: [`${WINTER}: Lunes`],
      days: [`Juvenil ${DAY.winter} Lunes`],
    })
    expect(await exerciseNames()).toEqual(['Rondo'])
  })

  test('undoing "Nuevo" after a save brings back the earlier session, not a copy of it', async () => {
    library.session('Lunes')
    const editor = await editSession('Lunes')
    editor.resetToNewSession()
    editor.add('b1', { name: 'Otro' })
    await editor.saveSession()
    editor.undo()
    expect(editor.state()).toMatchObject({ cur: 'Lunes', blocks: [{ name: 'Lunes b1' }] })
    expect(editor.state().blocks[0]?.xid).toBeUndefined()
  })
})

describe('the question whether to update the library, too', () => {
  async function linkedTo(name: string) {
    library.exercise(name)
    const block = { name, text: `Cómo se hace ${name}`, xid: name }
    library.session('Lunes', '', {}, { a: block })
    return editSession('Lunes')
  }

  test.each([
    ['is not asked', 'Rondo', { dur: 5, vars: 'Dos series' }, undefined],
    ['is not asked', 'Rondo (2)', { name: 'Rondo' }, undefined],
    ['is not asked', 'Rondo (3)', { name: 'Rondo (2)' }, undefined],
    ['is asked', 'Rondo', { name: 'Rondo (2)' }, 'sync'],
    ['is asked', 'Rondo', { name: 'Salidas' }, 'sync'],
    ['is asked', 'Rondo', { gk: 2 }, 'sync'],
  ] as const)('the question %s after «%s» has got %o', async (_, name, fields, dialog) => {
    const editor = await linkedTo(name)
    editor.change('a', fields)
    await editor.save()
    await editor.dialog(dialog)
  })

  test('only changes made here are asked about, and added to those of another device', async () => {
    const editor = await linkedTo('Rondo')
    const improve = async (text: string) => {
      library.write('exb/Rondo', { ...library.read('exb/Rondo'), text })
      await wait(10)
    }
    await improve('Mejor')
    editor.add('b', { name: 'Otro' })
    await editor.save()
    await editor.dialog(undefined)

    editor.change('a', { gk: 2 })
    await editor.save()
    const { items } = await editor.dialog('sync')
    expect(items).toMatchObject([{ differs: false }])
    await improve('Aún mejor')
    library.write('ex/Rondo', { ...library.read('ex/Rondo'), name: 'Rondo largo' })
    await updateLibrary(library.store, TREE, items)
    await library.client.uploaded()
    expect(library.read('exb/Rondo')).toMatchObject({ name: 'Rondo largo', text: 'Aún mejor', gk: 2 })
    await trashItems(library.store, TREE, 'ex', ['Rondo'])
    expect(await updateLibrary(library.store, TREE, items)).toEqual(new Map())
  })

  test('an exercise whose text another device has changed, too, is not ticked', async () => {
    const editor = await linkedTo('Rondo')
    editor.change('a', { text: 'Mío' })
    for (const path of ['exb/Rondo', 'saved/Lunes/blocks/a'])
      library.write(path, { ...library.read(path), text: 'De otro' })
    await updateSession(library.store, TREE, 'Lunes', session => ({ ...session, savedAt: 1 }))
    await wait(10)
    expect(editor.state().blocks).toMatchObject([{ text: 'Mío' }])
    await editor.save()
    expect((await editor.dialog('sync')).items).toMatchObject([{ differs: true }])
  })

  test.each([
    ['is asked about if the library had taken it over', true, 'sync'],
    ["isn't asked about if the library never had it", false, undefined],
  ] as const)('a change that was undone %s', async (_, isUpdated, dialog) => {
    const editor = await linkedTo('Rondo')
    library.write('exb/Rondo', { ...library.read('exb/Rondo'), text: 'Mejor' })
    await wait(10)
    editor.change('a', { text: 'Por error' })
    await editor.save()
    const question = await editor.dialog('sync')
    expect(question.items).toMatchObject([{ differs: true }])
    if (isUpdated) {
      await updateLibrary(library.store, TREE, question.items)
      question.onUpdated(question.items)
    }
    question.onDone()
    editor.undo()
    await editor.save()
    await editor.dialog(dialog)
  })

  test('an exercise whose name and content were both replaced is not ticked', async () => {
    const editor = await linkedTo('Salidas')
    for (const text of ['Con presión', 'Con más presión']) {
      editor.change('a', { name: 'Pies', text })
      await editor.save()
      const { items, onDone } = await editor.dialog('sync')
      expect(items).toMatchObject([{ differs: true, nn: 'Pies', was: { name: 'Salidas' } }])
      onDone()
    }
  })

  test('an exercise that gets its first name is ticked', async () => {
    library.exercise('Ejercicio')
    library.session('Lunes', '', {}, { a: { name: '', text: 'Cómo se hace Ejercicio', xid: 'Ejercicio' } })
    const editor = await editSession('Lunes')
    editor.change('a', { name: 'Pies', text: 'Con presión' })
    await editor.save()
    expect((await editor.dialog('sync')).items).toMatchObject([{ differs: false, nn: 'Pies' }])
  })

  test('of two uses of one exercise, only the first is ticked, unless both are equal', async () => {
    const editor = await linkedTo('Rondo')
    editor.add('b', { ...editor.state().blocks[0], id: 'b' })
    editor.notePicked(editor.state().blocks.slice(1))
    for (const [text, differs] of [
      ['Dos', true],
      ['Uno', false],
    ]) {
      editor.change('a', { text: 'Uno' })
      editor.change('b', { text: String(text) })
      await editor.save()
      const { items } = await editor.dialog('sync')
      expect(items).toMatchObject([{ differs: false }, { differs }])
      editor.screen.cancelDialog()
    }
  })

  test('of picked exercises, only changed ones are asked about, even after a recovery', async () => {
    library.session('Lunes', '', {}, { a: {} })
    const killed = await editSession('Lunes')
    for (const xid of ['Rondo', 'Salidas']) {
      library.exercise(xid)
      killed.add(xid, { name: xid, text: `Cómo se hace ${xid}`, xid })
    }
    killed.notePicked(killed.state().blocks.slice(1))
    killed.change('Salidas', { gk: 2 })
    await wait(300)
    killed.close()
    for (const xid of ['Rondo', 'Salidas'])
      library.write(`exb/${xid}`, { ...library.read(`exb/${xid}`), text: 'Mejor' })
    await recover('tr')
    const editor = await editSession('Lunes')
    await editor.save()
    const { items } = await editor.dialog('sync')
    expect(items).toMatchObject([{ xid: 'Salidas', differs: false, was: { gk: 0 } }])
  })

  test('a coach who leaves right after the save is still asked, even on a slow connection', async () => {
    const editor = await linkedTo('Rondo')
    library.server.rule({ path: `${TREE}/exb`, only: 'read', delay: 2500 })
    editor.change('a', { text: 'Uno' })
    const isSaving = () => editor.screen.getState().saving
    void editor.save()
    while (isSaving()) await wait(50)
    if (!editor.screen.getState().dialog) editor.requestLeave()
    await editor.dialog('sync')
    expect(views).toEqual([])
  })

  test('both the question and leaving wait until nothing is being drawn', async () => {
    const editor = await linkedTo('Rondo')
    editor.change('a', { text: 'Uno' })
    const endDrawing = beginDrawing()
    void editor.save()
    await editor.dialog(undefined)
    endDrawing()
    const question = await editor.dialog('sync')
    question.onDone()

    editor.change('a', { dur: 5 })
    const endNext = beginDrawing()
    void editor.saveAndLeave()
    await wait()
    expect(views).toEqual([])
    endNext()
    await wait()
    expect(views).toEqual(['dash'])
  })

  test('an exercise that could not be read offline is asked about at the next save', async () => {
    for (const id of ['Rondo', 'Salidas']) library.exercise(id)
    library.session('Lunes', '', {}, { a: { xid: 'Rondo' }, b: { xid: 'Salidas' } })
    const editor = await editSession('Lunes')
    await loadExerciseBody(library.store, TREE, 'Salidas')
    library.client.online = false
    for (const id of ['a', 'b']) editor.change(id, { text: 'Uno' })
    await editor.save()
    const { items, onDone } = await editor.dialog('sync')
    onDone()
    library.client.online = true
    editor.change('a', { dur: 5 })
    await editor.save()
    const later = await editor.dialog('sync')
    expect([items, later.items].map(asked => asked.map(({ xid }) => xid))).toEqual([['Salidas'], ['Rondo']])
  })

  test('a question is repeated only after a new change; when leaving, it comes before the save', async () => {
    const editor = await linkedTo('Rondo')
    editor.change('a', { text: 'Uno' })
    await editor.save()
    const question = await editor.dialog('sync')
    question.onDone()
    editor.change('a', { dur: 5 })
    await editor.save()
    await editor.dialog(undefined)

    editor.change('a', { text: 'Dos' })
    await editor.saveAndLeave()
    const { onDone } = await editor.dialog('sync')
    expect([views, library.read('saved/Lunes/blocks/a')?.text]).toEqual([[], 'Uno'])
    onDone()
    await wait()
    expect([views, library.read('saved/Lunes/blocks/a')?.text]).toEqual([['dash'], 'Dos'])
  })
})
