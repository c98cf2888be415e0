import { describe, expect, test, vi } from 'vitest'
import { exerciseStore, getExerciseStore } from '../../../core/exercises/exercise-store.ts'
import { trashItems } from '../../../core/folders/folder-store.ts'
import { editorLeaveHook, newWorkKey } from '../../../core/profile/editor-handover.ts'
import { leaveEditorSettings } from '../../../core/profile/editor-return.ts'
import { sessionStore } from '../../../core/sessions/session-store.ts'
import { TREE } from '../../../library/filing/memory-library.ts'
import { enteredHost, library, recover, refuseWrites, snapshot, views, wait } from '../../editor/test-host.ts'
import { beginDrawing } from '../../frames/drawing.ts'
import { aBlock } from '../../widgets/test-blocks.ts'
import { openSessionEditor } from './session-controller.ts'
import { editSession } from './test-session.ts'

const placeId = (date: string) => `Lunes Juvenil ${date}`

function sessionOnDays(...dates: string[]): void {
  library.session('Lunes', 'Juvenil/2025-26', { title: 'Lunes' })
  for (const date of dates) library.place('Lunes', 'Juvenil', date)
}

describe('opening', () => {
  test.each([
    ['its next day, today included', ['2026-03-01', '2026-03-12', '2026-03-05'], '', '2026-03-05'],
    ['its last day if all have passed', ['2026-03-04', '2026-03-01'], '', '2026-03-04'],
    ['the day pressed in the calendar', ['2026-03-01', '2026-03-12'], placeId('2026-03-01'), '2026-03-01'],
    ['no day if it has none', [], '', ''],
  ])('a saved session opens on %s', async (_, dates, pid, date) => {
    sessionOnDays(...dates)
    const editor = await editSession('Lunes', { opening: { pid } })
    const header = date ? { pid: placeId(date), ses: '' } : { pid: '', ses: '2025-26' }
    expect(editor.state()).toMatchObject({ cur: 'Lunes', team: 'Juvenil', date, ...header })
    expect(editor.isDirty()).toBe(false)
  })

  test.each([
    [
      { team: 'Alevín', iso: '2026-03-09', sj: 1 },
      'Juvenil',
      { team: 'Alevín', date: '2026-03-09', sj: '1' },
    ],
    [undefined, 'Juvenil/2025-26/Verano', { team: 'Juvenil', ses: '2025-26', mes: 'Verano' }],
    [undefined, 'Varios', { team: 'Cadete', ses: '' }],
  ])('a new session takes its team from calendar, folder or preference: %#', async (spot, folder, header) => {
    library.folder(folder)
    const editor = await editSession(undefined, { prefs: { team: 'Cadete' }, opening: { spot, folder } })
    expect(editor.state()).toMatchObject(header)
  })

  test('a deleted session opens as an empty one, with a note', async () => {
    const editor = await editSession('Lunes')
    expect(editor.note()).toBe('No se pudo abrir el entrenamiento.')
    expect(editor.state()).toMatchObject({ cur: '', blocks: [] })
  })

  test('does not wait for the exercise library on a new device; the first save does', async () => {
    library.exercise('Rondo')
    library.session('Lunes', '', {}, { a: { xid: 'Rondo' } })
    const opening = { from: 'dash', id: 'Lunes' } as const
    const host = await enteredHost({ store: library.server.device().store, opening })
    exerciseStore.setState({ exs: [], loaded: false })
    library.server.rule({ path: `${TREE}/ex`, delay: 5000 })
    const editor = await openSessionEditor(host)
    editor.updateBlocks(([a]) => [{ ...a!, text: 'Otro' }, aBlock({ id: 'b', name: 'Rondo' })])
    const saving = editor.save()
    await wait(5000)
    await saving
    expect(editor.screen.getState().dialog).toMatchObject({ k: 'sync', items: [{ xid: 'Rondo' }] })
    expect(getExerciseStore().exs.map(({ name }) => name)).toContain('Rondo (2)')
  })
})

describe('a guest', () => {
  test("changes and writes nothing, and leaves the owner's snapshot alone", async () => {
    library.session('Lunes')
    const owner = await editSession('Lunes')
    owner.set({ title: 'Martes' })
    await wait(300)
    owner.close()

    const guest = await editSession('Lunes', { readOnly: true })
    guest.change('b1', { dur: 5 })
    await wait(2000)
    guest.requestLeave()
    expect(views).toEqual(['dash'])
    expect(await library.writes()).toEqual([])
    expect((await snapshot('tr'))?.name).toBe('Martes')
  })
})

