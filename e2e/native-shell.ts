import type { BrowserContext, Page } from '@playwright/test'

declare global {
  /** The stand-in for the native shell, inside a page. */
  const shell: {
    /** The calls that the page has made, each as plug-in, method and, if there is one, a file's name. */
    calls: string[]
    /** Calls that fail, as plug-in and method, with the messages of their errors. */
    refusals: Record<string, string>
    pressBack(): void
  }
}

/** Gives pages a stand-in for Android's native shell. */
export async function standInForShell(where: Page | BrowserContext): Promise<void> {
  await where.addInitScript(() => {
    const plugin = (name: string, promises: string[], callbacks: string[] = []) => ({
      name,
      methods: [
        ...promises.map(name => ({ name, rtype: 'promise' })),
        ...callbacks.map(name => ({ name, rtype: 'callback' })),
      ],
    })
    const calls: string[] = []
    const refusals: Record<string, string> = {}
    const listeners = new Map<string, () => void>()
    let added = 0
    const pressBack = () => {
      for (const heard of [...listeners.values()]) heard()
    }
    Object.assign(window, {
      androidBridge: {},
      shell: { calls, refusals, pressBack },
      Capacitor: {
        PluginHeaders: [
          plugin('App', ['exitApp', 'removeListener'], ['addListener']),
          plugin('SplashScreen', ['hide']),
          plugin('ScreenOrientation', ['lock', 'unlock']),
          plugin('Pantalla', ['ocultarBarras', 'mostrarBarras']),
          plugin('Galeria', ['guardar', 'compartir']),
          plugin('Biometria', ['disponible', 'verificar']),
        ],
        async nativePromise(
          name: string,
          method: string,
          options?: { nombre?: string; callbackId?: string },
        ) {
          if (method === 'removeListener') return listeners.delete(options!.callbackId!)
          calls.push([name, method, options?.nombre].filter(Boolean).join(' '))
          const refusal = refusals[`${name} ${method}`]
          if (refusal) throw new Error(refusal)
          return { ok: true }
        },
        async nativeCallback(_name: string, _method: string, _options: object, heard: () => void) {
          listeners.set(`listener ${++added}`, heard)
          return `listener ${added}`
        },
      },
    })
  })
}

/** Ends a page as the system does when it needs the memory: the page gets no last event. */
export async function kill(page: Page): Promise<void> {
  const tab = await page.context().newCDPSession(page)
  await Promise.all([page.waitForEvent('crash'), void tab.send('Page.crash').catch(() => {})])
  await page.close()
}

/** Serves the app's files even while the context is offline: the native app has them on the device. */
export async function keepFilesOnDevice(context: BrowserContext, site: string): Promise<void> {
  await context.route(`${site}**`, route =>
    route
      .fetch()
      .then(response => route.fulfill({ response }))
      // The page was closed before the answer came.
      .catch(() => {}),
  )
  // To the browser, a page served so comes from the Internet: only with this permission may it reach the local cloud.
  await context.grantPermissions(['local-network-access'])
}

/** Ends the browser as when the phone's owner swipes the app away: nothing more is written to the disk. */
export async function killBrowser(page: Page): Promise<void> {
  const gone = page.context().waitForEvent('close')
  const session = await page.context().newCDPSession(page)
  session.send('Browser.crash').catch(() => {})
  await gone
}
