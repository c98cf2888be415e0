import type { BrowserContext } from '@playwright/test'
import { connectToCloud, expect, holdRequests, type Page, poseAsSafari } from '../harness.ts'
import { addLoseStorage } from '../lost-storage.ts'
import { kill } from '../native-shell.ts'
import { limitNetwork, test } from './pages.ts'

/** The unit tests use a simulated cloud. These tests check that the database's real client behaves in the same way. */

test.beforeEach(({ consoleErrors }) => {
  // The browser itself reports every refused or unreachable request.
  consoleErrors.ignore(/Failed to load resource|net::ERR|Firestore/)
})

const timedRead = (page: Page, path: string) =>
  page.evaluate(path => planner.timed(async () => (await planner.cloudStore.doc(path).get()).data()), path)

test("the device's copy answers when the server does not; a session opens only with all its exercises", async ({
  open,
  newAccount,
  cloud,
  context,
}) => {
  const account = newAccount()
  const tree = `${account.tree}/plan`
  const path = `${tree}/opts/ui`
  // The database has no lists of lists: such data are stored as text.
  const savedData = {
    p: [
      [1, 2],
      [3, 4],
    ],
  }
  cloud.write(`${tree}/saved/t1`, { name: 'Lunes', count: 2 })
  for (const id of ['b1', 'b2']) cloud.write(`${tree}/saved/t1/blocks/${id}`, { type: 'principal' })
  const page = await open(account)
  await page.evaluate(
    async ([path, savedData, tree]) => {
      await planner.cloudStore.doc(path).set(savedData)
      await planner.cloudStore.flush()
      await planner.cloudStore.doc(tree).collection('saved').get()
    },
    [path, savedData, tree] as const,
  )
  expect(cloud.read(path)).toEqual({ velmarJson: '{"p":[[1,2],[3,4]]}', velmarAt: expect.any(Date) })
  expect((await timedRead(page, path)).result).toEqual(savedData)

  // The server now has a newer document: if the old one is read, it comes from the device's copy.
  cloud.write(path, { p: 'newer' })
  const endDelay = cloud.testControls.addRule({ path: account.tree, only: 'read', delay: 12_000 })
  // The device has a copy of the session, but not of its exercises: opening the session waits for the server.
  const [slow, opened] = await Promise.all([
    timedRead(page, path),
    page.evaluate(
      tree =>
        planner.timed(async () => (await planner.loadSessionBlocks(planner.cloudStore, tree, 't1')).length),
      tree,
    ),
  ])
  expect(slow.result).toEqual(savedData)
  expect(opened.result).toBe(2)
  endDelay()
  await page.evaluate(([path, savedData]) => planner.cloudStore.doc(path).set(savedData), [
    path,
    savedData,
  ] as const)

  await context.setOffline(true)
  const offline = await timedRead(page, path)
  expect(offline.result).toEqual(savedData)
  expect((await timedRead(page, `${path}2`)).result).toBe('velmar/offline-no-data')
  await context.setOffline(false)
})

test('a second start does not read the whole list again, but finds what others have changed or deleted', async ({
  open,
  newAccount,
  cloud,
}) => {
  const account = newAccount()
  const tree = `${account.tree}/plan`
  for (const id of ['t1', 't2', 't3']) cloud.write(`${tree}/saved/${id}`, { name: id, count: 0 })
  const fullReads = () =>
    cloud.testControls.log.filter(({ kind, path }) => kind === 'collection' && path === `${tree}/saved`)
      .length
  const names = (page: Page) =>
    page.evaluate(async tree => {
      planner.showTree(tree)
      await planner.loadSessions(planner.cloudStore, tree)
      return planner.sessions().saved.map(session => session.name)
    }, tree)

  const first = await open(account)
  expect((await names(first)).sort()).toEqual(['t1', 't2', 't3'])
  expect(fullReads()).toBe(1)
  await first.close()

  const second = await open(account)
  expect(await names(second)).toHaveLength(3)
  const count = { kind: 'count', path: `${tree}/saved`, documents: 1 }
  await expect.poll(() => cloud.testControls.log).toContainEqual(count)
  expect(fullReads()).toBe(1)
  expect(await second.evaluate(() => planner.synced)).toEqual([])
  await second.close()

  cloud.delete(`${tree}/saved/t3`)
  cloud.write(`${tree}/saved/t2`, { name: 'cambiada', count: 0 })
  const third = await open(account)
  await names(third)
  await expect.poll(() => third.evaluate(() => planner.synced)).toEqual([`${tree}/saved`])
  expect((await names(third)).sort()).toEqual(['cambiada', 't1'])
})

