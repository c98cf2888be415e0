import { type ChildProcess, spawn, spawnSync } from 'node:child_process'
import { existsSync, mkdtempSync, realpathSync, rmSync } from 'node:fs'
import { type AddressInfo, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { delimiter, dirname, join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { DocumentService } from './document-service.ts'
import { Documents, type Write } from './documents.ts'
import { TestControls } from './test-controls.ts'
import { Tokens } from './tokens.ts'
import { toFields } from './values.ts'

/**
 * The local cloud must allow and refuse the same requests as `firestore.rules`. Each case is tried on the local cloud and,
 * if gcloud and Java are installed, on the rules themselves.
 */

const ROOT = 'projects/demo-local/databases/(default)/documents'
const ANA = 'data/users/ana'

const tokens = new Tokens('secret')
const tokenOf = (sub: string, email_verified: boolean) =>
  `Bearer ${tokens.sign({ sub, email_verified, iat: 1, exp: 4e9 })}`

const people = {
  ana: tokenOf('ana', true),
  luis: tokenOf('luis', true),
  anaUnverified: tokenOf('ana', false),
  stranger: undefined,
}

/** A request: who makes it, the writes of a commit or the path to be read, and whether it must be allowed. */
type Step = readonly [who: keyof typeof people, asked: readonly Write[] | string, isAllowed: boolean]

const set = (path: string, fields = {}): Write => ({
  update: { name: `${ROOT}/${path}`, fields: toFields(fields) },
  updateTransforms: [{ fieldPath: 'velmarAt', setToServerValue: 'REQUEST_TIME' }],
})
const remove = (path: string): Write => ({ delete: `${ROOT}/${path}` })

/** A write, and the mark that holds its number. The same `count` again means that the device repeats the write. */
const sent = (count: number, path: string, deletes = false): Write[] => [
  deletes ? remove(path) : set(path),
  set(`${ANA}/sent/marks/${path.replace(/\W/g, '_')}`, { velmarSent: count, path, deletes }),
]
const markedWrites = (length: number) =>
  Array.from({ length }, (_, i) => sent(1, `${ANA}/many/${length}/${i}`)).flat()

/** A device may repeat a write until another write has changed the document. Its next write is allowed again. */
const lateRepeat = (path: string): Step[] => [
  ['ana', sent(1, path), true],
  ['ana', sent(1, path), true],
  ['ana', [set(path)], true],
  ['ana', sent(1, path), false],
  ['ana', sent(2, path), true],
]

const cases: Record<string, readonly Step[]> = {
  'an account reaches its own tree only, with a verified e-mail': [
    ['ana', [set(`${ANA}/plan/saved/t1`)], true],
    ...(['luis', 'anaUnverified', 'stranger', 'ana'] as const).flatMap(who =>
      [
        `${ANA}/plan/saved/t1`,
        `${ANA}/plan/saved`,
        `${ANA}/plan/**/blocks`,
        [set(`${ANA}/plan/saved/${who}`)],
        [set(`${ANA}/plan/saved/t1`)],
        [remove(`${ANA}/plan/saved/t1`)],
      ].map((asked): Step => [who, asked, who === 'ana']),
    ),
  ],
  "a commit that also writes into somebody else's tree is refused as a whole": [
    ['ana', [set(`${ANA}/plan/saved/t2`), set('data/users/luis/plan/saved/t2')], false],
  ],
  'a repeated write is refused if others have written there since': lateRepeat(`${ANA}/plan/saved/t3`),
  'a repeated write is refused if others have deleted the document since': [
    ['ana', sent(1, `${ANA}/plan/saved/t4`), true],
    ['ana', [remove(`${ANA}/plan/saved/t4`)], true],
    ['ana', sent(1, `${ANA}/plan/saved/t4`), false],
  ],
  'a repeated deletion is refused if others have put the document back since': [
    ['ana', sent(1, `${ANA}/plan/saved/t5`, true), true],
    ['ana', sent(1, `${ANA}/plan/saved/t5`, true), true],
    ['ana', [set(`${ANA}/plan/saved/t5`)], true],
    ['ana', sent(1, `${ANA}/plan/saved/t5`, true), false],
  ],
  'an import adds a document only where there is none': ['t7', 't8', 't7'].map((id, at) => {
    // Like `onlyIfMissing` in `planner/library/backup/import-backup.ts`: the mark looks like that of a repeated deletion.
    const [item, imported] = [`${ANA}/plan/saved/${id}`, `${ANA}/plan/opts/imported`]
    return ['ana', [set(item), set(imported, { velmarSent: 1, path: item, deletes: true })], at < 2]
  }),
  "no answer tells what is in somebody else's tree": [
    ['luis', [set('data/users/luis/plan/saved/t6')], true],
    ...['luis/plan/saved/t6', 'luis/plan/saved/none'].flatMap((path): Step[] => {
      const mark = set(`${ANA}/sent/marks/${path.length}`, {
        velmarSent: 1,
        path: `data/users/${path}`,
        deletes: true,
      })
      return [
        ['ana', [mark], true],
        ['ana', [mark], false],
      ]
    }),
  ],
  "a repeated write is refused if others have written there since, whatever the document's name": [
    'U+19',
    '100%',
    'A%2B B',
    'Niños "B" ?#&$()[]\\',
  ].flatMap(team => lateRepeat(`${ANA}/plan/wk/${team}`)),
  'a commit of 20 marked writes can be repeated, but not one of 21': [20, 21].flatMap(count => [
    ['ana', markedWrites(count), true],
    ['ana', markedWrites(count), count === 20],
  ]),
}

type Ask = (call: string, who: string | undefined, body: object) => Promise<boolean>

function readRequest(path: string): [call: string, body: object] {
  const [, parent, allDescendants, collectionId] = /^((?:[^/]+\/[^/]+\/)*)(\*\*\/)?([^/]+)$/.exec(path) ?? []
  if (!collectionId) return [':batchGet', { documents: [`${ROOT}/${path}`] }]
  const select = { fields: [{ fieldPath: '__name__' }] }
  const from = [{ collectionId, allDescendants: !!allDescendants }]
  return [`/${parent!.slice(0, -1)}:runQuery`, { structuredQuery: { from, select } }]
}

async function runSteps(steps: readonly Step[], ask: Ask): Promise<void> {
  for (const [at, [who, asked, isAllowed]] of steps.entries()) {
    const [call, body] = typeof asked === 'string' ? readRequest(asked) : [':commit', { writes: asked }]
    expect(await ask(call, people[who], body), `step ${at}: ${who} ${JSON.stringify(asked)}`).toBe(isAllowed)
    // Two writes in one millisecond would get the same stamp.
    await sleep(2)
  }
}

describe('the local cloud', () => {
  const folder = mkdtempSync(join(tmpdir(), 'velmar-access-'))
  const service = new DocumentService(
    new Documents(join(folder, 'documents.jsonl')),
    tokens,
    new TestControls(),
  )
  afterAll(() => rmSync(folder, { recursive: true }))

  test.each(Object.entries(cases))('%s', (_, steps) =>
    runSteps(steps, (call, who, body) =>
      service.answer(`/v1/${ROOT}${call}`, who, structuredClone(body)).then(
        () => true,
        error => {
          expect(error.message).toContain('permissions')
          return false
        },
      ),
    ),
  )
})

const engine = engineFile()
if (!engine)
  console.warn('Skipped: firestore.rules are tried with the Firestore emulator of gcloud, and Java.')

describe.skipIf(!engine)("firestore.rules in the hosted service's own engine (needs gcloud and Java)", () => {
  let program: ChildProcess
  let address = ''

  beforeAll(async () => {
    const port = await freePort()
    address = `http://127.0.0.1:${port}/v1/${ROOT}`
    const main = 'com.google.cloud.datastore.emulator.firestore.CloudFirestore'
    const options = ['--host=127.0.0.1', `--port=${port}`, '--rules=firestore.rules']
    program = spawn('java', ['-cp', engine!, main, 'start', ...options], { stdio: 'ignore' })
    while (!(await fetch(address).catch(() => undefined))) {
      expect(program.exitCode, 'Java cannot run the engine: it may be too old').toBeNull()
      await sleep(100)
    }
  })
  afterAll(() => void program.kill())

  test.each(Object.entries(cases))('%s', (_, steps) =>
    runSteps(steps, async (call, who, body) => {
      const headers = who ? { Authorization: who } : undefined
      const answer = await fetch(`${address}${call}`, {
        method: 'POST',
        headers,
        body: JSON.stringify(body),
      })
      expect([200, 403], await answer.text()).toContain(answer.status)
      return answer.ok
    }),
  )
})

/** The hosted service's engine, if gcloud and Java are installed. It needs no network. */
function engineFile(): string | undefined {
  if (spawnSync('java', ['-version']).status !== 0) return undefined
  const folders = (process.env.PATH ?? '')
    .split(delimiter)
    .filter(folder => existsSync(join(folder, 'gcloud')))
  return folders
    .map(folder =>
      join(dirname(realpathSync(join(folder, 'gcloud'))), '../platform/cloud-firestore-emulator'),
    )
    .map(folder => join(folder, 'cloud-firestore-emulator.jar'))
    .find(existsSync)
}

async function freePort(): Promise<number> {
  const server = createServer()
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  await new Promise(resolve => server.close(resolve))
  return port
}
