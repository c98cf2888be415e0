import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { AccountService, type Mail } from './account-service.ts'
import { Accounts, hashPassword } from './accounts.ts'
import { DocumentService } from './document-service.ts'
import { Documents } from './documents.ts'
import { googlePage, messagePage, newPasswordPage } from './pages.ts'
import { ServiceError } from './service-error.ts'
import { TestControls } from './test-controls.ts'
import { Tokens } from './tokens.ts'
import { fromFields, toFields } from './values.ts'

const LOCAL_PROJECT = 'demo-local'
const SERVER = 'velmar-local-cloud'
const ROOT = `projects/${LOCAL_PROJECT}/databases/(default)/documents/`

export interface LocalCloud {
  readonly port: number
  /** With these, tests delay, refuse or lose requests, and see which documents were read or written. */
  readonly testControls: TestControls
  /** The mails that the hosted service would have sent, oldest first. */
  readonly mails: readonly Mail[]
  /** Makes an account with a verified e-mail; returns its id. */
  addAccount(email: string, password: string): string
  read(path: string): Record<string, unknown> | undefined
  /** Every document whose path begins with `prefix`, by path. */
  under(prefix: string): Map<string, Record<string, unknown>>
  /** Writes as another device would: the whole document, with its time stamp. */
  write(path: string, data: Record<string, unknown>): void
  delete(path: string): void
  close(): Promise<void>
}

export interface CloudOptions {
  /** 0 takes any free port. */
  port: number
  folder: string
  /** Listens on every address of the machine, so that a phone on the same network reaches it. */
  open?: boolean
  onMail?(mail: Mail): void
}

/** Starts the program that stands in for the hosted document database and sign-in service. */
export async function startCloud({ port, folder, open, onMail }: CloudOptions): Promise<LocalCloud> {
  const server = createServer()
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject).listen(port, open ? undefined : '127.0.0.1', resolve)
  })

  // The files are opened only once the port is ours: until then another local cloud may be writing to them.
  const testControls = new TestControls()
  const mails: Mail[] = []
  const documents = new Documents(join(folder, 'documents.jsonl'))
  const accounts = new Accounts(join(folder, 'accounts.jsonl'))
  const tokens = new Tokens(accounts.secret)
  const documentService = new DocumentService(documents, tokens, testControls)
  const accountService = new AccountService(
    accounts,
    tokens,
    testControls,
    LOCAL_PROJECT,
    (kind, email, code) => {
      const link = `http://localhost:${(server.address() as AddressInfo).port}/link?kind=${kind}&code=${code}`
      mails.push({ kind, email, link })
      onMail?.({ kind, email, link })
    },
  )

  async function answer(request: IncomingMessage, response: ServerResponse) {
    response.setHeader('Server', SERVER)
    allowOrigin(request, response)
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://local')
    const body = await readBody(request)
    await testControls.silenceOver()
    // If the client gave up during a `silence`, its request counts as never sent.
    if (response.destroyed) return
    if (request.method === 'OPTIONS') return void response.end()
    const channel = documentService.channel(pathname)
    if (channel) {
      response.setHeader('Content-Type', 'text/plain; charset=utf-8')
      response.setHeader('Cache-Control', 'no-store')
      channel.handle(request, response, searchParams, body)
    } else if (pathname.startsWith('/v1/')) {
      const { authorization } = request.headers
      const asked = JSON.parse(body || '{}')
      answerWith(response, await documentService.answer(decodeURIComponent(pathname), authorization, asked))
    } else if (pathname.startsWith('/identitytoolkit.googleapis.com/v1/accounts:')) {
      const method = pathname.slice(pathname.lastIndexOf(':') + 1)
      answerWith(response, await accountService.answer(method, JSON.parse(body || '{}')))
    } else if (pathname === '/securetoken.googleapis.com/v1/token') {
      await testControls.delayOrRefuse('accounts:token', 'write')
      answerWith(response, accountService.refresh(new URLSearchParams(body)))
    } else if (pathname === '/emulator/auth/handler') {
      showPage(response, googlePage())
    } else if (pathname === '/link') {
      const newPassword = new URLSearchParams(body).get('password') ?? undefined
      showPage(response, openLink(searchParams, newPassword))
    } else {
      response.writeHead(404).end()
    }
  }

  function openLink(query: URLSearchParams, newPassword?: string) {
    const oobCode = query.get('code') ?? ''
    try {
      if (query.get('kind') === 'VERIFY_EMAIL') {
        accountService.verify(oobCode)
        return messagePage('Correo confirmado', 'Ya puedes volver a la app.')
      }
      const { email } = accountService.resetPassword({ oobCode, newPassword })
      if (newPassword === undefined) return newPasswordPage(email)
      return messagePage('Contraseña cambiada', 'Ya puedes iniciar sesión con la contraseña nueva.')
    } catch {
      return messagePage('Este enlace ya no vale', 'Pide otro en la app.')
    }
  }

  server.on('request', (request, response) => {
    answer(request, response).catch(problem => {
      // A client that left in the middle of its request needs no answer.
      if (response.destroyed) return
      const error = ServiceError.from(problem)
      if (!response.headersSent) response.writeHead(error.httpCode).end(JSON.stringify(error.body))
    })
  })

  return {
    port: (server.address() as AddressInfo).port,
    testControls,
    mails,
    addAccount: (email, password) =>
      accounts.create(email, { password: hashPassword(password), verified: true }).id,
    read: path => dataOf(documents.get(ROOT + path)),
    under: prefix =>
      new Map(
        documents
          .under(ROOT + prefix)
          .map(found => [found.name.slice(ROOT.length), fromFields(found.fields)]),
      ),
    write(path, data) {
      const update = { name: ROOT + path, fields: toFields(data) }
      documents.commit([
        { update, updateTransforms: [{ fieldPath: 'velmarAt', setToServerValue: 'REQUEST_TIME' }] },
      ])
    },
    delete: path => void documents.commit([{ delete: ROOT + path }]),
    async close() {
      documentService.close()
      server.closeAllConnections()
      await new Promise(closed => server.close(closed))
    },
  }
}

/** Whether it is a local cloud that answers on a port of this machine. */
export async function isLocalCloud(port: number): Promise<boolean> {
  try {
    const { headers } = await fetch(`http://localhost:${port}/`, { signal: AbortSignal.timeout(2000) })
    return headers.get('Server') === SERVER
  } catch {
    return false
  }
}

const dataOf = (document: ReturnType<Documents['get']>) => document && fromFields(document.fields)

function allowOrigin(request: IncomingMessage, response: ServerResponse) {
  response.setHeader('Access-Control-Allow-Origin', request.headers.origin ?? '*')
  response.setHeader('Access-Control-Allow-Credentials', 'true')
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST')
  response.setHeader('Access-Control-Allow-Headers', request.headers['access-control-request-headers'] ?? '*')
  response.setHeader('Access-Control-Max-Age', '7200')
  response.setHeader('Vary', 'Origin')
}

async function readBody(request: IncomingMessage): Promise<string> {
  const parts: Buffer[] = []
  for await (const part of request) parts.push(part)
  return Buffer.concat(parts).toString()
}

function answerWith(response: ServerResponse, content: unknown) {
  response.setHeader('Content-Type', 'application/json')
  response.end(JSON.stringify(content))
}

function showPage(response: ServerResponse, page: { toString(): string }) {
  response.setHeader('Content-Type', 'text/html; charset=utf-8')
  response.end(String(page))
}
