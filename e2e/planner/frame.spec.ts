import { button } from '../controls.ts'
import { goBack } from '../history.ts'
import {
  expect,
  fromProfileMenu,
  holdRequests,
  type Page,
  type Planner,
  phone,
  test,
  untilPlannerShown,
} from './planner.ts'

const title = (page: Page, name: string) => page.getByRole('main').getByRole('heading', { name, level: 2 })

function writeFolders({ martaTree }: Planner, write: (path: string, data: Record<string, unknown>) => void) {
  const season = { id: 'f2', name: '2025-26', parent: 'f1' }
  write(`${martaTree}/opts/lists`, {
    fold: { tr: [{ id: 'f1', name: 'Juvenil A' }, season], ex: [{ id: 'x1', name: 'Balón parado' }] },
    fmap: {},
  })
}

test('on a desktop, a coach uses the navigation column and its folders, goes back, and sorts a list', async ({
  page,
  planner,
  cloud,
}) => {
  writeFolders(planner, cloud.write)
  await planner.enter(page)
  const entry = (name: string) => page.getByRole('navigation').getByRole('button', { name, exact: true })
  const folder = page.getByRole('navigation').locator('.nav-row.on')

  await test.step('the column closes, and is open again after a reload', async () => {
    await button(page, 'Ocultar el menú').click()
    await expect(button(page, 'Mostrar el menú')).toHaveAttribute('aria-expanded', 'false')
    expect(await page.evaluate(() => localStorage.getItem('velmar-navmin'))).toBe('1')
    await page.reload()
    await expect(button(page, 'Ocultar el menú')).toBeVisible()
    await untilPlannerShown(page)
  })

  await test.step('a double click on an entry unfolds its folders, a single one opens it', async () => {
    await entry('Ejercicios').dblclick()
    await expect(entry('Balón parado')).toBeVisible()
    // Longer than the planner waits for a second click before it opens the entry.
    await page.waitForTimeout(400)
    await expect(title(page, 'Entrenamientos')).toBeVisible()
    await entry('Ejercicios').click()
    await expect(title(page, 'Ejercicios')).toBeVisible()
    // Without teams the calendar has nothing to unfold, so a double click opens it, too.
    await entry('Calendario').dblclick()
    await expect(title(page, 'Calendario')).toBeVisible()
  })

  await test.step('back leads out of a folder step by step, and then to the first view', async () => {
    await entry('Entrenamientos').click()
    await entry('Juvenil A').dblclick()
    await entry('2025-26').click()
    await expect(folder).toHaveText('2025-26')
    await goBack(page)
    await expect(folder).toHaveText('Juvenil A')
    await page.keyboard.press('Escape')
    await expect(folder).toHaveCount(0)
    await entry('Favoritos').click()
    await expect(title(page, 'Favoritos')).toBeVisible()
    await goBack(page)
    await expect(title(page, 'Entrenamientos')).toBeVisible()
  })

  await test.step("a list's order is back after a look at somebody else's data, and a double tap resets it", async () => {
    const byName = page.getByRole('menuitemradio', { name: 'Nombre' })
    const openOrder = async () => {
      await button(page, 'Ordenar').click()
      await byName.waitFor()
    }
    await openOrder()
    await byName.click()
    await page.keyboard.press('Escape')
    await fromProfileMenu(page, 'Ver datos de Luis Vega')
    await expect(page.getByText('Viendo y editando a Luis Vega')).toBeVisible()
    await openOrder()
    await expect(byName).not.toBeChecked()
    await page.keyboard.press('Escape')
    await fromProfileMenu(page, 'Volver')
    await expect(page.getByText('Viendo y editando a Luis Vega')).toBeHidden()
    await openOrder()
    await expect(byName).toBeChecked()
    await page.keyboard.press('Escape')
    await page.waitForTimeout(400)
    await button(page, 'Ordenar').dblclick()
    await expect(button(page, 'Ordenar')).not.toHaveClass(/\bon\b/)

    // The second tap of a slow double tap hits the backdrop of the menu, which is open by then.
    await openOrder()
    await byName.click()
    await page.keyboard.press('Escape')
    await page.evaluate(async () => {
      // The clock stands still: the second tap comes in time, however long the menu takes to open.
      const { now } = Date
      const start = now()
      Date.now = () => start
      const tap = (selector: string, detail: number) =>
        document.querySelector(selector)!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }))
      tap('[title=Ordenar]', 1)
      while (!document.querySelector('.srtbg')) await new Promise(requestAnimationFrame)
      tap('.srtbg', 2)
      Date.now = now
    })
    await expect(button(page, 'Ordenar')).not.toHaveClass(/\bon\b/)
  })

  await test.step('a page that is opened with the keyboard gets the focus', async () => {
    await entry('Configuración').click()
    await button(page, /^Ajustes App/).press('Enter')
    await expect(page.getByRole('main', { name: 'Ajustes App' })).toBeFocused()
    await page.keyboard.press('Tab')
    await expect(button(page, '‹ Configuración')).toBeFocused()
  })
})

