import type { Locator, Route } from '@playwright/test'
import { goBack } from '../history.ts'
import { expectToast } from '../toasts.ts'
import { swipeFrom } from '../touch.ts'
import {
  applyColour,
  button,
  expect,
  expectStored,
  field,
  goToView,
  openClub,
  phone,
  tab,
  test,
  writeClub,
} from './club-page.ts'

test.use(phone)

const respond = (route: Route, json: unknown, status = 200) =>
  route.fulfill({ status, json, headers: { 'access-control-allow-origin': '*' } })

/** Types a word as on a phone: at each letter, the keyboard sends the whole unfinished word again. */
async function composeIn(field: Locator, word: string) {
  await field.click()
  const keyboard = await field.page().context().newCDPSession(field.page())
  for (let end = 1; end <= word.length; end++) {
    const text = word.slice(0, end)
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end })
  }
}

test('the club’s identity saves by itself, and a new colour can be undone from another page', async ({
  page,
  planner,
  cloud,
}) => {
  const club = `${planner.martaTree}/opts/club`
  writeClub(cloud, planner)
  await planner.enter(page)
  await openClub(page)

  await test.step('what is typed is tidied and saved, and a social network can be removed', async () => {
    await composeIn(field(page, 'Siglas'), 'cdr')
    await field(page, 'Año de fundación').fill('a19545')
    await button(page, 'Añadir Instagram').click()
    await expect(field(page, 'Instagram')).toBeFocused()
    await page.keyboard.type('@robledal')
    await field(page, 'Instagram').blur()
    await expectToast(page, 'Guardado')
    await expectStored(cloud, club, { info: { sg: 'CDR', yr: '1954', ig: '@robledal' } })
    await button(page, 'Quitar Instagram').click()
    await expect(page.getByText('Pulsa una red para añadirla.')).toBeVisible()
  })

  const colourButton = button(page, 'Elegir otro color: Color principal')
  await test.step('the colour picker corrects what is typed, and Escape keeps the old colour', async () => {
    const hue = page.getByRole('slider', { name: 'Tono' })
    await colourButton.click()
    await expect(page.getByRole('slider', { name: 'Brillo' })).toBeFocused()
    await composeIn(field(page, 'HEX'), 'f0a')
    await field(page, 'Verde').fill('300')
    await hue.focus()
    await expect(field(page, 'HEX')).toHaveValue('#FFFFAA')
    await page.keyboard.press('End')
    await page.getByRole('dialog').getByRole('button', { name: '#FFFFFF' }).click()
    await expect(hue).toHaveAttribute('aria-valuenow', '360')
    await page.keyboard.press('Escape')
    await expect(colourButton).toBeFocused()
    await expect(colourButton).toHaveText('#C8102E')
  })

  await test.step('undoing a new colour from another page leads back to the club’s page', async () => {
    await colourButton.click()
    await applyColour(page, '0b5fa5')
    await expectStored(cloud, club, { club: { c1: '#0b5fa5' } })
    await goToView(page, 'Ejercicios')
    await button(page, 'Deshacer').click()
    await expect(tab(page, 'Identidad')).toHaveAttribute('aria-selected', 'true')
    await expectToast(page, 'Deshecho')
    await expectStored(cloud, club, { club: { c1: '#C8102E' } })
  })

  await test.step('going back to the app’s own logo and colours can be undone', async () => {
    await button(page, 'Usar el logo de VELMAR').click()
    await button(page, 'Aceptar').click()
    await expectStored(cloud, club, { club: null })
    await button(page, 'Deshacer').click()
    await expect(field(page, 'Nombre del club')).toHaveValue('C.D. Robledal')
  })
})