test('an open session shows what other devices save, but keeps its own changes; undo reverts only these', async () => {
  sessionOnDays('2026-03-12')
  const editor = await editSession('Lunes')
  const block = library.read('saved/Lunes/blocks/b1')
  const day = `cal/${placeId('2026-03-12')}`
  const saveElsewhere = async (fields: object) => {
    library.write('saved/Lunes/blocks/b1', { ...block, ...fields })
    library.write('saved/Lunes', { ...library.read('saved/Lunes'), title: 'Martes', savedAt: Date.now() })
    library.write(day, { ...library.read(day), ts: '18:00' })
    // Reads the session again, as the app does when it is told that another device has changed it.
    await library.store.doc(`${TREE}/saved/Lunes`).get()
    await sessionStore.refresh(TREE, library.store)
    await wait(10)
  }
  await saveElsewhere({ text: 'De otro' })
  expect(editor.state()).toMatchObject({ title: 'Martes', ts: '18:00', blocks: [{ text: 'De otro' }] })
  expect(editor.isDirty()).toBe(false)

  editor.change('b1', { dur: 25 })
  await wait(1000)
  editor.set({ title: 'Miérc' })
  await saveElsewhere({ text: 'De otro, otra vez', dur: 5 })
  expect(editor.state()).toMatchObject({ title: 'Miérc', blocks: [{ text: 'De otro, otra vez', dur: 25 }] })
  editor.undo()
  editor.undo()
  expect(editor.state()).toMatchObject({ title: 'Martes', blocks: [{ text: 'De otro, otra vez', dur: 5 }] })
  expect(editor.isDirty()).toBe(false)
})

test.each([
  ['the open session also shows a day that another device gives it', '', ['2026-03-17']],
  ['the same day, chosen on two devices, is stored once', '2026-03-17', ['2026-03-17']],
  ['different days, chosen on two devices, are both stored', '2026-03-19', ['2026-03-17', '2026-03-19']],
])('%s', async (_, date, days) => {
  sessionOnDays()
  const editor = await editSession('Lunes')
  if (date) editor.set({ date })
  library.place('Lunes', 'Juvenil', '2026-03-17')
  await sessionStore.refresh(TREE, library.store)
  await wait(10)
  expect(editor.state().date).toBe(date || '2026-03-17')
  expect(editor.isDirty()).toBe(days.length > 1)
  await editor.saveSession()
  expect((await library.stored()).days).toEqual(days.map(day => `Juvenil ${day} Lunes`))
})

test('a session that this device has taken off its day shows the new day that another device gives it', async () => {
  sessionOnDays('2026-03-12')
  const editor = await editSession('Lunes')
  editor.set({ date: '' })
  await editor.saveSession()
  library.place('Lunes', 'Juvenil', '2026-03-17')
  await sessionStore.refresh(TREE, library.store)
  await wait(10)
  expect(editor.state().date).toBe('2026-03-17')
})

test('a note says that another device has taken the day away, until the day is back', async () => {
  sessionOnDays('2026-03-12')
  const editor = await editSession('Lunes')
  const day = `${TREE}/cal/${placeId('2026-03-12')}`
  const stored = library.server.documents.get(day)!
  const listen = async () => {
    await sessionStore.refresh(TREE, library.store)
    await wait(10)
  }
  library.server.documents.delete(day)
  await listen()
  expect(editor.note()).toBe('Otro dispositivo lo ha quitado del 12/03/2026.')
  library.server.documents.set(day, stored)
  await listen()
  expect([editor.state().date, editor.note()]).toEqual(['2026-03-12', ''])

  // A session in the trash has no day, either.
  await trashItems(library.store, TREE, 'tr', ['Lunes'])
  await wait(10)
  expect([editor.state().date, editor.note()]).toEqual(['', 'Otro dispositivo lo ha quitado del 12/03/2026.'])
})

test('an exercise that another device deletes while this one draws its board stays, with the drawing', async () => {
  library.session('Lunes', '', {}, { a: {}, b: {} })
  const editor = await editSession('Lunes')
  const endDrawing = beginDrawing()
  library.server.documents.delete(`${TREE}/saved/Lunes/blocks/a`)
  library.write('saved/Lunes', { ...library.read('saved/Lunes'), savedAt: Date.now() + 1 })
  await library.store.doc(`${TREE}/saved/Lunes`).get()
  await sessionStore.refresh(TREE, library.store)
  await wait(1000)
  editor.change('a', { img: 'dibujo' })
  endDrawing()
  await wait(10)
  expect(editor.state().blocks).toMatchObject([{ id: 'a', img: 'dibujo' }, { id: 'b' }])
})