test.describe('on a phone', () => {
  test.use(phone)

  test('a coach searches, changes settings and reports a problem', async ({
    page,
    planner,
    cloud,
    context,
  }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    await planner.enter(page)
    const search = page.getByRole('searchbox', { name: 'Buscar' })
    const sections = page.getByRole('main').locator('.kset b')

    await test.step('the lists take over the search of the favourites; calendar and settings start without one', async () => {
      await search.fill('salida')
      await button(page, 'Favoritos').tap()
      await search.fill('blocaje')
      await button(page, 'Ejercicios').tap()
      await expect(search).toHaveValue('blocaje')
      await button(page, 'Calendario').tap()
      await search.fill('hoy')
      await button(page, 'Configuración').tap()
      await expect(search).toHaveValue('')
      await expect(sections).toHaveCount(7)
      await search.fill('DÍAS')
      await expect(sections).toHaveText(['Papelera'])
      await expect(page.locator('mark')).toHaveText('días')
      await button(page, 'Calendario').tap()
      await expect(search).toHaveValue('')
    })

    await test.step('settings apply at once and are stored with the profile', async () => {
      await button(page, 'Configuración').tap()
      await button(page, /^Ajustes App/).tap()
      await page.getByRole('radio', { name: 'Oscuro' }).tap()
      await expect(page.locator(':root')).toHaveAttribute('data-theme', 'dark')
      await page.getByRole('radiogroup', { name: 'Orden de Ejercicios' }).getByText('Duración').tap()
      await page.getByRole('radio', { name: '↓ Descendente' }).tap()
      await page
        .getByRole('radiogroup', { name: 'Orden de Entrenamientos' })
        .getByText('Última modificación')
        .tap()
      await page.getByRole('switch', { name: 'Corrector automático' }).tap()
      await expect(page.getByText('Escribes')).toBeHidden()
      await page.getByLabel('Duración por defecto de cada bloque').fill('200')
      const stored = () => {
        const { json } = cloud.read(`${planner.tree}/a_${planner.uid}_profiles`) as { json: string }
        return JSON.parse(json).list[0]
      }
      const prefs = { str: { k: 'mod', d: 'desc' }, sex: { k: 'dur', d: 'desc' }, corr: 'off', dur: '200' }
      await expect.poll(stored).toMatchObject({ theme: 'dark', prefs })
      await page.getByLabel('Duración por defecto de cada bloque').fill('')
      await expect.poll(async () => 'dur' in stored().prefs).toBe(false)
    })

    await test.step('a message that reports a problem can be copied', async () => {
      await button(page, '‹ Configuración').tap()
      await button(page, /^Ayuda y tutoriales/).tap()
      await page.getByLabel('Descripción del fallo o sugerencia').fill(' No abre ')
      await button(page, 'Copiar el mensaje').tap()
      await expect(page.getByText('Mensaje copiado.')).toBeVisible()
      expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(
        /^No abre\n\n— Datos técnicos —\nVersión de la app: .+\nClub: —\nRol: Administrador\nPantalla: sethelp\n/,
      )
    })
  })

  test('while one page is late or broken, the others can still be opened', async ({
    page,
    planner,
    consoleErrors,
  }) => {
    const arrive = await holdRequests(page, /my-profile.*\.js/)
    const broken = 'export function UsersPage() { throw new Error("broken") }'
    await page.route(/users-page.*\.js/, route =>
      route.fulfill({ contentType: 'text/javascript', body: broken }),
    )
    consoleErrors.ignore(/broken/)
    await planner.enter(page)
    await button(page, 'Configuración').tap()
    await button(page, /^Mi perfil/).tap()
    await expect(title(page, 'Mi perfil')).toBeVisible()
    await expect(page.getByRole('status', { name: 'Cargando' })).toBeVisible()
    await button(page, 'Ejercicios').tap()
    await expect(title(page, 'Ejercicios')).toBeVisible()
    await goBack(page)
    await button(page, 'Configuración').tap()
    await button(page, /^Mi perfil/).tap()
    arrive()
    await expect(page.getByLabel('Nombre', { exact: true })).toBeVisible()

    await button(page, 'Configuración').tap()
    await button(page, /^Gestión de Usuarios/).tap()
    await expect(page.getByRole('alert')).toContainText('Algo ha fallado en esta pantalla.')
    await button(page, 'Ejercicios').tap()
    await expect(title(page, 'Ejercicios')).toBeVisible()
  })

  test('on a tablet the navigation column lies over the page; a guest can only read', async ({
    page,
    planner,
    cloud,
  }) => {
    await page.setViewportSize({ width: 1024, height: 768 })
    writeFolders(planner, cloud.write)
    await planner.enter(page)

    await test.step('the column closes once something is chosen', async () => {
      const open = button(page, 'Mostrar el menú')
      await open.tap()
      await button(page, 'Entrenamientos').tap()
      await page
        .getByRole('navigation')
        .getByRole('button', { name: /^Juvenil A/ })
        .tap()
      await expect(open).toBeVisible()
      await open.tap()
      await button(page, 'Favoritos').tap()
      await expect(title(page, 'Favoritos')).toBeVisible()
      await expect(open).toBeVisible()
      await open.tap()
      await page.locator('.knbk').tap({ position: { x: 800, y: 300 } })
      await expect(button(page, 'Ocultar el menú')).toHaveCount(0)
    })

    await test.step('a guest sees the data of others, and only her own settings', async () => {
      await page.setViewportSize(phone.viewport)
      await fromProfileMenu(page, 'Entrar como Ana Gil')
      await page.keyboard.type('0042')
      await untilPlannerShown(page)
      await expect(page.getByText('Solo lectura · fichas de Luis Vega')).toBeVisible()
      await button(page, 'Configuración').tap()
      await expect(page.getByRole('main').locator('.kset b')).toHaveText([
        'Mi perfil',
        'Ajustes App',
        'Ayuda y tutoriales',
      ])
      await page.getByRole('searchbox', { name: 'Buscar' }).fill('club')
      await expect(page.getByText('Ningún apartado coincide con la búsqueda.')).toBeVisible()
      await page.getByRole('button', { name: /^Perfil: / }).tap()
      await expect(page.getByText('Invitado · viendo a Luis Vega')).toBeVisible()
      await expect(page.getByRole('menuitem', { name: 'Añadir' })).toHaveCount(0)
    })
  })
})