test('a refused write is reported, a closed cloud opens again, and pictures become small thumbnails', async ({
  open,
  newAccount,
  cloud,
  context,
}) => {
  const account = newAccount()
  const page = await open(account)
  await test.step('a refused write is reported, and a closed cloud opens again', async () => {
    const warnings: string[] = []
    page.on('console', message => message.type() === 'warning' && warnings.push(message.text()))
    const refused = await page.evaluate(async () => {
      const heard = new Promise(resolve => planner.onCloudEvent('velmar-cloud-error', resolve))
      await planner.cloudStore.doc('data/users/somebody/else').set({})
      return heard
    })
    expect(refused).toEqual({ path: 'data/users/somebody/else', code: 'permission-denied' })
    expect(warnings.filter(text => text.startsWith('[nube] No se pudo subir un cambio'))).toHaveLength(1)

    // With `mustExist`, an existing document is replaced as a whole, and a deleted one stays deleted.
    const written = `${account.tree}/plan/written`
    cloud.write(`${written}/there`, { a: 1 })
    await page.evaluate(async written => {
      for (const id of ['there', 'gone'])
        await planner.cloudStore.writeDocs([[`${written}/${id}`, { b: 2 }, true]])
      await planner.cloudStore.flush()
    }, written)
    expect([...cloud.under(written)]).toEqual([[`${written}/there`, { b: 2, velmarAt: expect.any(Date) }]])

    const path = `${account.tree}/a/b/c`
    /** Closes the cloud and opens it again. `clear` deletes the device's copy. Returns what that copy then has at `path`. */
    const copyAfterReopening = async (clear: boolean) => {
      await page.evaluate(
        async ([path, clear]) => {
          await planner.cloudStore.doc(path).set({ n: 1 })
          await planner.cloudStore.flush()
          await planner.closeCloud(clear)
          await planner.openCloud()
        },
        [path, clear] as const,
      )
      await context.setOffline(true)
      const { result } = await timedRead(page, path)
      await context.setOffline(false)
      return result
    }
    expect(await copyAfterReopening(false)).toEqual({ n: 1 })
    expect(await copyAfterReopening(true)).toBe('velmar/offline-no-data')

    // More deletions than fit into one request.
    for (let i = 0; i < 600; i++) cloud.write(`${account.tree}/plan/many/d${i}`, {})
    const left = await page.evaluate(async tree => {
      await planner.cloudStore.deleteDocs(Array.from({ length: 600 }, (_, i) => `${tree}/many/d${i}`))
      await planner.cloudStore.flush()
      return (await planner.cloudStore.doc(tree).collection('many').get()).size
    }, `${account.tree}/plan`)
    expect(left).toBe(0)
    expect(cloud.under(`${account.tree}/plan/many`).size).toBe(0)
  })

  await test.step('thumbnails are small, never enlarged, and have a white background', async () => {
    const made = await page.evaluate(async () => {
      const sizes: unknown[] = []
      for (const [width, height] of [
        [2000, 1000],
        [300, 200],
      ] as const) {
        const canvas = Object.assign(document.createElement('canvas'), { width, height })
        const small = new Image()
        small.src = await planner.makeThumbnail(canvas.toDataURL())
        await small.decode()
        const pen = canvas.getContext('2d')!
        pen.drawImage(small, 0, 0)
        sizes.push([small.naturalWidth, small.naturalHeight, ...pen.getImageData(9, 9, 1, 1).data])
      }
      return [
        ...sizes,
        await planner.makeThumbnail('data:image/png;base64,AAAA'),
        await planner.makeThumbnail(''),
      ]
    })
    expect(made).toEqual([[720, 360, 255, 255, 255, 255], [300, 200, 255, 255, 255, 255], '', ''])
  })
})

