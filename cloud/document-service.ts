import type { IncomingMessage, ServerResponse } from 'node:http'
import { allow, type IdClaims, identify } from './access.ts'
import type { Documents, Write } from './documents.ts'
import type { Levers } from './levers.ts'
import { ListenStream, pathOf } from './listen-stream.ts'
import { find, readQuery, type StructuredQuery } from './query.ts'
import { ServiceError } from './service-error.ts'
import type { Tokens } from './tokens.ts'
import { microsToTime } from './values.ts'
import { type OpenStream, type Stream, WebChannel } from './web-channel.ts'
import { commit, WriteStream } from './write-stream.ts'

/** Stands in for the document database: two streams and the few single requests that the web client makes. */
export class DocumentService {
  private readonly listen = new WebChannel(this.opener(ListenStream))
  private readonly write = new WebChannel(this.opener(WriteStream))

  constructor(
    private readonly documents: Documents,
    private readonly tokens: Tokens,
    private readonly levers: Levers,
  ) {}

  channel(path: string): WebChannel | undefined {
    if (path === '/google.firestore.v1.Firestore/Listen/channel') return this.listen
    if (path === '/google.firestore.v1.Firestore/Write/channel') return this.write
    return undefined
  }

  async answer(
    path: string,
    request: IncomingMessage,
    response: ServerResponse,
    body: string,
  ): Promise<void> {
    try {
      const who = identify(request.headers.authorization, this.tokens)
      response.end(JSON.stringify(await this.single(path, JSON.parse(body || '{}'), who)))
    } catch (problem) {
      const error = ServiceError.from(problem)
      response.writeHead(error.httpCode).end(JSON.stringify(error.body))
    }
  }

  close(): void {
    this.listen.close()
    this.write.close()
  }

  private async single(path: string, body: SingleRequest, who: IdClaims | undefined): Promise<unknown> {
    const [name = '', method] = path.replace('/v1/', '').split(':')
    const readTime = () => microsToTime(this.documents.now())
    if (method === 'commit') return commit(body.writes ?? [], who, this.documents, this.levers)
    if (method === 'batchGet') {
      return (body.documents ?? []).map(asked => {
        allow(who, asked)
        const found = this.documents.get(asked)
        this.levers.note('document', pathOf(asked), 1)
        return found ? { found, readTime: readTime() } : { missing: asked, readTime: readTime() }
      })
    }
    if (method === 'runAggregationQuery') {
      const { aggregations = [], structuredQuery = {} } = body.structuredAggregationQuery ?? {}
      const query = readQuery(name, structuredQuery)
      allow(who, `${query.collection}/`)
      await this.levers.pass(pathOf(query.collection), 'read')
      this.levers.note('count', pathOf(query.collection), 1)
      const integerValue = String(find(query, this.documents).length)
      const aggregateFields = Object.fromEntries(aggregations.map(({ alias }) => [alias, { integerValue }]))
      return [{ result: { aggregateFields }, readTime: readTime() }]
    }
    throw new ServiceError('UNIMPLEMENTED', `The local cloud knows no ${method}.`)
  }

  private opener(
    Kind: new (
      who: IdClaims | undefined,
      documents: Documents,
      levers: Levers,
      send: (message: object) => void,
    ) => Stream,
  ): OpenStream {
    return (send, headers) => {
      try {
        return new Kind(
          identify(headers.get('authorization'), this.tokens),
          this.documents,
          this.levers,
          send,
        )
      } catch (problem) {
        send(ServiceError.from(problem).body)
        return { receive() {}, close() {} }
      }
    }
  }
}

interface SingleRequest {
  writes?: Write[]
  documents?: string[]
  structuredAggregationQuery?: { aggregations?: { alias: string }[]; structuredQuery?: StructuredQuery }
}