test('leaving waits until a picture has been read, and then asks once whether to save it', async () => {
  library.session('Lunes', '', {}, { a: {} })
  const editor = await editSession('Lunes')
  const before = views.length
  for (const fields of [{ img: 'foto' }, {}]) {
    const endDrawing = beginDrawing()
    editor.requestLeave()
    editor.requestLeave()
    editor.change('a', fields)
    endDrawing()
    const { dialog } = await wait().then(editor.screen.getState)
    expect([dialog?.k, views.length - before]).toEqual(fields.img ? ['leave', 0] : [undefined, 1])
    editor.undo()
    editor.screen.cancelDialog()
  }
})

test('what another device has saved also shows on a slow connection, even if this one saves in between', async () => {
  library.session('Lunes', '', {}, { a: { ord: 0, xid: 'x' }, b: { ord: 1, xid: 'y' } })
  const editor = await editSession('Lunes')
  library.server.rule({ path: `${TREE}/saved/Lunes/blocks`, only: 'read', delay: 4500 })
  library.write('saved/Lunes/blocks/b', { ...library.read('saved/Lunes/blocks/b'), text: 'De otro' })
  library.write('saved/Lunes', { ...library.read('saved/Lunes'), savedAt: Date.now() + 1 })
  await library.store.doc(`${TREE}/saved/Lunes`).get()
  await sessionStore.refresh(TREE, library.store)
  await wait(1000)
  editor.change('a', { dur: 25 })
  const saving = editor.save()
  await wait(10_000)
  await saving
  expect(editor.state().blocks).toMatchObject([{ dur: 25 }, { text: 'De otro' }])
  expect(editor.isDirty()).toBe(false)
})

test('an exercise that another device adds while this one is offline is shown and counted once it is online', async () => {
  sessionOnDays('2026-03-12')
  const editor = await editSession('Lunes')
  library.client.online = false
  const mats = [{ name: 'Vallas', n: 4 }]
  library.write('saved/Lunes/blocks/b2', { ...library.read('saved/Lunes/blocks/b1'), dur: 30, mats })
  editor.change('b1', { dur: 25 })
  await editor.save()
  await wait(60_000)
  library.client.online = true
  await wait(5000)
  expect(editor.state().blocks).toMatchObject([{ dur: 25 }, { dur: 30, mats }])
  expect(library.read('saved/Lunes')).toMatchObject({ count: 2, total: 55, matl: { Vallas: 4 } })
})

test('an exercise that another device adds counts in the totals even if the editor was left while offline', async () => {
  sessionOnDays('2026-03-12')
  const editor = await editSession('Lunes')
  library.client.online = false
  library.write('saved/Lunes/blocks/b2', { ...library.read('saved/Lunes/blocks/b1'), dur: 30 })
  editor.change('b1', { dur: 25 })
  await editor.save()
  editor.close()
  await wait(60_000)
  library.client.online = true
  await wait(5000)
  expect(library.read('saved/Lunes')).toMatchObject({ count: 2, total: 55 })
})

