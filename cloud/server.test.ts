import { appendFileSync, mkdtempSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Documents } from './documents.ts'
import { type LocalCloud, startCloud } from './server.ts'

let folder: string
let cloud: LocalCloud

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'velmar-cloud-'))
  cloud = await startCloud({ port: 0, folder })
})

afterEach(async () => {
  await cloud.close()
  rmSync(folder, { recursive: true })
})

const post = (path: string, body: BodyInit, headers?: HeadersInit) =>
  fetch(`http://127.0.0.1:${cloud.port}/${path}`, { method: 'POST', body, headers })

async function callAccounts(method: string, asked: object) {
  const answer = await post(`identitytoolkit.googleapis.com/v1/accounts:${method}`, JSON.stringify(asked))
  return answer.json()
}

test('a half-written line in the data file loses no other document', async () => {
  cloud.write('data/users/u/a/1', { n: 'antes' })
  appendFileSync(join(folder, 'documents.jsonl'), '\n{"at":1,"set":[{"na')
  cloud.write('data/users/u/a/2', { n: 'después' })
  await cloud.close()
  cloud = await startCloud({ port: 0, folder })
  expect([...cloud.under('data/').keys()]).toEqual(['data/users/u/a/1', 'data/users/u/a/2'])
})

test('a commit is refused when its documents weigh too much, or have changed since they were read', () => {
  const documents = new Documents(join(folder, 'other.jsonl'))
  const names = Array.from({ length: 11 }, (_, i) => `projects/p/databases/d/documents/a/${i}`)
  const fields = { img: { stringValue: 'x'.repeat(1_000_000) } }
  for (const name of names) documents.commit([{ update: { name, fields } }])
  expect(() => documents.commit(names.map(name => ({ delete: name })))).toThrow('too big')

  const { name, updateTime } = documents.get(names[0]!)!
  documents.commit([{ update: { name }, currentDocument: { updateTime } }])
  for (const currentDocument of [{ updateTime }, { exists: false }])
    expect(() => documents.commit([{ update: { name }, currentDocument }])).toThrow('has changed')
})

test("a local cloud whose port is taken doesn't touch the data of the one that has it", async () => {
  // Whoever opens the data writes them to a new file.
  const fileId = () => statSync(join(folder, 'documents.jsonl')).ino
  const before = fileId()
  await expect(startCloud({ port: cloud.port, folder })).rejects.toThrow('EADDRINUSE')
  expect(fileId()).toBe(before)
})

test('requests that make no sense are refused, and the server goes on', async () => {
  const message = new URLSearchParams({ count: '1', req0___data__: '{bad' })
  expect((await post('google.firestore.v1.Firestore/Listen/channel', message)).status).toBe(400)
  expect((await post('nowhere', '')).status).toBe(404)
})

test('a mailed link works once; after that, even after a restart, it says that it is invalid', async () => {
  cloud.addAccount('ana@club.es', 'portero1')
  await callAccounts('sendOobCode', { requestType: 'PASSWORD_RESET', email: 'ana@club.es' })
  const { pathname, search } = new URL(cloud.mails[0]!.link)
  const choose = async () => {
    const page = await post(`${pathname.slice(1)}${search}`, new URLSearchParams({ password: 'guantes22' }))
    return /<h1>(.*)<\/h1>/.exec(await page.text())?.[1]
  }
  expect(await choose()).toBe('Contraseña cambiada')
  await cloud.close()
  cloud = await startCloud({ port: 0, folder })
  expect(await choose()).toBe('Este enlace ya no vale')
})

test("a request without a valid id token gets a 401, one for somebody else's data a 403", async () => {
  const uid = cloud.addAccount('ana@club.es', 'portero1')
  const { idToken, refreshToken } = await callAccounts('signInWithPassword', {
    email: 'ana@club.es',
    password: 'portero1',
  })
  const read = async (token: string, owner = uid) => {
    const database = 'projects/demo-local/databases/(default)/documents'
    const asked = JSON.stringify({ documents: [`${database}/data/users/${owner}/a/1`] })
    return (await post(`v1/${database}:batchGet`, asked, { Authorization: `Bearer ${token}` })).status
  }
  expect([await read(idToken), await read(idToken, 'luis'), await read(refreshToken)]).toEqual([
    200, 403, 401,
  ])
  // An expired token must get a 401, after which the client renews it. After a 403, it would drop its queued writes.
  vi.useFakeTimers({ now: Date.now() + 3_601_000, toFake: ['Date'] })
  expect(await read(idToken)).toBe(401)
  vi.useRealTimers()
})
