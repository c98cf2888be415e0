import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { session } from '../../model/session.ts'
import type { BoardProfile } from '../../model/types.ts'
import { backupAgeText, crestInitials, isBackupOld, settingsSummary } from './summaries.ts'

const now = new Date(2025, 2, 12, 9).getTime()
const days = (count: number) => ({ lastBackup: now - count * 86_400_000 })
const initial = { ...session.profile }

beforeEach(() => {
  vi.useFakeTimers({ now })
  session.profile = { ...initial }
})
afterEach(() => vi.useRealTimers())

test.each<[Partial<BoardProfile>, string, string]>([
  [
    {},
    'Área · sin cuadrícula · flechas numeradas',
    'Campo verde · cabecera · leyenda abajo a la izquierda · con medidas',
  ],
  [
    {
      defView: 'libre',
      defGrid: 2,
      autoNum: false,
      exportBg: 'light',
      exportHeader: false,
      exportLegPos: 'below',
    },
    'Sin líneas · cuadrícula 2 m · flechas sin número',
    'Fondo claro · sin cabecera · leyenda debajo · con medidas',
  ],
  [
    { defView: 'completo', exportLegend: false, exportMeasures: false },
    'Área · sin cuadrícula · flechas numeradas',
    'Campo verde · cabecera · sin leyenda · sin medidas',
  ],
])('the menu sums up the settings %j', (choices, board, pictures) => {
  Object.assign(session.profile, choices)
  expect([settingsSummary.pizarra(), settingsSummary.export()]).toEqual([board, pictures])
})

test.each<[Partial<BoardProfile>, string, boolean]>([
  [{}, 'nunca', true],
  [days(0.9), 'hoy', false],
  [days(1.9), 'ayer', false],
  [days(13), 'hace 13 días', false],
  [days(15), 'hace 15 días', true],
  [days(40), '31/1/2025', true],
])('with %j, the last backup was made "%s"', (profile, age, isOld) => {
  Object.assign(session.profile, profile)
  expect([backupAgeText(), isBackupOld()]).toEqual([age, isOld])
})

test.each([
  [{ name: 'íñigo  álvarez ruiz' }, 'ÍÁR'],
  [{ name: 'Marta', club: ' C.D. Robledal -Cadete A 2 ' }, 'CRA'],
  [{ name: ' -x ' }, ''],
])('%j has the initials "%s"', (profile, initials) => {
  Object.assign(session.profile, profile)
  expect(crestInitials()).toBe(initials)
})