test('what is saved survives a reload, and saving on a full device fails with a message', async ({
  open,
  newAccount,
  cloud,
  context,
  site,
}) => {
  const account = newAccount()
  const page = await open(account)
  const path = `${account.tree}/plan/saved/t1`
  // Fills the local storage, as the other two apps may have done: saving must work without it.
  await page.evaluate(() => {
    for (let size = 2 ** 23; size >= 1; size /= 2)
      try {
        localStorage.setItem(`tesel-${size}`, 'x'.repeat(size))
      } catch {}
  })
  await page.reload()
  await page.evaluate(([email, password]) => planner.signIn(email, password), [
    account.email,
    account.password,
  ] as const)
  const speak = cloud.testControls.silence()
  const reloaded = page.waitForEvent('load')
  await page.evaluate(async path => {
    const photo = 'x'.repeat(800_000)
    const blocks = [1, 2, 3, 4].map(id => planner.cloudStore.doc(`${path}/blocks/b${id}`).set({ photo }))
    await Promise.all([...blocks, planner.cloudStore.doc(path).set({ name: 'Lunes' })])
    location.reload()
  }, path)
  await reloaded
  speak()
  await page.evaluate(async () => {
    await planner.cloudAuth.authStateReady()
    await planner.openCloud()
    await planner.cloudStore.flush()
  })
  expect(cloud.under(path).size).toBe(5)

  const browser = await context.newCDPSession(page)
  await browser.send('Storage.overrideQuotaForOrigin', { origin: new URL(site).origin, quotaSize: 1000 })
  // The browser checks its quota only now and then, so this saves until it fails.
  const save = () =>
    page.evaluate(
      path =>
        planner.cloudStore
          .doc(path)
          .set({})
          .catch(error => error.message),
      path,
    )
  await expect.poll(save, { timeout: 60_000 }).toBe('No queda espacio para guardar más.')
})

test('a write that had arrived and is sent again does not undo what others have done since', async ({
  open,
  newAccount,
  cloud,
  context,
}) => {
  const account = newAccount()
  const path = `${account.tree}/plan/saved/t1`
  const refusals: string[] = []
  context.on('console', message => message.text().startsWith('[nube]') && refusals.push(message.text()))
  /** The session and an exercise of it. */
  const paths = [path, `${path}/blocks/b1`]
  /**
   * Writes `here` to both documents and then, before this page gets the cloud's answer, `elsewhere` as another device.
   * `undefined` deletes them.
   */
  const writeWithoutAnswer = async (page: Page, here: object | undefined, elsewhere: object | undefined) => {
    const silent = cloud.testControls.silenceAfter(path)
    await page.evaluate(([paths, next]) => planner.cloudStore.writeDocs(paths.map(path => [path, next])), [
      paths,
      here,
    ] as const)
    const speak = await silent
    // Stamps count milliseconds: the next write must get a later one.
    await page.waitForTimeout(5)
    for (const path of paths) {
      if (elsewhere) cloud.write(path, { ...elsewhere })
      else cloud.delete(path)
    }
    return speak
  }
  const copies = (page: Page) =>
    page.evaluate(async paths => {
      await planner.cloudStore.flush()
      const copyOf = (path: string) =>
        planner.cloudStore
          .doc(path)
          .getFromCache()
          .then(
            known => known.data(),
            () => 'unknown',
          )
      return Promise.all(paths.map(copyOf))
    }, paths)
  const stored = () => paths.map(path => cloud.read(path))

  const [monday, tuesday] = [{ name: 'Lunes' }, { name: 'Martes' }]
  const cases = [
    [monday, tuesday],
    [monday, undefined],
    [undefined, monday],
  ] as const
  let page = await open(account)
  for (const [here, elsewhere] of cases) {
    await test.step(`${here?.name ?? 'deleted'}, then ${elsewhere?.name ?? 'deleted'}`, async () => {
      const one = elsewhere && expect.objectContaining(elsewhere)
      const expected = [one, one]
      // The page is killed before it hears that its write has arrived: the next start sends the write again.
      const speak = await writeWithoutAnswer(page, here, elsewhere)
      await kill(page)
      speak()
      page = await open(account)
      await expect.poll(() => copies(page)).toEqual([elsewhere, elsewhere])
      expect(stored()).toEqual(expected)

      // After an outage, too, the write is sent again.
      const speakAgain = await writeWithoutAnswer(page, here, elsewhere)
      await context.setOffline(true)
      speakAgain()
      await context.setOffline(false)
      await expect.poll(() => copies(page)).toEqual([elsewhere, elsewhere])
      expect(stored()).toEqual(expected)
    })
  }
  expect(refusals).toEqual([])
})

