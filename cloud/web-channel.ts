import { randomUUID } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { ServiceError } from './service-error.ts'
import type { TestControls } from './test-controls.ts'

/** A stream of JSON messages in both directions. */
export interface Stream {
  receive(message: Record<string, unknown>): void
  close(): void
}

export type OpenStream = (send: (message: object) => void, headers: Map<string, string>) => Stream

const KEEP_ALIVE_MS = 20_000
/** On a slow line, a client may be busy for minutes with one answer that the server has already ended. */
const ABANDONED_MS = 10 * 60_000

/**
 * The server's side of "WebChannel", the protocol of the database's client. Messages to the server come in posts, messages
 * to the client go out on one long answer (the back channel). All are numbered, so that both can go on after a break.
 */
export class WebChannel {
  private readonly sessions = new Map<string, Session>()

  constructor(
    private readonly open: OpenStream,
    private readonly testControls: TestControls,
  ) {}

  handle(request: IncomingMessage, response: ServerResponse, query: URLSearchParams, body: string): void {
    const id = query.get('SID')
    const form = new URLSearchParams(body)
    const messages = readMessages(form)
    if (!id) {
      const session: Session = new Session(this.open, readHeaders(form), this.testControls, () =>
        this.sessions.delete(session.id),
      )
      this.sessions.set(session.id, session)
      // "c" creates the session. Then: its id, no other host, the versions of protocol and server, the keep-alive time.
      response.end(framed([[0, ['c', session.id, '', 8, 12, 30_000]]]))
      session.take(messages)
      return
    }
    const session = this.sessions.get(id)
    if (!session) {
      response.writeHead(400).end('Unknown SID')
    } else if (query.get('TYPE') === 'terminate') {
      session.close()
      response.end()
    } else if (request.method === 'GET') {
      session.acknowledge(Number(query.get('AID')))
      session.listen(response, query.get('CI') === '1')
    } else {
      session.acknowledge(Number(query.get('AID')))
      response.end(framed(session.state()))
      session.take(messages)
    }
  }

  close(): void {
    for (const session of this.sessions.values()) session.close()
  }
}

class Session {
  readonly id = randomUUID()
  private readonly stream: Stream
  /** Messages to the client, each with its number, until the client has acknowledged them. */
  private readonly waiting: [number, unknown[]][] = []
  private lastNumber = 0
  private lastWritten = 0
  private received = 0
  private backChannel: ServerResponse | undefined
  private longPolling = false
  private writing: NodeJS.Immediate | undefined
  private readonly keepAlive = setInterval(() => this.send('noop'), KEEP_ALIVE_MS)
  private abandoned: NodeJS.Timeout | undefined

  constructor(
    open: OpenStream,
    headers: Map<string, string>,
    private readonly testControls: TestControls,
    private readonly onClose: () => void,
  ) {
    this.stream = open(message => this.send(message), headers)
    this.expectClient()
  }

  /** Takes the messages of a post; those of a repeated post are skipped. */
  take(messages: Message[]): void {
    for (const { index, content } of messages) {
      if (index < this.received) continue
      this.received = index + 1
      this.stream.receive(content)
    }
  }

  acknowledge(number: number): void {
    while (this.waiting[0] && this.waiting[0][0] <= number) this.waiting.shift()
  }

  listen(response: ServerResponse, longPolling: boolean): void {
    this.backChannel?.end()
    this.backChannel = response
    this.longPolling = longPolling
    // What was written to an earlier answer and not acknowledged is written again.
    this.lastWritten = 0
    clearTimeout(this.abandoned)
    response.on('close', () => this.forgetBackChannel(response))
    response.flushHeaders()
    void this.write().then(() => {
      // A second chunk right away shows the client that no proxy in between holds answers back.
      if (!longPolling) this.send('noop')
    })
  }

  /**
   * The answer to a post: whether there is a back channel, the last message's number, and how many characters are still on
   * their way. If they are few, and none arrives for some seconds, the client takes the connection for dead.
   */
  state(): [number, number, number] {
    const onItsWay = this.waiting.length && JSON.stringify(this.waiting).length
    return [this.backChannel ? 1 : 0, this.lastNumber, onItsWay]
  }

  close(): void {
    clearInterval(this.keepAlive)
    clearTimeout(this.abandoned)
    this.backChannel?.end()
    this.backChannel = undefined
    this.stream.close()
    this.onClose()
  }

  private send(message: unknown): void {
    this.waiting.push([++this.lastNumber, [message]])
    // Waits for the other messages of this moment, so that a read of many documents goes out in one piece.
    this.writing ??= setImmediate(() => this.write())
  }

  private async write(): Promise<void> {
    await this.testControls.silenceOver()
    this.writing = undefined
    if (!this.backChannel) return
    const fresh = this.waiting.filter(([number]) => number > this.lastWritten)
    if (fresh.length === 0) return
    this.backChannel.write(framed(fresh))
    this.lastWritten = this.lastNumber
    if (this.longPolling) this.forgetBackChannel(this.backChannel.end())
  }

  /** Forgets a back channel that has ended. The client will open another one. */
  private forgetBackChannel(response: ServerResponse): void {
    if (this.backChannel !== response) return
    this.backChannel = undefined
    this.expectClient()
  }

  /** A page may be closed without ending its session: this ends a session that has long had no back channel. */
  private expectClient(): void {
    clearTimeout(this.abandoned)
    this.abandoned = setTimeout(() => this.close(), ABANDONED_MS)
  }
}

interface Message {
  /** Its number: the client counts the messages that it sends in a session. */
  index: number
  content: Record<string, unknown>
}

function readMessages(form: URLSearchParams): Message[] {
  const first = Number(form.get('ofs') ?? 0)
  const texts = Array.from({ length: Number(form.get('count') ?? 0) }, (_, i) => form.get(`req${i}___data__`))
  try {
    return texts.map((text, i) => ({ index: first + i, content: JSON.parse(text ?? '{}') }))
  } catch {
    throw new ServiceError('INVALID_ARGUMENT', 'A message is no JSON.')
  }
}

function readHeaders(form: URLSearchParams): Map<string, string> {
  const lines = (form.get('headers') ?? '').split('\r\n').filter(Boolean)
  return new Map(
    lines.map(line => [line.slice(0, line.indexOf(':')).toLowerCase(), line.slice(line.indexOf(':') + 1)]),
  )
}

/** The content after its length, which is counted in UTF-16 characters, not in bytes. */
function framed(content: unknown): string {
  const text = JSON.stringify(content)
  return `${text.length}\n${text}`
}
