import { expect, test, vi } from 'vitest'
import type { Block } from '../../core/blocks/block.ts'
import { changeExercise } from '../../core/exercises/exercise-library.ts'
import { exerciseStore, patchExercise } from '../../core/exercises/exercise-store.ts'
import { TREE } from '../../library/filing/memory-library.ts'
import { popWarning } from '../../shell/dialogs/toast.ts'
import { enteredHost, library, recover, refuseWrites, snapshot, views, wait } from '../editor/test-host.ts'
import { openExerciseEditor } from './exercise-controller.ts'

vi.mock('../../shell/dialogs/toast.ts')

async function editExercise(id?: string, folder?: string) {
  const host = await enteredHost({ prefs: { dur: '200' }, opening: { from: 'exlist', id, folder } })
  const editor = await openExerciseEditor(host)
  return {
    ...editor,
    close: editor.start(),
    shown: editor.screen.getState,
    change: (fields: Partial<Block>) => editor.copy.edit(block => ({ ...block, ...fields })),
  }
}

/** Lists the stored exercises as "folder: name". */
async function storedExercises() {
  await wait()
  return library
    .ids('ex')
    .map(id => `${library.folderOf('ex', id)}: ${library.read(`ex/${id}`)!.name}`)
    .sort()
}

test("saving keeps another device's changes to the open exercise, and shows them", async () => {
  library.exercise('Rondo')
  const editor = await editExercise('Rondo')
  library.write('exb/Rondo', { ...library.read('exb/Rondo'), text: 'De otro', gk: 3 })
  library.write('ex/Rondo', { ...library.read('ex/Rondo'), fav: true })
  editor.copy.edit(block => ({ ...block, dur: 25 }))
  await editor.save()
  await wait()
  expect(library.read('exb/Rondo')).toMatchObject({ text: 'De otro', gk: 3, dur: 25 })
  expect(library.read('ex/Rondo')).toMatchObject({ fav: true, dur: 25 })
  expect(editor.copy.get()).toMatchObject({ text: 'De otro', dur: 25 })
  expect(editor.isDirty()).toBe(false)
})

test('an exercise that opens with the device’s copy takes over what the server says later', async () => {
  library.exercise('Rondo')
  const former = await editExercise('Rondo')
  former.close()
  library.write('exb/Rondo', { ...library.read('exb/Rondo'), text: 'De otro' })
  library.server.rule({ path: `${TREE}/exb`, delay: 12_000 })
  const opening = editExercise('Rondo')
  await wait(8000)
  const editor = await opening
  expect(editor.copy.get().text).not.toBe('De otro')
  editor.change({ dur: 25 })
  await wait(12_000)
  expect(editor.copy.get()).toMatchObject({ text: 'De otro', dur: 25 })
})

test('renaming an exercise in the library also renames it in the open editor', async () => {
  library.exercise('Rondo')
  const editor = await editExercise('Rondo')
  await patchExercise(library.store, TREE, 'Rondo', { name: 'Salidas' })
  await wait()
  expect(editor.copy.get().name).toBe('Salidas')
  expect(editor.isDirty()).toBe(false)
})

test('saving keeps a new name and part that have reached only the summary of the exercise', async () => {
  library.exercise('Rondo')
  const renamed = { name: 'Salidas', type: 'calma' }
  library.write('ex/Rondo', renamed)
  const editor = await editExercise('Rondo')
  expect(editor.copy.get()).toMatchObject(renamed)
  editor.change({ dur: 25 })
  await editor.save()
  await wait()
  for (const path of ['ex', 'exb'])
    expect(library.read(`${path}/Rondo`)).toMatchObject({ ...renamed, dur: 25 })
})

test('saving keeps a new name that is still being written because the server does not answer', async () => {
  library.exercise('Rondo')
  const editor = await editExercise('Rondo')
  library.server.rule({ only: 'read', silent: true })
  void changeExercise(library.store, TREE, 'Rondo', { name: 'Salidas' })
  await wait()
  editor.change({ dur: 25 })
  void editor.save()
  await wait(30_000)
  for (const path of ['ex', 'exb'])
    expect(library.read(`${path}/Rondo`)).toMatchObject({ name: 'Salidas', dur: 25 })
})

test('a new exercise opens before the library is read, but gets its name only afterwards', async () => {
  library.exercise('Rondo')
  const host = await enteredHost({ store: library.server.device().store })
  exerciseStore.setState({ exs: [], loaded: false })
  library.server.rule({ path: `${TREE}/ex`, delay: 5000 })
  const editor = await openExerciseEditor(host)
  const naming = editor.rename('Rondo')
  await wait(5000)
  await naming
  expect(editor.copy.get().name).toBe('Rondo (2)')
})

