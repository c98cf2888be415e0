import { beforeEach, expect, test, vi } from 'vitest'
import { closeAllModals, type ModalEntry, topModal } from '../../editor/dialogs/modal-store.ts'
import { appVersion, checkVersionNews } from './version-news.ts'
import { versionNotes } from './version-notes.ts'

const stored = new Map<string, string>()
vi.stubGlobal('localStorage', {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, text: string) => stored.set(key, text),
})

beforeEach(() => {
  stored.clear()
  closeAllModals()
})

test.each([
  ['a new device', undefined, false],
  ['the same version', appVersion, false],
  ['the version before', '1.1.10', true],
  ['an older one', '1.1.9', true],
])('what is new is shown once, and only after an update: %s', (_, seen, hasNews) => {
  if (seen) stored.set('velmar-tesel-ver', seen)
  checkVersionNews()
  const shown = (topModal() as ModalEntry<'news'> | undefined)?.props
  expect(shown).toEqual(hasNews ? { ver: appVersion, items: versionNotes[0]!.items } : undefined)

  closeAllModals()
  checkVersionNews()
  expect(topModal()).toBeUndefined()
})