test('while the database refuses everything, the device shows its copy, and changes wait there', async ({
  open,
  newAccount,
  cloud,
  context,
}) => {
  await context.clock.install({ time: Date.now() })
  const account = newAccount()
  const path = `${account.tree}/plan/saved/t1`
  const write = (page: Page, name: string) =>
    page.evaluate(([path, name]) => planner.cloudStore.doc(path).set({ name }), [path, name] as const)
  let page = await open(account)
  await write(page, 'Lunes')
  await page.evaluate(() => planner.cloudStore.flush())
  await page.close()

  const allow = cloud.testControls.addRule({ path: account.tree, refuse: 'PERMISSION_DENIED' })
  page = await open(account)
  expect((await timedRead(page, path)).result).toEqual({ name: 'Lunes' })
  await write(page, 'Martes')
  const refused = page.waitForResponse(/:commit/)
  await page.evaluate(() => planner.cloudStore.followAnew())
  await refused
  expect((await timedRead(page, path)).result).toEqual({ name: 'Martes' })
  const reported = page.waitForEvent('console', message => message.text().startsWith('[nube]'))
  await page.clock.runFor(60_000)
  await reported
  await kill(page)

  page = await open(account)
  expect((await timedRead(page, path)).result).toEqual({ name: 'Martes' })
  const refusedAgain = page.waitForResponse(/:commit/)
  await page.evaluate(path => void planner.cloudStore.follow([path]), path)
  // After the kill, the page connects only once it has taken over the device's copy.
  await page.clock.runFor(10_000)
  await refusedAgain
  allow()
  await page.clock.runFor(60_000)
  await expect.poll(() => cloud.read(path)).toMatchObject({ name: 'Martes' })
  // What was refused is followed again.
  await expect.poll(() => page.evaluate(() => planner.synced)).toContain(path)
})

test('a page that has lost its storage in the background goes on saving on the device', async ({
  open,
  newAccount,
  cloud,
  context,
}) => {
  await addLoseStorage(context)
  const account = newAccount()
  const page = await open(account)
  const path = `${account.tree}/plan/saved/t1`
  const speak = cloud.testControls.silence()
  await page.evaluate(async path => {
    loseStorage()
    await planner.cloudStore.doc(path).set({ name: 'Lunes' })
  }, path)
  await page.reload()
  speak()
  await page.evaluate(async () => {
    await planner.cloudAuth.authStateReady()
    await planner.openCloud()
    await planner.cloudStore.flush()
  })
  expect(cloud.read(path)).toMatchObject({ name: 'Lunes' })
})

