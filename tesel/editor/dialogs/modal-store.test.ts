import { beforeEach, expect, test } from 'vitest'
import * as modals from './modal-store.ts'
import { closeAllModals, closeModal, modalStore, openModal, toggleMenu, topModal } from './modal-store.ts'

const question = { text: '¿?', buttons: [], cls: '' }

beforeEach(closeAllModals)

test('closing a dialog removes it from the list and gives the value to whoever opened it', async () => {
  const first = openModal('confirm', question)
  const { id } = topModal()!
  const second = openModal('input', { title: '', value: '', okText: '', empty: null })
  expect(topModal()!.id).toBe(id + 1)

  closeModal(id, 'sí')
  expect(await first).toBe('sí')
  closeModal(id, 'otra vez')
  expect(modalStore.getState().list).toHaveLength(1)

  modals.closeTopModal()
  expect(await second).toBeUndefined()
  expect(modals.hasOpenModal()).toBe(false)
})

test('closing everything resolves each promise, the lowest first, and removes side sheets', async () => {
  const answered: string[] = []
  let onPage = true
  const sheet = { remove: () => (onPage = false) } as unknown as HTMLElement
  openModal('boards', { el: sheet }).then(() => answered.push('sheet'))
  openModal('confirm', question).then(value => answered.push(`question ${value}`))
  closeAllModals()
  expect(onPage).toBe(false)
  await Promise.resolve()
  expect(answered).toEqual(['sheet', 'question undefined'])
})

test('a menu button closes whichever menu is open', () => {
  const pressed = (['views', 'grids', 'grids'] as const).map(menu => {
    toggleMenu(menu)
    return modalStore.getState().menu
  })
  expect(pressed).toEqual(['views', null, 'grids'])
  modals.closeMenu()
  expect(modalStore.getState().menu).toBe(null)
})
