import type { LocalCloud } from '../../cloud/server.ts'
import { expectAccessible } from '../accessibility.ts'
import { day, goToCalendar, TEAMS } from '../calendar/calendar.ts'
import { TODAY, writeGroups } from '../club/teams.ts'
import { addBlock, answer, leave, openItem, save, untilEditorShown } from '../editing/editor.ts'
import { boardItems, drawBoard, openBoard, pickSheet, untilFrameClosed } from '../editing/frames.ts'
import { goBack } from '../history.ts'
import { buttonOnTop, chooseFile, downloadBy } from '../library/backups.ts'
import { createFolder, folderNames, fromCardMenu, openFolder } from '../library/cards.ts'
import { card, goTo, openSettings } from '../library/stock.ts'
import { expect, type Page, phone, phoneSideways, test } from '../planner/planner.ts'

const THURSDAY = '2026-03-12'
const MESOCYCLE = '2ª vuelta'
const SESSION = 'Tiros y rechaces'
const EXERCISE = 'Tres conos'
/** Not compared: the time of a write, and `src`, in which an imported exercise keeps its session's old id. */
const NOT_CARRIED = ['velmarAt', 'src']

/** All that a profile's library holds, without empty texts. Names replace the ids, since an import may make new ones. */
function storedLibrary(cloud: LocalCloud, tree: string) {
  const docs = (collection: string) =>
    [...cloud.under(`${tree}/${collection}/`)].map(([path, data]) => ({
      ...data,
      id: path.slice(path.indexOf(`/${collection}/`) + collection.length + 2),
    })) as { id: string; name?: string }[]
  const { fold = {}, fmap } = (cloud.read(`${tree}/opts/lists`) ?? {}) as {
    fold?: Record<string, { id: string; name: string }[]>
    fmap?: object
  }
  const [sessions, exercises, folders] = [docs('saved'), docs('ex'), Object.values(fold).flat()]
  const days = docs('cal').map(({ id, ...place }) => place)
  let text = JSON.stringify({ sessions, exercises, bodies: docs('exb'), folders, days, fmap })
  // An id with a slash is that of a block, and begins with its session's id.
  for (const { id, name } of [...sessions, ...exercises, ...folders])
    if (!id.includes('/')) text = text.replaceAll(id, name!)
  return JSON.parse(text, (key, value) => {
    if (value === '' || NOT_CARRIED.includes(key)) return undefined
    return Array.isArray(value) && value[0]?.id ? value.toSorted((a, b) => a.id.localeCompare(b.id)) : value
  })
}

/** Turns a phone sideways while `draw` runs, as the board app asks coaches to do. */
async function sideways(page: Page, draw: () => Promise<void>): Promise<void> {
  const sizeBefore = page.viewportSize()!
  if (sizeBefore.width < sizeBefore.height) await page.setViewportSize(phoneSideways.viewport)
  await draw()
  await page.setViewportSize(sizeBefore)
}

async function openMesocycle(page: Page, list: 'Entrenamientos' | 'Ejercicios'): Promise<void> {
  await goTo(page, list)
  for (const folder of ['Juvenil', '2025-26', MESOCYCLE]) await openFolder(page, folder)
}

async function trash(page: Page, name: string): Promise<void> {
  await fromCardMenu(page, name, 'Eliminar')
  await page.getByRole('menuitem', { name: /^¿Seguro\?/ }).click()
  await expect(card(page, name)).toBeHidden()
}

