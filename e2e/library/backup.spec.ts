import { standInForShell } from '../native-shell.ts'
import { expect, phone, test } from '../planner/planner.ts'
import { standInForShareSheet } from '../share-sheet.ts'
import { expectToast } from '../toasts.ts'
import { buttonOnTop, chooseFile, downloadBy } from './backups.ts'
import { folderCard, goTo, listedNames, openSettings, stock } from './stock.ts'

test.use(phone)

async function fill(...where: Parameters<typeof stock>): Promise<void> {
  const library = await stock(...where)
  library.session('a', 'Saques', { total: 60, tag: 'Base', ccol: '#1565C0' }, [{ name: 'Volea', xid: 'x' }])
  library.session('b', 'Blocajes', {}, [{ name: 'Raso' }])
  library.place('a', '2026-03-05', '')
  library.exercise('x', 'Volea', { cats: ['Bajo palos'], mats: ['Conos', 'Balón'] })
  library.exercise('y', 'Carrera', { type: 'calentamiento' })
  library.folders({ tr: [{ id: 'plan', name: 'Plan' }] }, { 'tr:a': 'plan' })
}

test('the coach exports a selection, and imports it again', async ({ page, planner, cloud }) => {
  await fill(page, cloud, planner.luisTree)
  await planner.enter(page, 'luis')
  await openSettings(page, 'Copia de seguridad')
  await buttonOnTop(page, 'Exportar').click()
  await expect(buttonOnTop(page, 'Exportar (4)')).toBeVisible()
  await expect(buttonOnTop(page, 'Elegir archivo…')).toBeHidden()

  await page.getByRole('searchbox').fill('05/03/2026')
  await expect(page.locator('.backup-card')).toHaveText([/Saques/])
  await page.getByRole('searchbox').fill('bloca')
  await expect(page.locator('.backup-card')).toHaveText([/Blocajes/])
  await buttonOnTop(page, 'Vista previa').click()
  await page.getByRole('dialog').getByText('Raso').waitFor()
  await page.keyboard.press('Escape')
  await page.getByText('Blocajes').click()
  await page.getByRole('searchbox').fill('')
  await page.getByRole('tab', { name: 'Ejercicios 2/2' }).click()
  await page.getByText('Seleccionar todo').click()
  await buttonOnTop(page, 'Exportar (1)').click()
  await page.getByLabel('Nombre del archivo').fill('mi/copia')
  const file = await downloadBy(page, 'Descargar')
  expect(file.name).toBe('mi_copia.json')
  await page.getByText('Copia guardada: 1 entrenamientos y 1 ejercicios · 1 carpetas.').waitFor()

  await chooseFile(page, { name: 'notas.json', buffer: Buffer.from('hola') })
  await expect(page.getByRole('alert')).toHaveText('Ese archivo no es una copia de VELMAR Norba.')
  await chooseFile(page, file)
  await page.getByText('1 entrenamientos · 1 ejercicios · 1 carpetas · de «Luis Vega»').waitFor()
  await buttonOnTop(page, 'Importar').click()
  await expect(page.getByRole('dialog')).toContainText(
    'Importado: 0 entrenamientos y 0 ejercicios · 2 ya estaban.',
  )
  await buttonOnTop(page, 'Aceptar').click()

  // The same backup with other texts: the import asks what to do with what already exists.
  const content = JSON.parse(file.buffer.toString())
  const [[session], [exercise]] = [content.trainings, content.exercises]
  session.blocks[0].data.text = exercise.exb.text = 'Como era antes'
  const older = { ...file, buffer: Buffer.from(JSON.stringify(content)) }
  await chooseFile(page, older)
  await buttonOnTop(page, 'Importar').click()
  await page.getByRole('heading', { name: 'Ya existe «Volea»' }).waitFor()
  await page.getByText('Aplicar a todos los demás').click()
  await page.keyboard.press('Escape')
  await buttonOnTop(page, 'Saltar').click()
  await expect(page.getByRole('dialog')).toContainText(
    'Importado: 0 entrenamientos y 0 ejercicios · 2 omitidos.',
  )
  await buttonOnTop(page, 'Aceptar').click()

  await chooseFile(page, older)
  await buttonOnTop(page, 'Importar').click()
  // A double tap answers one question only.
  await buttonOnTop(page, 'Reemplazar el existente').dblclick()
  await page.getByRole('heading', { name: 'Ya existe «Saques»' }).waitFor()
  await expect(page.getByRole('dialog')).toContainText(
    'Este perfil ya tiene un entrenamiento con ese nombre. ¿Qué hago con el del archivo?',
  )
  await buttonOnTop(page, 'Conservar ambos').click()
  await buttonOnTop(page, 'Aceptar').click()
  await goTo(page, 'Entrenamientos')
  await folderCard(page, 'Plan').getByRole('button', { name: 'Plan', exact: true }).click()
  await expect(listedNames(page)).toHaveCount(2)
  await expect(listedNames(page).getByText('Saques (2)')).toBeVisible()
  // The imported session is on the same day as the one that was there.
  expect(cloud.under(`${planner.luisTree}/cal`).size).toBe(2)
})