test('after the database’s client has ended, the page goes on saving and hears of changes', async ({
  open,
  newAccount,
  cloud,
  consoleErrors,
}) => {
  consoleErrors.ignore(/INTERNAL|ERR_FAILED/)
  const account = newAccount()
  const page = await open(account)
  const path = `${account.tree}/plan/saved/t1`
  const listening = page.waitForRequest(/Listen.*RID=rpc/)
  await page.evaluate(path => void planner.cloudStore.follow([path]), path)
  const connection = await listening
  const ended = page.waitForEvent('console', message => message.text().includes('INTERNAL UNHANDLED ERROR'))
  // The client ends if a transaction can't renew its token: here the phone sleeps in the middle of one, and then has no line.
  await page.route(/\/token/, route => route.abort())
  await page.evaluate(async path => {
    const { now } = Date
    const sleep = () => {
      Date.now = () => now() + 7_200_000
      return {}
    }
    await planner.cloudStore
      .doc(path)
      .transact(sleep)
      .catch(() => {})
    Date.now = now
  }, path)
  await ended
  await page.evaluate(path => planner.cloudStore.doc(path).set({ name: 'Lunes' }), path)
  await expect.poll(() => cloud.read(path)).toMatchObject({ name: 'Lunes' })
  // The page first reads again what it follows.
  await expect.poll(() => page.evaluate(() => planner.synced.splice(0))).toEqual([path])
  cloud.write(path, { name: 'Martes' })
  await expect.poll(() => page.evaluate(() => planner.synced)).toEqual([path])
  // Browsers allow few connections: those of ended clients must not stay open.
  expect(connection.failure()).toBeTruthy()
})

/**
 * Locks the database's copy on the device as soon as a page opens it, until `unlocked` is in the local storage. On an iPhone,
 * a tab does so if it is put to sleep in the middle of a transaction.
 */
async function lockStorage(where: Page | BrowserContext): Promise<void> {
  await where.addInitScript(() => {
    const { open } = IDBFactory.prototype
    IDBFactory.prototype.open = function (name, ...version) {
      const request = open.call(this, name, ...version)
      if (name.startsWith('firestore/'))
        request.addEventListener('success', () => {
          const tables = [...request.result.objectStoreNames]
          const table = request.result.transaction(tables, 'readwrite').objectStore(tables[0]!)
          const goOn = () => {
            if (!localStorage.getItem('unlocked')) table.count().onsuccess = goOn
          }
          goOn()
        })
      return request
    }
  })
}

test('a page whose storage never answers reads and saves without it, once the server answers', async ({
  open,
  newAccount,
  cloud,
  context,
}) => {
  await context.clock.install({ time: Date.now() })
  await lockStorage(context)
  const account = newAccount()
  const page = await open(account)
  const path = `${account.tree}/plan/saved/t1`
  const isPersistent = () => page.evaluate(() => planner.cloudStore.persistent())
  await page.evaluate(path => void planner.cloudStore.doc(path).set({ name: 'Domingo' }), path)
  // What an earlier page has left to be uploaded would be missing, and would later undo newer changes.
  await page.evaluate(() => localStorage.setItem('firestore_mutations_1', ''))
  await page.clock.runFor(30_000)
  expect(await isPersistent()).toBe(true)
  await page.evaluate(() => localStorage.removeItem('firestore_mutations_1'))
  const speak = cloud.testControls.silence()
  await page.clock.runFor(30_000)
  expect(await isPersistent()).toBe(true)
  speak()
  await expect.poll(isPersistent).toBe(false)
  await page.evaluate(path => planner.cloudStore.doc(path).set({ name: 'Lunes' }), path)
  await expect.poll(() => cloud.read(path)).toMatchObject({ name: 'Lunes' })
  // Once the storage opens after all, the earlier write must not wait there: the next page would upload it.
  await page.evaluate(() => localStorage.setItem('unlocked', '1'))
  await page.waitForTimeout(1000)
  expect(await page.evaluate(() => Object.keys(localStorage).join())).not.toContain('firestore_mutations')
})

