/**
 * Keeps the board app working without a net. The build puts two constants before this text: VERSION, the name
 * of this build's cache, and FILES, all that the app consists of.
 */

self.addEventListener('install', event => event.waitUntil(keepFiles()))

self.addEventListener('activate', event => event.waitUntil(takeOver()))

self.addEventListener('message', ({ data }) => {
  if (data === 'skip') self.skipWaiting()
})

self.addEventListener('fetch', event => {
  const { method, url } = event.request
  if (method === 'GET' && new URL(url).origin === location.origin) event.respondWith(answer(event.request))
})

/** A build of which a file is missing is not installed: the one before goes on. */
async function keepFiles() {
  const cache = await caches.open(VERSION)
  // Only files with a hash of their content in the name may come from the browser's cache, or an old page would stay.
  const fresh = file => new Request(file, { cache: file.includes('/assets/') ? 'default' : 'reload' })
  await cache.addAll(FILES.map(fresh))
  // For a file that isn't online yet, some servers answer with a page, and browsers may keep that answer for a year.
  const isPage = ({ headers }) => headers.get('content-type')?.startsWith('text/html')
  const findPages = async () =>
    (await cache.matchAll()).filter(file => file.url.includes('/assets/') && isPage(file))
  await cache.addAll((await findPages()).map(({ url }) => new Request(url, { cache: 'reload' })))
  if ((await findPages()).length) throw new Error('A file is missing.')
  const page = await cache.match('./index.html', { ignoreVary: true })
  // While a build is being put online, its page may still be the one before, which asks for other scripts.
  const needed = (await page.clone().text()).match(/\.\.\/assets\/[\w.-]+/g)
  if (!needed.every(file => FILES.includes(file))) throw new Error('The page is of another build.')
  // Some servers redirect `index.html` to its folder. Browsers refuse to open a kept answer that was redirected, but not its copy.
  await cache.put('./index.html', new Response(page.body, page))
}

async function takeOver() {
  for (const name of await caches.keys()) if (name !== VERSION) await caches.delete(name)
  await self.clients.claim()
}

/**
 * The planner opens the same page with a query of its own, and scripts are asked for with other headers than they
 * were kept with: neither makes a difference here.
 */
async function answer(request) {
  const cache = await caches.open(VERSION)
  const kept = await cache.match(request, { ignoreSearch: true, ignoreVary: true })
  if (kept) return kept
  try {
    const response = await fetch(request)
    if (response.ok) cache.put(request, response.clone()).catch(() => {})
    return response
  } catch (error) {
    const page = request.mode === 'navigate' && (await cache.match('./index.html'))
    if (page) return page
    throw error
  }
}