describe('recovery', () => {
  async function killedWhileEditing() {
    sessionOnDays('2026-03-01', '2026-03-12')
    const editor = await editSession('Lunes')
    editor.pickPlaceDate(placeId('2026-03-01'))
    editor.change('b1', { text: 'Sin guardar' })
    await wait(300)
    editor.close()
    await recover('tr')
  }

  test('work comes back as unsaved, on its own day, and saving it deletes the snapshot', async () => {
    await killedWhileEditing()
    const editor = await editSession('Lunes')
    expect(editor.state()).toMatchObject({ pid: placeId('2026-03-01'), blocks: [{ text: 'Sin guardar' }] })
    expect(editor.isDirty()).toBe(true)
    await editor.save()
    expect(await snapshot('tr')).toBeUndefined()
    expect((await library.stored()).days).toEqual(['Juvenil 2026-03-01 Lunes', 'Juvenil 2026-03-12 Lunes'])
  })

  test('a recovered exercise counts as unsaved work even if it is empty: the device may have a drawing for it', async () => {
    const killed = await editSession()
    killed.add('a', { dur: 0 })
    const endDrawing = beginDrawing()
    await wait(300)
    killed.close()
    endDrawing()
    await recover('tr')

    const editor = await editSession()
    // The coach opens the board, and closes the question about the drawing without an answer.
    beginDrawing()()
    await wait(300)
    expect(await snapshot('tr')).toBeDefined()
    editor.requestLeave()
    await editor.dialog('leave')
    editor.remove('a')
    editor.requestLeave()
    expect(views).toEqual(['dash'])
  })

  test.each([
    [
      'unreadable',
      'Lunes',
      () => library.server.rule({ path: `${TREE}/saved/Lunes/blocks`, refuse: 'denied' }),
    ],
    ['deleted', '', () => library.server.documents.delete(`${TREE}/saved/Lunes`)],
  ])('unsaved work is kept even if its session is now %s', async (_, cur, happen) => {
    await killedWhileEditing()
    happen()
    const editor = await editSession('Lunes', { store: library.server.device().store })
    await wait(2000)
    expect(editor.state()).toMatchObject({ cur, blocks: [{ text: 'Sin guardar' }] })
    expect(editor.isDirty()).toBe(true)
    expect(await snapshot('tr')).toBeDefined()
    editor.close()
  })

  test('recovered work is merged with what another device has saved since', async () => {
    library.session('Lunes', '', {}, { untouched: {}, edited: {}, removed: {} })
    const killed = await editSession('Lunes')
    killed.change('edited', { text: 'Sin guardar' })
    killed.remove('removed')
    await wait(300)
    killed.close()
    await recover('tr')
    for (const [ord, id] of ['untouched', 'edited', 'added'].entries())
      library.write(`saved/Lunes/blocks/${id}`, { text: 'De otro', gk: 3, ord })

    const { blocks } = (await editSession('Lunes')).state()
    expect(blocks.map(({ id, text, gk }) => `${id}: ${text} ${gk}`)).toEqual([
      'untouched: De otro 3',
      'edited: Sin guardar 3',
      'added: De otro 3',
    ])
  })

  const [day, other] = ['2026-03-12', '2026-03-13']
  const old = placeId(day)
  test.each([
    ['replacing another session', { old }, day, [`${day} Martes`]],
    ['without replacing one that has moved since', { old }, other, [`${other} Lunes`, `${day} Martes`]],
    ['outside the timetable', { x: true }, day, [`${day} Lunes`, `${day} Martes, loose`]],
  ])('a new session is put on the day that it was meant for, %s', async (_, meant, moved, expected) => {
    sessionOnDays(day)
    const spot = { team: 'Juvenil', iso: day, ...meant }
    const killed = await editSession(undefined, { opening: { from: 'cal', spot } })
    killed.add('a', { text: 'Sin guardar' })
    await wait(300)
    killed.close()
    library.write(`cal/${old}`, { ...library.read(`cal/${old}`), date: moved })
    await recover('tr')
    await (await editSession()).saveNew({ name: 'Martes', fid: '', leaving: false })
    const days = library.ids('cal').map(id => {
      const { tid, date, extra } = library.read(`cal/${id}`)!
      return `${date} ${library.read(`saved/${tid}`)?.name}${extra ? ', loose' : ''}`
    })
    expect(days).toEqual(expected)
  })

  test('a damaged snapshot is repaired and opens on its day', async () => {
    sessionOnDays('2026-03-01', '2026-03-12')
    const blocks = [{ type: 'calma', mats: 3, img: 'https://x.es/a.png' }, { type: 'calentamiento' }]
    const state = { title: {}, team: 'Juvenil', date: '2026-03-01', blocks }
    const recovered = { key: newWorkKey('tr', TREE), state }
    expect((await editSession('Lunes', { opening: { recovered } })).state()).toMatchObject({
      title: '',
      pid: placeId('2026-03-01'),
      blocks: [{ type: 'calentamiento' }, { id: 'b1' }, { type: 'calma', mats: [], img: '' }],
    })
  })
})