test('the stadium is found by its address, and a practice field always keeps a name', async ({
  page,
  planner,
  cloud,
  context,
  consoleErrors,
}) => {
  consoleErrors.ignore(/status of 500/)
  const club = `${planner.martaTree}/opts/club`
  const ground = {
    name: 'La Vega',
    street: 'Calle Mayor',
    housenumber: '3',
    city: 'Bilbao',
    postcode: '48001',
  }
  // Stand-ins for three services: suggestions of addresses, the map position of a typed address, and the map.
  const lookups: (string | null)[] = []
  // Without `lang`, the service answers in English to every browser that takes English, too.
  await context.route(/\/api\/\?lang=default&/, route =>
    route.request().url().includes('Mayor')
      ? respond(route, { features: [{ geometry: { coordinates: [-2.9494, 43.2641] }, properties: ground }] })
      : respond(route, {}, 500),
  )
  await context.route(/\/search\?/, route => {
    lookups.push(new URL(route.request().url()).searchParams.get('q'))
    return respond(route, [])
  })
  await context.route('**/export/embed.html*', route => route.fulfill({ contentType: 'text/html', body: '' }))
  writeClub(cloud, planner, { cp: [{ n: 'Campo 1', s: '', m: '', gk: false }] })
  await planner.enter(page)
  await openClub(page, 'Instalaciones')
  const stadium = button(page, 'Rellenar los datos del estadio')
  const map = page.getByTitle('Mapa del estadio')

  await test.step('choosing a suggested address fills in the other fields', async () => {
    await stadium.click()
    await composeIn(field(page, 'Dirección'), 'Mayor 3')
    await button(page, 'La Vega · Calle Mayor 3, Bilbao, 48001').click()
    await expect(field(page, 'Dirección')).toHaveValue('Calle Mayor 3')
    await expect(map).toHaveAttribute('src', /marker=43.264100,-2.949400$/)
    await field(page, 'Medidas (metros)').pressSequentially('10060')
    await button(page, 'Guardar estadio').click()
    await expectStored(cloud, club, { info: { en: 'La Vega', ec: 'Bilbao', em: '100 x 60' } })
    // Instead of opening a new window, the page shows its address in the title.
    await page.evaluate(() => {
      window.open = address => {
        document.title = String(address)
        return null
      }
    })
    await button(page, 'Abrir en Google Maps').click()
    await expect(page).toHaveTitle(/query=43.264100%2C-2.949400$/)
  })

  await test.step('a typed address is looked up once, and can be undone from another page', async () => {
    await stadium.click()
    await field(page, 'Código postal').pressSequentially('9')
    await button(page, 'Guardar estadio').click()
    await expect(page.getByText('No se ha encontrado esa dirección en el mapa.')).toBeVisible()
    await expect.poll(() => JSON.stringify(cloud.read(club))).not.toContain('43.26')
    await goToView(page, 'Ejercicios')
    await button(page, 'Deshacer').click()
    await expect(stadium).toContainText('Calle Mayor 3 · 48001 Bilbao')
    await expectStored(cloud, club, { info: { ep: '48001', el: '43.264100,-2.949400' } })
    expect(lookups).toHaveLength(1)
  })

  await test.step('headquarters can be typed by hand, even if the address search fails', async () => {
    await button(page, /Añadir sede/).click()
    await page.getByPlaceholder('Calle, número, ciudad').fill('Lezama')
    await expect(page.getByText('No se ha podido conectar con el buscador')).toBeVisible()
    await button(page, 'Guardar sede').click()
    await expectStored(cloud, club, { info: { sd: 'Lezama' } })
  })

  await test.step('clearing the name of a practice field doesn’t delete it', async () => {
    const rows = page.locator('.practice-field b')
    const outside = page.getByRole('heading', { name: 'Campos de entrenamiento' })
    await button(page, 'Editar campo').click()
    await field(page, 'Nombre').clear()
    await button(page, 'Guardar campo').click()
    await expectToast(page, '⚠ Escribe el nombre del campo')
    // A page that is about to close saves the club. What is unfinished in the open card isn't part of that.
    await page.evaluate(() => window.dispatchEvent(new Event('beforeunload')))
    await outside.click()
    await button(page, /Añadir campo/).click()
    await outside.click()
    await expect(rows).toHaveText(['Campo 1'])

    // Going back saves the card too, as a press outside does.
    await button(page, /Añadir campo/).click()
    await field(page, 'Nombre').fill('Anexo ')
    await goBack(page)
    await expectStored(cloud, club, { info: { cp: [{ n: 'Campo 1' }, { n: 'Anexo' }] } })
  })
})

