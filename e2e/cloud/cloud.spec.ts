import { type ChildProcess, spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { connectToCloud, expect, type Page } from '../harness.ts'
import { test } from './clients.ts'

/** The local cloud must serve the unmodified web clients as the hosted service does. */

test.beforeEach(({ consoleErrors }) => {
  // The browser itself reports every refused or unreachable request.
  consoleErrors.ignore(/Failed to load resource|net::ERR|Firestore/)
})

/** Runs a call in the page. Returns "done", or the code of its error. */
const outcomeOf = (page: Page, call: string) =>
  page.evaluate(
    call =>
      new Function(`return ${call}`)().then(
        () => 'done',
        (error: { code: string }) => error.code,
      ),
    call,
  )

test('accounts are created with an e-mail address or with Google, and stay signed in after a reload', async ({
  open,
  cloud,
}) => {
  const page = await open()
  await test.step('a new user may write once the address is confirmed, and stays signed in after a reload', async () => {
    const email = `nuevo.${Date.now()}@ejemplo.es`
    await page.evaluate(async email => {
      const { user } = await sdk.createUserWithEmailAndPassword(sdk.auth, email, 'Portero1!')
      await sdk.sendEmailVerification(user)
    }, email)
    expect(await outcomeOf(page, 'sdk.setDoc(sdk.myDoc("a/b/c"), { x: 1 })')).toBe('permission-denied')

    const mail = cloud.mails.findLast(mail => mail.email === email)!
    const link = await page.context().newPage()
    await link.goto(mail.link)
    await expect(link.getByRole('heading')).toHaveText('Correo confirmado')
    const verified = await page.evaluate(async () => {
      await sdk.auth.currentUser!.reload()
      await sdk.auth.currentUser!.getIdToken(true)
      return sdk.auth.currentUser!.emailVerified
    })
    expect(verified).toBe(true)

    await page.reload()
    const kept = await page.evaluate(async () => {
      sdk.open()
      await sdk.auth.authStateReady()
      await sdk.setDoc(sdk.myDoc('a/b/c'), { x: 1 })
      return sdk.auth.currentUser?.email
    })
    expect(kept).toBe(email)
    expect(
      await outcomeOf(page, `sdk.createUserWithEmailAndPassword(sdk.auth, "${email}", "Otra1234")`),
    ).toBe('auth/email-already-in-use')
  })

  await test.step('a Google user signs in with a credential, or chooses an account in a popup', async () => {
    const byCredential = await page.evaluate(async () => {
      const identity = JSON.stringify({ sub: 'g1', email: 'uno@gmail.com' })
      const { user } = await sdk.signInWithCredential(sdk.auth, sdk.GoogleAuthProvider.credential(identity))
      return [user.email, user.emailVerified, user.providerData[0]?.providerId]
    })
    expect(byCredential).toEqual(['uno@gmail.com', true, 'google.com'])

    const popup = page.waitForEvent('popup')
    const signedIn = page.evaluate(async () => {
      const result = await sdk.signInWithPopup(
        sdk.auth,
        new sdk.GoogleAuthProvider(),
        sdk.browserPopupRedirectResolver,
      )
      return [result.user.email, sdk.getAdditionalUserInfo(result)?.isNewUser]
    })
    const chooser = await popup
    await chooser.getByRole('textbox').fill('dos@gmail.com')
    await chooser.getByRole('button').click()
    expect(await signedIn).toEqual(['dos@gmail.com', true])
  })
})

test('a new password signs out the other devices; five wrong ones lock the account', async ({
  open,
  cloud,
  newAccount,
  browser,
}) => {
  const { email, password } = newAccount()
  const signIn = (password: string) => `sdk.signInWithEmailAndPassword(sdk.auth, "${email}", "${password}")`
  const first = await open()
  expect(await outcomeOf(first, signIn(password))).toBe('done')

  const otherContext = await browser.newContext()
  await connectToCloud(otherContext, cloud.port)
  const second = await open(otherContext)
  expect(await outcomeOf(second, `sdk.sendPasswordResetEmail(sdk.auth, "${email}")`)).toBe('done')
  expect(await outcomeOf(second, 'sdk.sendPasswordResetEmail(sdk.auth, "nadie@ejemplo.es")')).toBe('done')
  await second.goto(cloud.mails.at(-1)!.link)
  await second.getByRole('textbox').fill('Nueva123')
  await second.getByRole('button').click()
  await expect(second.getByRole('heading')).toHaveText('Contraseña cambiada')
  expect(await outcomeOf(first, 'sdk.auth.currentUser.reload()')).toBe('auth/user-token-expired')

  const older = await open(otherContext)
  expect(await outcomeOf(older, signIn('Nueva123'))).toBe('done')
  expect(await outcomeOf(first, signIn('Nueva123'))).toBe('done')
  expect(await outcomeOf(first, 'sdk.updatePassword(sdk.auth.currentUser, "Tercera123")')).toBe('done')
  expect(await outcomeOf(first, 'sdk.auth.currentUser.reload()')).toBe('done')
  expect(await outcomeOf(older, 'sdk.auth.currentUser.reload()')).toBe('auth/user-token-expired')
  for (let i = 0; i < 5; i++) expect(await outcomeOf(first, signIn('mal'))).toBe('auth/invalid-credential')
  expect(await outcomeOf(first, signIn('Tercera123'))).toBe('auth/too-many-requests')
  await otherContext.close()
})

test('documents are written, counted, kept offline and listened to', async ({
  open,
  signedIn,
  cloud,
  context,
}) => {
  const page = await open()
  await test.step('documents are written, read, counted and deleted, and refused if too large or too deep', async () => {
    const uid = await signedIn(page)
    const result = await page.evaluate(async () => {
      const saved = sdk.myDoc('plan/saved/t1')
      await sdk.setDoc(saved, {
        n: 'Uno',
        list: [1, 2.5, null, { a: true }],
        velmarAt: sdk.serverTimestamp(),
      })
      const stored = await sdk.getDocFromServer(saved)
      await sdk.setDoc(sdk.myDoc('plan/saved/t2'), { n: 'Dos' })
      const { size } = await sdk.getDocsFromServer(sdk.myCollection('plan/saved'))
      await sdk.deleteDoc(saved)
      const count = (await sdk.getCountFromServer(sdk.myCollection('plan/saved'))).data().count
      const { velmarAt, ...data } = stored.data()!
      const gone = (await sdk.getDocFromServer(saved)).exists()
      return { data, stampAge: Math.abs(velmarAt.toMillis() - Date.now()), size, count, gone }
    })
    expect(result).toMatchObject({
      data: { n: 'Uno', list: [1, 2.5, null, { a: true }] },
      size: 2,
      count: 1,
      gone: false,
    })
    expect(result.stampAge).toBeLessThan(5000)
    expect([...cloud.under(`data/users/${uid}/`).values()]).toEqual([{ n: 'Dos' }])
    expect(cloud.testControls.log.filter(entry => entry.path.includes(uid)).map(entry => entry.kind)).toEqual(
      ['write', 'document', 'write', 'collection', 'delete', 'count', 'document'],
    )

    const nested = (levels: number) => `${'{"a":'.repeat(levels)}1${'}'.repeat(levels)}`
    for (const [data, code] of [
      [`{ text: 'x'.repeat(1_048_000) }`, 'done'],
      [`{ text: 'x'.repeat(1_048_576) }`, 'invalid-argument'],
      [nested(20), 'done'],
      [nested(22), 'invalid-argument'],
    ]) {
      expect(
        await outcomeOf(page, `sdk.setDoc(sdk.myDoc('plan/saved/t3'), ${data})`),
        data!.slice(0, 40),
      ).toBe(code)
    }
  })

  await test.step('writes made offline survive a reload and are uploaded later; a second tab shares the cache', async () => {
    const uid = await signedIn(page)
    await page.evaluate(() => sdk.setDoc(sdk.myDoc('plan/saved/t0'), { n: 'antes' }))
    await context.setOffline(true)
    await page.evaluate(async () => {
      void sdk.setDoc(sdk.myDoc('plan/saved/t1'), { n: 'sin red' })
      await sdk.getDocFromCache(sdk.myDoc('plan/saved/t1'))
    })
    const tab = await open()
    const shared = await tab.evaluate(async () => {
      await sdk.auth.authStateReady()
      return (await sdk.getDocsFromCache(sdk.myCollection('plan/saved'))).size
    })
    expect(shared).toBe(2)
    await tab.close()
    await page.reload()
    expect(cloud.read(`data/users/${uid}/plan/saved/t1`)).toBeUndefined()
    await context.setOffline(false)
    await page.evaluate(async () => {
      sdk.open()
      await sdk.auth.authStateReady()
      await sdk.waitForPendingWrites(sdk.db)
    })
    expect(cloud.read(`data/users/${uid}/plan/saved/t1`)).toEqual({ n: 'sin red' })
  })

  await test.step('while the server is silent, requests wait, and nothing sent is lost', async () => {
    const uid = await signedIn(page)
    const storedIds = () => [...cloud.under(`data/users/${uid}/`).keys()].map(path => path.slice(-2))
    await page.evaluate(() => sdk.setDoc(sdk.myDoc('plan/saved/t0'), { n: 'antes' }))
    const speak = cloud.testControls.silence()
    const answer = page.evaluate(async () => {
      const count = sdk.getCountFromServer(sdk.myCollection('plan/saved'))
      await sdk.setDoc(sdk.myDoc('plan/saved/t1'), { n: 'en silencio' })
      return count
    })
    expect(await Promise.race([answer, page.waitForTimeout(1000)])).toBeUndefined()
    expect(storedIds()).toEqual(['t0'])
    speak()
    expect(await answer).toBeTruthy()
    expect(storedIds()).toEqual(['t0', 't1'])
  })

  await test.step('the database closes, forgets its cache and opens again', async () => {
    await signedIn(page)
    const size = await page.evaluate(async () => {
      await sdk.setDoc(sdk.myDoc('plan/saved/t1'), { n: 1 })
      await sdk.terminate(sdk.db)
      await sdk.clearIndexedDbPersistence(sdk.db)
      sdk.openDatabase()
      const forgotten = (await sdk.getDocsFromCache(sdk.myCollection('plan/saved'))).size
      return [forgotten, (await sdk.getDocsFromServer(sdk.myCollection('plan/saved'))).size]
    })
    expect(size).toEqual([0, 1])
  })

  await test.step('a listener hears of changes and deletions, also of those made while it was offline', async () => {
    const uid = await signedIn(page)
    await page.evaluate(async () => {
      const seen: string[] = []
      Object.assign(globalThis, { seen })
      await new Promise<void>(ready => {
        sdk.onSnapshot(sdk.myCollection('plan/saved'), found => {
          seen.push(found.docs.map(doc => doc.id).join())
          ready()
        })
      })
    })
    const lastSeen = expect.poll(() =>
      page.evaluate(() => (globalThis as unknown as { seen: string[] }).seen.at(-1)),
    )
    const saved = (id: string) => `data/users/${uid}/plan/saved/${id}`
    cloud.write(saved('t1'), { n: 1 })
    cloud.write(saved('t2'), { n: 2 })
    cloud.delete(saved('t1'))
    await lastSeen.toBe('t2')

    await context.setOffline(true)
    cloud.delete(saved('t2'))
    cloud.write(saved('t3'), { n: 3 })
    await context.setOffline(false)
    await page.evaluate(() => window.dispatchEvent(new Event('online')))
    await lastSeen.toBe('t3')
  })
})

test('a second browser finds a change by its stamp; another account cannot read or write these data', async ({
  open,
  signedIn,
  newAccount,
  cloud,
  browser,
}) => {
  const page = await open()
  const account = newAccount()
  await signedIn(page, account)
  const save = (id: string) =>
    page.evaluate(id => sdk.setDoc(sdk.myDoc(`plan/saved/${id}`), { velmarAt: sdk.serverTimestamp() }), id)
  await save('t1')
  await save('t2')

  const otherContext = await browser.newContext()
  await connectToCloud(otherContext, cloud.port)
  const other = await open(otherContext)
  await signedIn(other, account)
  const newest = await other.evaluate(async () => {
    const { docs } = await sdk.getDocs(sdk.myCollection('plan/saved'))
    return Math.max(...docs.map(doc => doc.get('velmarAt').toMillis()))
  })
  await save('t3')
  const found = await other.evaluate(async newest => {
    const since = sdk.where('velmarAt', '>=', sdk.Timestamp.fromMillis(newest))
    const { docs } = await sdk.getDocsFromServer(sdk.query(sdk.myCollection('plan/saved'), since))
    return docs.map(doc => doc.id)
  }, newest)
  expect(found).toContain('t3')
  expect(found).not.toContain('t1')

  const uid = await signedIn(other)
  // The refused write does not hold up the ones queued behind it.
  const codes = await other.evaluate(async tree => {
    const result = (write: Promise<unknown>) =>
      write.then(
        () => 'done',
        error => error.code,
      )
    return Promise.all([
      result(sdk.setDoc(sdk.myDoc('plan/saved/a'), { n: 1 })),
      result(sdk.setDoc(sdk.doc(sdk.db, `${tree}/plan/saved/x`), { n: 2 })),
      result(sdk.setDoc(sdk.myDoc('plan/saved/b'), { n: 3 })),
      result(sdk.getDocFromServer(sdk.doc(sdk.db, `${tree}/plan/saved/t1`))),
    ])
  }, account.tree)
  expect(codes).toEqual(['done', 'permission-denied', 'done', 'permission-denied'])
  expect([...cloud.under(`data/users/${uid}/`).keys()]).toHaveLength(2)
  expect(cloud.read(`${account.tree}/plan/saved/x`)).toBeUndefined()
  await otherContext.close()
})

test('a server that is killed and started again has lost nothing, and its clients go on', async ({
  browser,
  open,
}) => {
  const folder = mkdtempSync(join(tmpdir(), 'velmar-killed-'))
  let program: ChildProcess | undefined
  const mails: string[] = []
  async function start(port: number): Promise<number> {
    program = spawn(process.execPath, ['--import', 'tsx', 'cloud/main.ts', String(port), folder])
    return new Promise(resolve => {
      program!.stdout!.on('data', (text: Buffer) => {
        mails.push(...(String(text).match(/http\S+\/link\S+/g) ?? []))
        const address = /cloud http:.*:(\d+)/.exec(String(text))
        if (address) resolve(Number(address[1]))
      })
    })
  }
  const port = await start(0)
  const context = await browser.newContext()
  await connectToCloud(context, port)
  const page = await open(context)
  await page.evaluate(async () => {
    const { user } = await sdk.createUserWithEmailAndPassword(sdk.auth, 'muerte@ejemplo.es', 'Portero1!')
    await sdk.sendEmailVerification(user)
  })
  await expect.poll(() => mails.length).toBe(1)
  await page.request.get(mails[0]!)
  await page.evaluate(async () => {
    await sdk.auth.currentUser!.getIdToken(true)
    await sdk.setDoc(sdk.myDoc('plan/saved/t1'), { n: 'antes' })
  })
  program!.kill('SIGKILL')
  await new Promise(gone => program!.once('exit', gone))
  await page.evaluate(() => void sdk.setDoc(sdk.myDoc('plan/saved/t2'), { n: 'durante' }))
  await start(port)
  const names = await page.evaluate(async () => {
    window.dispatchEvent(new Event('online'))
    await sdk.waitForPendingWrites(sdk.db)
    await sdk.auth.currentUser!.reload()
    return (await sdk.getDocsFromServer(sdk.myCollection('plan/saved'))).docs.map(doc => doc.get('n'))
  })
  expect(names).toEqual(['antes', 'durante'])
  program!.kill('SIGKILL')
  await context.close()
  rmSync(folder, { recursive: true, force: true })
})