test('an import that a phone sends late does not undo what was changed on another device meanwhile', async ({
  planner,
  cloud,
  newDevice,
}) => {
  const session = {
    id: 't1',
    meta: { name: 'Saques', savedAt: 1, cal: [{ date: '2026-03-05', team: '' }] },
    blocks: [{ id: 'b1', data: { name: 'Volea' } }],
  }
  const content = { app: 'VELMAR Norba', trainings: [session], exercises: [] }
  const file = { name: 'copia.json', buffer: Buffer.from(JSON.stringify(content)) }
  const [mobile, laptop] = [await newDevice(phone), await newDevice()]
  // The phone can't send its writes while these requests fail.
  const writeRequests = /Write\/channel/
  for (const page of [mobile, laptop]) {
    await planner.enter(page, 'luis')
    await openSettings(page, 'Copia de seguridad')
    if (page === mobile) await page.context().route(writeRequests, route => route.abort())
    await chooseFile(page, file)
    await buttonOnTop(page, 'Importar').click()
    await expect(page.getByRole('dialog')).toContainText('Importado: 1 entrenamientos')
    if (page === mobile) await page.close()
  }
  const path = `${planner.luisTree}/saved/t1`
  await expect.poll(() => cloud.read(path)).toBeDefined()
  cloud.write(path, { ...cloud.read(path), name: 'Saques con lluvia', savedAt: 2 })

  await mobile.context().unroute(writeRequests)
  const reopened = await mobile.context().newPage()
  await reopened.goto('')
  await expect(listedNames(reopened)).toHaveText(['Saques con lluvia'], { timeout: 30_000 })
  expect(cloud.read(path)?.name).toBe('Saques con lluvia')
  expect(cloud.under(`${planner.luisTree}/cal`).size).toBe(1)
})

test('a profile is reset only once its backup is saved', async ({ page, planner, cloud, consoleErrors }) => {
  consoleErrors.ignore(/Failed to load resource|Firestore/)
  await fill(page, cloud, planner.luisTree)
  await planner.enter(page, 'luis')
  await openSettings(page, 'Mi perfil')
  await buttonOnTop(page, 'Reiniciar mi perfil').click()
  const setOnline = (value: boolean) =>
    page.evaluate(
      value => void Object.defineProperty(navigator, 'onLine', { configurable: true, value }),
      value,
    )

  await setOnline(false)
  await buttonOnTop(page, 'Reiniciar').click()
  await page.getByText('No se pudo guardar la copia. No se ha reiniciado nada.').waitFor()
  await setOnline(true)
  await buttonOnTop(page, 'Reintentar').click()
  await expect(page.getByRole('dialog')).toContainText(
    'Se guardará una copia de: Luis Vega (2 entrenamientos, 2 ejercicios). Después se reiniciará.',
  )
  await buttonOnTop(page, 'Volver').click()
  await expect(page.getByRole('heading', { name: '¿Reiniciar mi perfil?' })).toBeVisible()
  expect(cloud.read(`${planner.luisTree}/saved/a`)).toBeDefined()

  await buttonOnTop(page, 'Reiniciar').click()
  let file = await downloadBy(page, 'Descargar copia y reiniciar')
  expect(file.name).toMatch(/^VELMAR_copia_Luis_Vega_[\d-]{10}\.json$/)
  // The app can't know whether the browser has kept the file, so it asks the coach.
  await expect(page.getByRole('dialog')).toContainText(
    `Mira en tus descargas si está «${file.name}». Después no habrá otra copia.`,
  )
  await buttonOnTop(page, 'No, volver').click()
  await downloadBy(page, 'Descargar copia y reiniciar')
  // Another device saves a session meanwhile.
  cloud.write(`${planner.luisTree}/saved/new`, { name: 'Penaltis', count: 1, savedAt: Date.now() })
  cloud.write(`${planner.luisTree}/saved/new/blocks/b`, { name: 'Penaltis', ord: 0 })
  await page.waitForTimeout(2000)
  await buttonOnTop(page, 'Sí, reiniciar').click()
  await expectToast(page, '⚠ Se ha guardado algo nuevo desde la copia: descárgala otra vez.')
  file = await downloadBy(page, 'Descargar copia y reiniciar')
  expect(cloud.read(`${planner.luisTree}/saved/a`)).toBeDefined()
  await buttonOnTop(page, 'Sí, reiniciar').click()
  await expect.poll(() => cloud.under(`${planner.luisTree}/saved`).size).toBe(0)
  await expect(page.getByRole('dialog')).toBeHidden()

  await openSettings(page, 'Copia de seguridad')
  await page.getByText('No hay nada que exportar aquí.').waitFor()
  await chooseFile(page, file)
  await buttonOnTop(page, 'Importar').click()
  await expect(page.getByRole('dialog')).toContainText(
    'Importado: 3 entrenamientos y 2 ejercicios · 1 carpetas nuevas.',
  )
})

