import { allow, type IdClaims, identify } from './access.ts'
import { type Documents, pathOf, type Write } from './documents.ts'
import type { Levers } from './levers.ts'
import { ListenStream } from './listen-stream.ts'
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

  /** Answers a single request: no stream, an HTTP header for who asks. */
  async answer(path: string, authorization: string | undefined, body: SingleRequest): Promise<unknown> {
    const who = identify(authorization, this.tokens)
    const [, name = '', method] = /^\/v1\/(.*):(.*)$/.exec(path) ?? []
    const readTime = () => microsToTime(this.documents.now())
    if (method === 'commit') return commit(body.writes ?? [], who, this.documents, this.levers)
    if (method === 'batchGet') {
      const asked = body.documents ?? []
      for (const name of asked) {
        allow(who, name)
        await this.levers.pass(pathOf(name), 'read')
        this.levers.note('document', pathOf(name), 1)
      }
      return asked.map(name => {
        const found = this.documents.get(name)
        return found ? { found, readTime: readTime() } : { missing: name, readTime: readTime() }
      })
    }
    if (method === 'runQuery') {
      const { select, ...asked } = body.structuredQuery ?? {}
      if (select?.fields.map(({ fieldPath }) => fieldPath).join() !== '__name__') {
        throw new ServiceError('UNIMPLEMENTED', 'The local cloud answers a single query with names only.')
      }
      const query = readQuery(name, asked)
      allow(who, `${query.collection}/`)
      await this.levers.pass(pathOf(query.collection), 'read')
      const found = find(query, this.documents)
      this.levers.note('names', pathOf(query.collection), found.length)
      // An answer without a document is what the hosted service sends for none.
      return found.length ? found.map(({ name }) => ({ document: { name } })) : [{ readTime: readTime() }]
    }
    if (method === 'runAggregationQuery') {
      const { aggregations = [], structuredQuery = {} } = body.structuredAggregationQuery ?? {}
      if (aggregations.some(({ count }) => !count)) {
        throw new ServiceError('UNIMPLEMENTED', 'The local cloud counts documents only.')
      }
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

  close(): void {
    this.listen.close()
    this.write.close()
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
  structuredQuery?: StructuredQuery
  structuredAggregationQuery?: {
    aggregations?: { alias: string; count?: object }[]
    structuredQuery?: StructuredQuery
  }
}