test('a recovered exercise is saved in its folder; its copy gets a number but no folder, and stays open', async () => {
  library.folder('Blocajes', 'ex')
  const killed = await editExercise(undefined, 'Blocajes')
  killed.change({ text: 'Sin guardar' })
  killed.recovery.flush()
  killed.close()
  await recover('ex')
  const editor = await editExercise()
  expect(editor.copy.get()).toMatchObject({ type: 'principal', dur: 180 })
  await editor.save()
  expect(editor.shown().dialog?.k).toBe('name')
  await editor.rename('')
  expect(await storedExercises()).toEqual(['Blocajes: Ejercicio 1 05/03/2026'])

  await editor.rename('Rondo')
  expect(editor.isDirty()).toBe(true)
  await editor.save()
  await editor.save(true)
  expect(await storedExercises()).toEqual([': Rondo (2)', 'Blocajes: Rondo'])
  expect(library.read(`ex/${editor.shown().id}`)?.name).toBe('Rondo (2)')
  expect(editor.isDirty()).toBe(false)
})

test('edits made during a save stay; a save that fails loses nothing and leaves the editor open', async () => {
  library.exercise('Rondo')
  const editor = await editExercise('Rondo')
  editor.change({ dur: 5 })
  const saving = editor.save()
  editor.change({ text: 'Después' })
  await saving
  expect(editor.copy.get()).toMatchObject({ dur: 5, text: 'Después' })

  refuseWrites(/exb/)
  await editor.saveAndLeave()
  expect(editor.shown()).toMatchObject({ note: 'No se pudo guardar el ejercicio.', saving: false })
  expect([editor.isDirty(), views]).toEqual([true, []])
})

test.each([
  ['waits for the question about the sessions that use the exercise', false],
  ['goes on with a warning if the sessions with the exercise cannot be read', true],
])('saving and leaving %s', async (_, isRefused) => {
  library.exercise('Rondo')
  library.session('Lunes', '', {}, { a: { xid: 'Rondo', text: 'Cómo se hace Rondo' } })
  library.session('Martes', '', {}, { a: { xid: 'Rondo', text: 'Con lluvia' } })
  const editor = await editExercise('Rondo')
  if (isRefused) library.server.rule({ path: `${TREE}/saved/Lunes/blocks`, refuse: 'permission-denied' })
  editor.change({ text: 'Otro' })
  await editor.saveAndLeave()

  const { dialog } = editor.shown()
  expect(!!dialog).toBe(!isRefused)
  expect(popWarning).toHaveBeenCalledTimes(isRefused ? 1 : 0)
  if (dialog?.k === 'sync') {
    expect(dialog.items[0]?.sess).toMatchObject([
      { tname: 'Lunes', bid: 'a', differs: false },
      { tname: 'Martes', bid: 'a', differs: true },
    ])
    expect(views).toEqual([])
    dialog.onDone()
  }
  expect(views).toEqual(['exlist'])
})

test('sessions are compared with the version that they last got, not with later ones', async () => {
  library.exercise('Rondo')
  library.session('Lunes', '', {}, { a: { xid: 'Rondo', text: 'Cómo se hace Rondo' } })
  const editor = await editExercise('Rondo')
  const saved = async (text: string) => {
    editor.change({ text })
    await editor.save()
    const { dialog } = editor.shown()
    if (dialog?.k !== 'sync') return undefined
    dialog.onDone()
    return { differs: dialog.items[0]!.sess[0]!.differs, send: dialog.onUpdated }
  }
  expect(await saved('Uno')).toMatchObject({ differs: false })
  const second = await saved('Uno.')
  expect(second).toMatchObject({ differs: false })
  // The session has this text: there is nothing to ask.
  expect(await saved('Cómo se hace Rondo')).toBeUndefined()
  second!.send()
  expect(await saved('Dos')).toMatchObject({ differs: false })
  // Only tells the editor that the session got "Dos". As its text is still the old one, it now differs.
  second!.send()
  expect(await saved('Tres')).toMatchObject({ differs: true })
})

test('undoing "Nuevo" brings the content back as an exercise of its own', async () => {
  library.exercise('Rondo')
  const editor = await editExercise('Rondo')
  editor.resetToNewExercise()
  expect(editor.isDirty()).toBe(false)
  editor.copy.history.controls.getState().undo()
  await editor.save()
  expect(await storedExercises()).toEqual([': Rondo', ': Rondo (2)'])
})

test('what undo brings back is not saved over the exercise that was made after "Nuevo"', async () => {
  library.exercise('Rondo')
  const editor = await editExercise('Rondo')
  editor.resetToNewExercise()
  await editor.rename('Salidas')
  const { id } = editor.shown()
  const { undo, redo } = editor.copy.history.controls.getState()
  undo()
  redo()
  expect([editor.shown().id, editor.isDirty()]).toEqual([id, false])
  undo()
  await editor.save()
  expect(await storedExercises()).toEqual([': Rondo', ': Rondo (2)', ': Salidas'])
})

test('leaving during a save first asks about the sessions that use the exercise', async () => {
  library.exercise('Rondo')
  library.session('Lunes', '', {}, { b: { xid: 'Rondo', name: 'Rondo' } })
  const editor = await editExercise('Rondo')
  editor.change({ text: 'Nuevo' })
  const saving = editor.save()
  editor.requestLeave()
  expect(editor.shown().dialog).toBeUndefined()
  await saving
  const { dialog } = editor.shown()
  expect([dialog?.k, views]).toEqual(['sync', []])
  if (dialog?.k === 'sync') dialog.onDone()
  expect(views).toEqual(['exlist'])
})

