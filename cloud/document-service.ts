import { checkAccess, type IdClaims, identify } from './access.ts'
import { type Document, type Documents, pathOf, type Write } from './documents.ts'
import { ListenStream } from './listen-stream.ts'
import { find, type Query, readQuery, type StructuredQuery } from './query.ts'
import { ServiceError } from './service-error.ts'
import type { TestControls } from './test-controls.ts'
import type { Tokens } from './tokens.ts'
import { microsToTime } from './values.ts'
import { type OpenStream, WebChannel } from './web-channel.ts'
import { commit, WriteStream } from './write-stream.ts'

/** Stands in for the document database: two streams and the few single requests that the web client makes. */
export class DocumentService {
  private readonly listen: WebChannel
  private readonly write: WebChannel

  constructor(
    private readonly documents: Documents,
    private readonly tokens: Tokens,
    private readonly testControls: TestControls,
  ) {
    this.listen = new WebChannel(this.opener(ListenStream), testControls)
    this.write = new WebChannel(this.opener(WriteStream), testControls)
  }

  channel(path: string): WebChannel | undefined {
    if (path === '/google.firestore.v1.Firestore/Listen/channel') return this.listen
    if (path === '/google.firestore.v1.Firestore/Write/channel') return this.write
    return undefined
  }

  /** Answers a request outside the two streams. */
  async answer(path: string, authorization: string | undefined, body: SingleRequest): Promise<unknown> {
    const who = identify(authorization, this.tokens)
    const [, name = '', method] = /^\/v1\/(.*):(.*)$/.exec(path) ?? []
    switch (method) {
      case 'commit':
        return commit(body.writes ?? [], who, this.documents, this.testControls)
      case 'batchGet':
        return this.documentsNamed(body.documents ?? [], who)
      case 'runQuery':
        return this.namesIn(name, body.structuredQuery, who)
      case 'runAggregationQuery':
        return this.countIn(name, body.structuredAggregationQuery, who)
      default:
        throw new ServiceError('UNIMPLEMENTED', `The local cloud knows no ${method}.`)
    }
  }

  close(): void {
    this.listen.close()
    this.write.close()
  }

  private async documentsNamed(names: string[], who: IdClaims | undefined) {
    for (const name of names) {
      checkAccess(who, name)
      await this.testControls.delayOrRefuse(pathOf(name), 'read')
      this.testControls.logAccess('document', pathOf(name), 1)
    }
    return names.map(name => {
      const found = this.documents.get(name)
      return found ? { found, ...this.readTime() } : { missing: name, ...this.readTime() }
    })
  }

  private async namesIn(parent: string, query: StructuredQuery = {}, who: IdClaims | undefined) {
    const { select, ...asked } = query
    if (!select) {
      throw new ServiceError('UNIMPLEMENTED', 'The local cloud answers a single query with some fields only.')
    }
    const found = await this.find('names', readQuery(parent, asked), who)
    // Like the hosted service, sends one answer without a document when none is found.
    if (!found.length) return [this.readTime()]
    return found.map(({ name, fields }) => {
      const selected = select.fields.map(({ fieldPath }) => [fieldPath, fields[fieldPath]])
      return { document: { name, fields: Object.fromEntries(selected) }, ...this.readTime() }
    })
  }

  private async countIn(parent: string, query: AggregationQuery = {}, who: IdClaims | undefined) {
    const { aggregations = [], structuredQuery = {} } = query
    if (aggregations.some(({ count }) => !count)) {
      throw new ServiceError('UNIMPLEMENTED', 'The local cloud counts documents only.')
    }
    const { length } = await this.find('count', readQuery(parent, structuredQuery), who)
    const counts = aggregations.map(({ alias }) => [alias, { integerValue: String(length) }])
    return [{ result: { aggregateFields: Object.fromEntries(counts) }, ...this.readTime() }]
  }

  private async find(kind: 'names' | 'count', query: Query, who: IdClaims | undefined): Promise<Document[]> {
    const path = pathOf(query.collection)
    checkAccess(who, `${query.collection}/`)
    await this.testControls.delayOrRefuse(path, 'read')
    const found = find(query, this.documents)
    this.testControls.logAccess(kind, path, kind === 'count' ? 1 : found.length)
    return found
  }

  private readTime() {
    return { readTime: microsToTime(this.documents.now()) }
  }

  private opener(Kind: typeof ListenStream | typeof WriteStream): OpenStream {
    return (send, headers) => {
      try {
        const who = identify(headers.get('authorization'), this.tokens)
        return new Kind(who, this.documents, this.testControls, send)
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
  structuredAggregationQuery?: AggregationQuery
}

interface AggregationQuery {
  aggregations?: { alias: string; count?: object }[]
  structuredQuery?: StructuredQuery
}