test('a long dialog shows that more follows, and keeps the focused field clear of its buttons', async ({
  page,
  planner,
}) => {
  await planner.enter(page)
  await page.getByRole('button', { name: /^Perfil: / }).click()
  await page.getByRole('menuitem', { name: 'Añadir' }).click()
  await expect(page.getByRole('dialog')).toHaveAttribute('data-more')
  const pin = page.getByLabel('PIN', { exact: true })
  await pin.focus()
  await expect
    .poll(() =>
      pin.evaluate(field => {
        const { x, bottom } = field.getBoundingClientRect()
        return document.elementFromPoint(x + 20, bottom - 2) === field
      }),
    )
    .toBe(true)
})

test.describe("in the system's contrast colours", () => {
  test.use({ forcedColors: 'active' })

  test("colours to choose from are shown as they are, and a chosen tab's count can be read", async ({
    page,
    planner,
  }) => {
    await planner.enter(page)
    await page.getByRole('navigation').getByRole('button', { name: 'Favoritos' }).click()
    const tab = page.getByRole('tab', { name: /^Entrenamientos/, selected: true })
    const colour = await tab.evaluate(it => getComputedStyle(it).color)
    await expect(tab.locator('small')).toHaveCSS('color', colour)
    await fromProfileMenu(page, 'Editar')
    for (const [name, shown] of [
      ['Color #1F6B3F', 'rgb(31, 107, 63)'],
      ['Color #2A6A8A', 'rgb(42, 106, 138)'],
    ] as const)
      await expect(page.getByRole('radio', { name })).toHaveCSS('background-color', shown)
  })
})