test('on a small phone a tab and a card open at their top, and a double tap removes only one practice field', async ({
  page,
  planner,
  cloud,
}) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await page.emulateMedia({ reducedMotion: 'reduce' })
  writeClub(cloud, planner, { cp: ['Norte', 'Sur', 'Anexo'].map(n => ({ n })) })
  await planner.enter(page)
  await openClub(page)
  await button(page, 'Añadir LinkedIn').scrollIntoViewIfNeeded()
  await tab(page, 'Instalaciones').click()
  await expect(page.getByRole('heading', { name: 'Estadio y sede' })).toBeInViewport()

  await button(page, 'Quitar campo').first().dblclick({ delay: 100 })
  await expect(page.locator('.practice-field b')).toHaveText(['Sur', 'Anexo'])
  await button(page, 'Quitar campo').first().click()
  // This must not press the button of the next practice field.
  await page.keyboard.press('Space')
  await expect(page.locator('.practice-field b')).toHaveText(['Anexo'])
  await button(page, /Añadir campo/).click()
  await expect(field(page, 'Medidas (metros)')).toBeInViewport()

  await swipeFrom(page.getByText('Superficie', { exact: true }), -150)
  await expect(tab(page, 'Equipación')).toHaveAttribute('aria-selected', 'true')
})

test('the club’s page stays open when its changes cannot be saved', async ({ page, planner, cloud }) => {
  const alerts: string[] = []
  page.on('dialog', dialog => {
    alerts.push(dialog.message())
    void dialog.accept()
  })
  writeClub(cloud, planner)
  await planner.enter(page)
  await openClub(page, 'Organización')
  await button(page, 'Editar Cadete').click()
  await field(page, 'Nombre').clear()
  await goBack(page)
  await button(page, 'Guardar').click()
  await expect.poll(() => alerts).toEqual(['Escribe el nombre del equipo.'])

  await field(page, 'Nombre').fill('Cadete B')
  await goBack(page)
  await button(page, 'Guardar').click()
  await expect(tab(page, 'Organización')).toBeHidden()
  await expectStored(cloud, `${planner.martaTree}/opts/eqclub`, { eq: [{}, { n: 'Cadete B' }, {}] })
})

test('a coach can only read the club’s data; with club rights he can change them, but only for himself', async ({
  page,
  planner,
  cloud,
}) => {
  writeClub(cloud, planner, { sg: 'CDR' })
  await planner.enter(page, 'luis')
  await openClub(page)
  await expect(field(page, 'Siglas')).toBeDisabled()
  await button(page, 'Ayuda de este apartado').click()
  await expect(page.getByRole('note')).toContainText('Estos datos solo los cambia el administrador.')

  // The administrator gives the coach club rights.
  const path = `${planner.tree}/a_${planner.uid}_profiles`
  const { json } = cloud.read(path) as { json: string }
  cloud.write(path, { v: 2, json: json.replace('"role":"coach"', '"role":"coach","power":true') })
  await page.reload()
  await openClub(page)
  await field(page, 'Siglas').fill('YO')
  await field(page, 'Siglas').blur()
  await button(page, 'Cambiado por mí').click()
  await expect(page.getByRole('tooltip')).toContainText('Datos del club. Solo cambia para ti.')
  await button(page, 'Volver a lo del club').click()
  await expect(field(page, 'Siglas')).toHaveValue('CDR')
  await expect.poll(() => cloud.read(`${planner.luisTree}/opts/inst`)).toBeFalsy()
})