describe('a session on several days', () => {
  test('looking at another day is no change, and hides no change made before', async () => {
    sessionOnDays('2026-03-09', '2026-03-12')
    const editor = await editSession('Lunes')
    editor.pickPlaceDate(placeId('2026-03-12'))
    expect(editor.state().date).toBe('2026-03-12')
    expect(editor.isDirty()).toBe(false)
    editor.change('b1', { dur: 20 })
    editor.pickPlaceDate(placeId('2026-03-09'))
    expect(editor.isDirty()).toBe(true)
  })

  test('choosing a day that the session already has adds no second place there', async () => {
    sessionOnDays('2026-03-09', '2026-03-12')
    const editor = await editSession('Lunes')
    editor.set({ date: '2026-03-12', pid: '' })
    await editor.saveSession()
    expect((await library.stored()).days).toEqual(['Juvenil 2026-03-09 Lunes', 'Juvenil 2026-03-12 Lunes'])
  })

  test('a team typed with other accents or capitals is stored as it is spelled in the team list', async () => {
    const editor = await editSession()
    editor.set({ title: 'Otra', team: 'juvénil ', date: '2026-03-20' })
    editor.add('a')
    await editor.saveAndLeave()
    await editor.saveNew((await editor.dialog('save')).form)
    expect((await library.stored()).days).toEqual(['Juvenil 2026-03-20 Otra'])
  })

  test('neither undoing a switch of day nor "Nuevo" moves any of the days', async () => {
    sessionOnDays('2026-03-09', '2026-03-12')
    const editor = await editSession('Lunes')
    editor.pickPlaceDate(placeId('2026-03-12'))
    editor.undo()
    await editor.saveSession()
    editor.resetToNewSession()
    editor.set({ title: 'Otra', team: 'Juvenil', date: '2026-03-20' })
    editor.add('a')
    await editor.saveSession()
    expect((await library.stored()).days).toEqual([
      'Juvenil 2026-03-09 Lunes',
      'Juvenil 2026-03-12 Lunes',
      'Juvenil 2026-03-20 Otra',
    ])
  })
})

describe('leaving', () => {
  test.each(['dash', 'favs', 'cal'] as const)('leads back to %s', async from => {
    const editor = await editSession(undefined, { opening: { from } })
    editor.add('a', { vars: '3 series', gk: 2 })
    editor.requestLeave()
    expect(views).toEqual([from])
  })

  test('a coach who leaves for the settings gets there after saving, but not after a cancelled or failed save', async () => {
    const go = vi.fn()
    const editor = await editSession(undefined, { go })
    editor.add('a', { dur: 10 })
    editor.openSettings()
    editor.screen.cancelDialog()
    expect(editorLeaveHook.dest).toBeUndefined()

    editor.openSettings()
    await editor.saveAndLeave()
    await editor.saveNew((await editor.dialog('save')).form)
    const [id] = library.ids('saved')
    expect(go).toHaveBeenLastCalledWith('setaj', expect.objectContaining({ id }))

    go.mockClear()
    editor.change('a', { dur: 20 })
    refuseWrites(/saved/)
    editor.openSettings()
    await editor.saveAndLeave()
    expect([go.mock.calls, editorLeaveHook.dest]).toEqual([[], undefined])
  })

  const TAKEN_OFF =
    'Otro dispositivo lo ha quitado del 12/03/2026. Lo que escribas se guardará como otro entrenamiento.'
  test.each([
    ['it still has the same session', 'Lunes', '2026-03-12', ''],
    ['another device has given it another session', 'Martes', '2026-03-12', ''],
    ['another device has taken it away, as a note says', '', '', TAKEN_OFF],
  ])('after the settings, edits go only to the day that was open: %s', async (_, tid, date, note) => {
    sessionOnDays('2026-03-09', '2026-03-12')
    library.session('Martes')
    const pid = placeId('2026-03-12')
    const go = vi.fn()
    const left = await editSession('Lunes', { opening: { from: 'cal', pid }, go })
    left.openSettings()
    left.close()
    if (tid) library.write(`cal/${pid}`, { ...library.read(`cal/${pid}`), tid })
    else library.server.documents.delete(`${TREE}/cal/${pid}`)
    leaveEditorSettings({ go, opening: go.mock.lastCall![1] })

    const [view, opening] = go.mock.lastCall!
    const editor = await editSession(opening.id, { opening })
    expect([view, opening.from, editor.state().date, editor.note()]).toEqual(['edit', 'cal', date, note])
    editor.change('b1', { text: 'Hoy' })
    await editor.saveSession({ quiet: true })
    await library.client.uploaded()
    const written = library.ids('saved').filter(id => library.read(`saved/${id}/blocks/b1`)?.text === 'Hoy')
    expect(written).toEqual([tid || expect.not.stringMatching(/Lunes|Martes/)])
  })

  test('a coach who leaves for the settings gets there even if an earlier save ends meanwhile', async () => {
    sessionOnDays('2026-03-09')
    const editor = await editSession('Lunes')
    editor.change('b1', { dur: 20 })
    const saving = editor.saveSession()
    editor.change('b1', { dur: 30 })
    editor.openSettings()
    await saving
    expect(editorLeaveHook.dest).toBeDefined()
  })
})
