import { expect, test } from 'vitest'
import {
  backupBlob,
  backupFileName,
  defaultBackupName,
  distinctBackupNames,
  itemFileName,
  packEntry,
  readBackup,
} from './backup-file.ts'

const EMPTY = { app: 'VELMAR Norba', trainings: [], exercises: [] }
const NO_BACKUP = 'Ese archivo no es una copia de VELMAR Norba.'
const OTHER_VERSION = 'Esta copia es de una versión de VELMAR Norba que esta app no entiende.'

test.each([
  ['{', NO_BACKUP],
  ['null', NO_BACKUP],
  [JSON.stringify({ ...EMPTY, app: 'Otra' }), NO_BACKUP],
  [JSON.stringify({ ...EMPTY, kind: 'board' }), NO_BACKUP],
  [JSON.stringify({ ...EMPTY, exercises: {} }), NO_BACKUP],
  [JSON.stringify({ ...EMPTY, v: 2 }), OTHER_VERSION],
  [JSON.stringify({ ...EMPTY, v: '1' }), OTHER_VERSION],
])('%s is refused', async (text, message) => {
  await expect(readBackup(new Blob([text]))).rejects.toThrow(message)
})

test('what makes no sense in a backup is left out or emptied', async () => {
  const file = {
    ...EMPTY,
    trainings: [null, 'x', { id: 't', blocks: [7, { id: 'b' }] }],
    exercises: [[], { id: 'x', ex: { name: 'Sin cuerpo' } }],
    lists: 'x',
    teams: [{ id: 'q1', n: 'Juvenil', of: 'c1' }, 7],
    folders: { tr: [{ items: [] }, { name: 'A', auto: 'root', team: 'Juvenil', col: 'red' }], ex: 4 },
  }
  expect(await readBackup(new Blob([JSON.stringify(file)]))).toEqual({
    profile: '',
    trainings: [{ id: 't', meta: {}, blocks: [] }],
    exercises: [],
    lists: {},
    teams: [
      { id: 'q1', n: 'Juvenil', of: 'c1' },
      { id: '', n: '' },
    ],
    folders: { tr: [{ name: 'A', items: [], path: [] }], ex: [] },
  })
})

test('a backup packed entry by entry has the same bytes as one written in one piece', async () => {
  const trainings = ['t1', 't2'].map(id => ({ id, meta: { name: '"Ñ" ⚽' }, blocks: [] }))
  const rest = { lists: { cats: ['Manos'] }, teams: [], folders: { tr: [], ex: [] } }
  const blob = backupBlob({ profile: 'Ana', trainings: trainings.map(packEntry), exercises: [], ...rest }, 5)
  const head = { app: 'VELMAR Norba', kind: 'backup', v: 1, at: 5, profile: 'Ana' }
  expect(await blob.text()).toBe(JSON.stringify({ ...head, trainings, exercises: [], ...rest }))
})

const AT = Date.parse('2026-03-05T23:30')

test.each([
  [backupFileName('a/:b\\c.JSON'), 'a_b_c.json'],
  [backupFileName('  '), 'VELMAR_copia.json'],
  [itemFileName('1/2 a\\b '), '1_2 a\\b.json'],
  [defaultBackupName('José  Mª', AT), 'VELMAR_copia_José_M__2026-03-05'],
  [defaultBackupName('', AT), 'VELMAR_copia_perfil_2026-03-05'],
])('file names are made safe: %s', (name, expected) => {
  expect(name).toBe(expected)
})

test('profiles whose backups would have the same file name are numbered', () => {
  expect(distinctBackupNames(['Ana G', 'Ana.G', 'ana g'], AT)).toEqual([
    'VELMAR_copia_Ana_G_2026-03-05',
    'VELMAR_copia_Ana_G_2026-03-05 (2)',
    'VELMAR_copia_ana_g_2026-03-05 (3)',
  ])
})