test('after a sign-out while another tab had the storage locked, the next account keeps what it saves', async ({
  open,
  newAccount,
  cloud,
  context,
  site,
}) => {
  await context.clock.install({ time: Date.now() })
  const account = newAccount()
  const path = `${account.tree}/plan/saved/t1`
  const page = await open(account)
  await page.evaluate(() => planner.cloudStore.flush())
  const sleeper = await context.newPage()
  await lockStorage(sleeper)
  await sleeper.goto(`${site}icon.svg`)
  await sleeper.evaluate(async () => {
    const names = (await indexedDB.databases()).map(({ name = '' }) => name)
    const request = indexedDB.open(names.find(name => name.startsWith('firestore/'))!)
    await new Promise(resolve => request.addEventListener('success', resolve))
  })
  const closed = page.evaluate(() => planner.closeCloud(true))
  await page.clock.runFor(8000)
  await page.clock.runFor(8000)
  await closed
  await page.evaluate(() => planner.openCloud())
  const saved = page.evaluate(path => planner.cloudStore.doc(path).set({ name: 'Lunes' }), path)
  const speak = cloud.testControls.silence()
  await sleeper.close()
  await saved
  await page.close()
  speak()
  await open(account)
  await expect.poll(() => cloud.read(path)).toMatchObject({ name: 'Lunes' })
})

test('a phone asks no foreign address to know whether somebody is signed in', async ({
  browser,
  cloud,
  site,
  plannerPage,
}) => {
  const context = await browser.newContext({
    userAgent:
      'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/18.0 Mobile/15E148 Safari/604.1',
  })
  await connectToCloud(context, cloud.port)
  // Requests to any other server, which are never answered.
  const asked: string[] = []
  await context.route(
    /^https?:\/\/(?!localhost|127\.0\.0\.1)/,
    route => void asked.push(route.request().url()),
  )
  await context.route('**/planner-cloud.html', route =>
    route.fulfill({ contentType: 'text/html', body: plannerPage }),
  )
  const page = await context.newPage()
  await page.goto(`${site}planner-cloud.html`)
  await page.evaluate(() => planner.cloudAuth.authStateReady())
  expect(asked).toEqual([])
  await context.close()
})

test('a sign-out in Safari holds, even if another tab is just renewing the sign-in', async ({
  open,
  newAccount,
  context,
}) => {
  await poseAsSafari(context)
  const page = await open(newAccount())
  // An hour later, the sign-in has to be renewed.
  await context.clock.install({ time: Date.now() + 3_700_000 })
  const other = await context.newPage()
  const answer = await holdRequests(other, '**/accounts:lookup*')
  const asked = other.waitForRequest('**/accounts:lookup*')
  await other.goto(page.url())
  await asked
  await page.evaluate(() => planner.cloudAuth.signOut())
  await answer()
  await other.evaluate(() => planner.cloudAuth.authStateReady())
  await page.reload()
  await page.evaluate(() => planner.cloudAuth.authStateReady())
  expect(await page.evaluate(() => planner.cloudAuth.currentUser)).toBeNull()
})

test('Safari gets whole answers, and on a slow line each only once', async ({
  open,
  newAccount,
  cloud,
  context,
}) => {
  await poseAsSafari(context)
  const account = newAccount()
  const path = `${account.tree}/plan/ex/x1`
  cloud.write(path, { th: 'A'.repeat(250_000) })
  const page = await open(account)
  /** For each whole answer that the page asks for: the number of the last message that it has. */
  const received: string[] = []
  page.on('request', request => {
    const [, last] = /\/Listen\/channel\?.*&AID=(\d+)&CI=1&/.exec(request.url()) ?? []
    if (last) received.push(last)
  })
  await limitNetwork(page, 0.4)
  await page.evaluate(async path => {
    const slow = planner.cloudStore.doc(path).get()
    // Only after 3 s does the client think that an answer may be lost.
    await new Promise(resolve => setTimeout(resolve, 3500))
    await Promise.all([slow, planner.cloudStore.doc(`${path}2`).get()])
  }, path)
  expect(received).toContain('0')
  expect(received).toEqual([...new Set(received)])
})