for (const [device, options] of Object.entries({ phone, desktop: {} }))
  test.describe(`on a ${device}`, () => {
    test.use(options)

    test('an exported library can be imported again after a reset', async ({ page, planner, cloud }) => {
      const stored = () => storedLibrary(cloud, planner.luisTree)
      writeGroups(cloud, planner.luisTree, TEAMS.slice(0, 1))
      await page.clock.setSystemTime(TODAY)
      await planner.enter(page, 'luis')

      await test.step('a coach plans a day, with a board and a sheet', async () => {
        await createFolder(page, 'Ideas')
        await goToCalendar(page)
        await day(page, THURSDAY).getByRole('button', { name: '+ Añadir entrenamiento' }).click()
        await answer(page, 'Nuevo entrenamiento')
        await untilEditorShown(page)
        const shots = await addBlock(page, 'Parte principal', { name: EXERCISE, minutes: 25, text: 'Raso.' })
        await sideways(page, () => drawBoard(shots))
        await pickSheet(await addBlock(page, 'Preparación física', { minutes: 15 }))
        await save(page, SESSION)
        await leave(page)
        await expect(day(page, THURSDAY)).toContainText(SESSION)
        await expect.poll(stored).toMatchObject({
          exercises: { length: 2 },
          days: [{ tid: SESSION }],
          fmap: { [`tr:${SESSION}`]: MESOCYCLE, [`ex:${EXERCISE}`]: MESOCYCLE, 'ex:Sentadilla': MESOCYCLE },
        })
      })

      const file = await test.step('everything is exported', async () => {
        await openSettings(page, 'Copia de seguridad')
        await expectAccessible(page)
        await buttonOnTop(page, 'Exportar').click()
        await expectAccessible(page)
        await page.getByRole('tab', { name: 'Ejercicios 2/2' }).click()
        await expectAccessible(page)
        await buttonOnTop(page, 'Exportar (3)').click()
        await expectAccessible(page)
        const file = await downloadBy(page, 'Descargar')
        await page.getByText('Copia guardada: 1 entrenamientos y 2 ejercicios').waitFor()
        return file
      })
      const before = stored()

      await test.step('the profile is reset, and nothing is left', async () => {
        await openSettings(page, 'Mi perfil')
        await buttonOnTop(page, 'Reiniciar mi perfil').click()
        await expectAccessible(page)
        await buttonOnTop(page, 'Reiniciar').click()
        await buttonOnTop(page, 'Descargar copia y reiniciar').waitFor()
        await expectAccessible(page)
        await downloadBy(page, 'Descargar copia y reiniciar')
        await buttonOnTop(page, 'Sí, reiniciar').click()
        await expect(page.getByRole('dialog')).toBeHidden()
        await expect.poll(stored).toMatchObject({ sessions: [], exercises: [], bodies: [], days: [] })
        await page.getByText('Aún no tienes entrenamientos').waitFor()
        await expect(folderNames(page)).toHaveCount(0)
        await expectAccessible(page)
      })

      await test.step('the import brings back what there was', async () => {
        await openSettings(page, 'Copia de seguridad')
        await chooseFile(page, file)
        await expectAccessible(page)
        await buttonOnTop(page, 'Importar').click()
        await expect(page.getByRole('dialog')).toContainText('Importado: 1 entrenamientos y 2 ejercicios')
        await expectAccessible(page)
        await buttonOnTop(page, 'Aceptar').click()
        await expect.poll(stored).toEqual(before)
      })

      await test.step('the session is on its day and in its folder, and its board can be drawn on', async () => {
        await goToCalendar(page)
        await expect(day(page, THURSDAY)).toContainText(SESSION)
        await openMesocycle(page, 'Entrenamientos')
        await expectAccessible(page)
        await openItem(page, SESSION)
        await expect(page.getByAltText('Lámina del ejercicio')).toBeVisible()
        await sideways(page, async () => {
          await openBoard(buttonOnTop(page, 'Abrir la pizarra para editarla'))
          await expect(boardItems(page)).toHaveCount(4)
          await goBack(page)
          await untilFrameClosed(page)
        })
        await leave(page)
      })

      await test.step('restoring a session puts it back in its folder, but not on its day', async () => {
        await trash(page, SESSION)
        await openSettings(page, 'Papelera')
        await expect(page.locator('.trash-row')).toHaveText([/^Tiros y rechaces.*en 30 días/])
        await expectAccessible(page)
        await buttonOnTop(page, 'Restaurar').click()
        await page.getByText('La papelera está vacía.').waitFor()
        await expectAccessible(page)
        await expect.poll(stored).toMatchObject({ sessions: before.sessions, fmap: before.fmap, days: [] })
      })

      await test.step('emptying the trash deletes an exercise for good, but not from the session', async () => {
        await openMesocycle(page, 'Ejercicios')
        await trash(page, EXERCISE)
        await openSettings(page, 'Papelera')
        await buttonOnTop(page, 'Vaciar papelera').dblclick()
        await page.getByText('La papelera está vacía.').waitFor()
        const left = [{ name: 'Sentadilla' }]
        await expect.poll(stored).toMatchObject({ exercises: left, bodies: left, sessions: { length: 3 } })
      })
    })
  })