test('in the native app, a backup fails if sharing is cancelled or the file is too large', async ({
  page,
  planner,
  cloud,
}) => {
  await standInForShell(page)
  await fill(page, cloud, planner.luisTree)
  await planner.enter(page, 'luis')
  await page.evaluate(() => Object.assign(shell.refusals, { 'Galeria compartir': 'Share canceled' }))
  await openSettings(page, 'Copia de seguridad')
  await buttonOnTop(page, 'Exportar').click()
  await buttonOnTop(page, 'Exportar (4)').click()
  await buttonOnTop(page, 'Descargar').click()
  await expect(buttonOnTop(page, 'Elegir archivo…')).toBeVisible()
  await expect(page.getByText(/Copia guardada|No se pudo/)).toBeHidden()

  await openSettings(page, 'Mi perfil')
  await buttonOnTop(page, 'Reiniciar mi perfil').click()
  await buttonOnTop(page, 'Reiniciar').click()
  await buttonOnTop(page, 'Descargar copia y reiniciar').click()
  await page.getByText('No se pudo guardar la copia. No se ha reiniciado nada.').waitFor()
  await buttonOnTop(page, 'Volver').click()

  // Pretends that the backup is large: a real one would make the test slow.
  await page.evaluate(() => Object.defineProperty(Blob.prototype, 'size', { get: () => 500_000_000 }))
  await buttonOnTop(page, 'Reiniciar').click()
  await buttonOnTop(page, 'Descargar copia y reiniciar').click()
  await page.getByText('Hazla antes en partes en Configuración > Copia de seguridad').waitFor()
  await buttonOnTop(page, 'Volver').click()
  expect(cloud.read(`${planner.luisTree}/saved/a`)).toBeDefined()
  await page.keyboard.press('Escape')
  await openSettings(page, 'Copia de seguridad')
  await buttonOnTop(page, 'Exportar').click()
  await page.getByText('Blocajes').click()
  await buttonOnTop(page, 'Exportar (3)').click()
  await buttonOnTop(page, 'Descargar').click()
  await page.getByText('Elige menos cosas, o hazla desde un navegador.').waitFor()
  await buttonOnTop(page, 'Cancelar').click()
  await expect(buttonOnTop(page, 'Exportar (3)')).toBeVisible()
  expect(await page.evaluate(() => shell.calls.filter(call => call.includes('compartir')))).toHaveLength(2)
})

test('on an iPhone’s home screen a backup is shared, by another press if making it took long', async ({
  page,
  planner,
  cloud,
}) => {
  await standInForShareSheet(page)
  await page.addInitScript(() => Object.assign(navigator, { standalone: true }))
  await fill(page, cloud, planner.luisTree)
  await planner.enter(page, 'luis')
  await openSettings(page, 'Copia de seguridad')
  await buttonOnTop(page, 'Exportar').click()
  await buttonOnTop(page, 'Exportar (4)').click()
  // When the file is ready, the browser no longer accepts the first press.
  await buttonOnTop(page, 'Descargar').click()
  await buttonOnTop(page, 'Descargar').click()
  await page.getByText('Copia guardada: 2 entrenamientos').waitFor()
  await expect(page).toHaveTitle(/^VELMAR_copia_Luis_Vega.*json$/)
})

test('deleting all profiles first saves the data of each in a file', async ({ page, planner, cloud }) => {
  for (const tree of [planner.martaTree, planner.luisTree]) await fill(page, cloud, tree)
  await planner.enter(page)
  await openSettings(page, 'Gestión de Usuarios')
  await buttonOnTop(page, 'Marta Ruiz Administrador').click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /Eliminar/ })
    .click()
  await page.getByRole('radio', { name: 'Reiniciar del todo' }).click()
  await buttonOnTop(page, 'Continuar').click()
  await buttonOnTop(page, 'Confirmar y eliminar').click()
  await page.getByText('Se descargará un archivo por perfil').waitFor()
  const names: string[] = []
  page.on('download', file => names.push(file.suggestedFilename().replace(/_[\d-]{10}/, '')))
  await buttonOnTop(page, 'Descargar copia y eliminar').click()
  await buttonOnTop(page, 'Sí, eliminar').click()
  await page.getByText('Crea tu perfil de administrador').waitFor()
  await expect.poll(() => names).toEqual(['VELMAR_copia_Marta_Ruiz.json', 'VELMAR_copia_Luis_Vega.json'])
})