test('the question about the sessions waits for a dialog that was opened during the save', async () => {
  library.exercise('Rondo')
  library.session('Lunes', '', {}, { b: { xid: 'Rondo', name: 'Rondo' } })
  const editor = await editExercise('Rondo')
  editor.change({ text: 'Nuevo' })
  const saving = editor.save()
  editor.openDialog({ k: 'mats' })
  await wait(5000)
  expect(editor.shown()).toMatchObject({ saving: false, dialog: { k: 'mats' } })
  editor.cancelDialog()
  await saving
  expect(editor.shown().dialog?.k).toBe('sync')
})

test('after a change of minutes nobody is asked about the sessions: they keep their own', async () => {
  library.exercise('Rondo')
  library.session('Lunes', '', {}, { b: { xid: 'Rondo', name: 'Rondo' } })
  const editor = await editExercise('Rondo')
  editor.change({ dur: 25 })
  await editor.save()
  expect([editor.shown().dialog, library.read('exb/Rondo')?.dur]).toEqual([undefined, 25])
})

test('repeating a first save during which the page was killed makes no second exercise', async () => {
  const killed = await editExercise()
  killed.change({ text: 'Sin guardar' })
  killed.recovery.flush()
  // The next editor gets the snapshot from before the save, which the page had no time to delete.
  await recover('ex')
  await killed.rename('Rondo')
  killed.close()

  const editor = await editExercise()
  expect(editor.copy.get().text).toBe('Sin guardar')
  await editor.rename('Rondo')
  expect(await storedExercises()).toEqual([': Rondo'])
  await editor.save(true)
  expect(await storedExercises()).toEqual([': Rondo', ': Rondo (2)'])
})

test.each([
  ['keeps what another device has written since', {}, { gk: 3, dur: 25 }],
  ['of an earlier version of the app replaces the whole exercise', { former: undefined }, { gk: 0, dur: 25 }],
])('recovered work %s', async (_, kept, expected) => {
  library.exercise('Rondo')
  const killed = await editExercise('Rondo')
  killed.change({ dur: 25, img: 'data:image/png;base64,here' })
  killed.recovery.flush()
  killed.close()
  // The recovered picture replaces this one, and removes the board that belongs to it.
  const drawing = { img: 'data:image/png;base64,there', board: { v: 1, json: '{"items":[{}]}' } }
  library.write('exb/Rondo', { ...library.read('exb/Rondo'), ...drawing, gk: 3 })
  Object.assign(await recover('ex'), kept)
  const editor = await editExercise('Rondo')
  await editor.save()
  await wait()
  expect(library.read('exb/Rondo')).toMatchObject({ ...expected, img: 'data:image/png;base64,here' })
  expect(library.read('exb/Rondo')).not.toHaveProperty('board')
})

test('unsaved work becomes a new exercise once the server says that its exercise is gone', async () => {
  library.exercise('Rondo')
  const killed = await editExercise('Rondo')
  killed.change({ dur: 25 })
  killed.recovery.flush()
  killed.close()
  for (const path of ['ex', 'exb']) library.server.documents.delete(`${TREE}/${path}/Rondo`)

  await library.client.clear()
  await recover('ex')
  // As long as the server doesn't answer, the editor can't open: the exercise may still exist.
  const answer = library.server.rule({ path: `${TREE}/exb`, refuse: 'unavailable' })
  await Promise.all([expect(editExercise('Rondo')).rejects.toThrow(), wait(10_000)])
  answer()
  await recover('ex')
  const editor = await editExercise('Rondo')
  expect([editor.shown().id, editor.isDirty()]).toEqual(['', true])
  await editor.save()
  const [id] = library.ids('exb')
  expect(id).not.toBe('Rondo')
  expect(library.read(`exb/${id}`)).toMatchObject({ name: 'Rondo', dur: 25, text: 'Cómo se hace Rondo' })
})

test('saving brings back an exercise that another device has deleted meanwhile', async () => {
  library.exercise('Rondo')
  const editor = await editExercise('Rondo')
  editor.change({ dur: 25 })
  for (const path of ['ex', 'exb']) library.server.documents.delete(`${TREE}/${path}/Rondo`)
  await editor.save()
  await wait()
  expect(await storedExercises()).toEqual([': Rondo'])
  expect(library.read('exb/Rondo')).toMatchObject({ dur: 25, text: 'Cómo se hace Rondo' })
})

test('unsaved work survives the end of the page and a failed opening, until it is discarded', async () => {
  library.exercise('Rondo')
  const killed = await editExercise('Rondo')
  killed.change({ text: 'Sin guardar' })
  killed.recovery.flush()
  killed.close()

  await expect(editExercise('gone')).rejects.toThrow()
  await recover('ex')
  const editor = await editExercise('Rondo')
  expect(editor.copy.get().text).toBe('Sin guardar')
  editor.requestLeave()
  expect(editor.shown().dialog?.k).toBe('leave')
  editor.discardAndLeave()
  await wait(1000)
  expect(await snapshot('ex')).toBeUndefined()
})
