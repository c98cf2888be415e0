import { checkAccess, type IdClaims } from './access.ts'
import { type Change, type Document, type Documents, pathOf } from './documents.ts'
import { find, matches, type Query, readQuery, type StructuredQuery } from './query.ts'
import { ServiceError } from './service-error.ts'
import type { TestControls } from './test-controls.ts'
import { microsToTime, timeToMicros } from './values.ts'
import type { Stream } from './web-channel.ts'

interface AddTarget {
  targetId: number
  documents?: { documents: string[] }
  query?: { parent: string; structuredQuery: StructuredQuery }
  resumeToken?: string
}

interface Target {
  /** A target watches either single documents, by their names, or a query. */
  names?: string[]
  query?: Query
}

/**
 * Answers most reads of the web client. For each, the client adds a target, is sent the documents, and removes the target
 * again. As long as a target stays, the client is also sent later changes.
 */
export class ListenStream implements Stream {
  private readonly asked = new Map<number, AddTarget>()
  /** The targets whose documents have been sent: from now on, their changes are sent, too. */
  private readonly targets = new Map<number, Target>()
  private readonly unsubscribe: () => void

  constructor(
    private readonly who: IdClaims | undefined,
    private readonly documents: Documents,
    private readonly testControls: TestControls,
    private readonly send: (message: object) => void,
  ) {
    this.unsubscribe = documents.onCommit(changes => this.sendChanges(changes))
  }

  receive(message: { addTarget?: AddTarget; removeTarget?: number }): void {
    if (message.addTarget) void this.add(message.addTarget)
    if (message.removeTarget) {
      this.asked.delete(message.removeTarget)
      this.targets.delete(message.removeTarget)
      this.sendTargetChange('REMOVE', message.removeTarget)
    }
  }

  close(): void {
    this.unsubscribe()
  }

  private async add(asked: AddTarget): Promise<void> {
    const { targetId } = asked
    this.asked.set(targetId, asked)
    this.sendTargetChange('ADD', targetId)
    const isWanted = () => this.asked.get(targetId) === asked
    try {
      const target = readTarget(asked)
      for (const name of target.names ?? [target.query!.collection]) {
        checkAccess(this.who, target.query ? `${name}/` : name)
        await this.testControls.delayOrRefuse(pathOf(name), 'read')
      }
      if (isWanted()) this.answer(targetId, target, asked.resumeToken)
    } catch (problem) {
      const { streamCode, message } = ServiceError.from(problem)
      if (!isWanted()) return
      this.asked.delete(targetId)
      this.sendTargetChange('REMOVE', targetId, { cause: { code: streamCode, message } })
    }
  }

  private answer(targetId: number, target: Target, resumeToken: string | undefined): void {
    this.targets.set(targetId, target)
    if (target.query) this.answerQuery(targetId, target.query, resumeToken)
    for (const name of target.names ?? []) {
      const document = this.documents.get(name)
      if (document) this.sendDocument(document, targetId)
      else this.send({ documentDelete: { document: name, ...this.readTime(), removedTargetIds: [targetId] } })
      this.testControls.logAccess('document', pathOf(name), 1)
    }
    this.sendTargetChange('CURRENT', targetId, this.snapshot())
    this.send({ targetChange: this.snapshot() })
  }

  /**
   * Sends the documents that the client lacks, and how many match in all. A client that holds more than that knows that some
   * no longer match.
   */
  private answerQuery(targetId: number, query: Query, resumeToken: string | undefined): void {
    const known = resumeToken ? Number(Buffer.from(resumeToken, 'base64').toString()) : 0
    const found = find(query, this.documents)
    const news = found.filter(document => timeToMicros(document.updateTime) > known)
    for (const document of news) this.sendDocument(document, targetId)
    if (known) this.send({ filter: { targetId, count: found.length } })
    this.testControls.logAccess(query.where ? 'query' : 'collection', pathOf(query.collection), news.length)
  }

  private sendChanges(changes: Change[]): void {
    let heard = false
    for (const { name, before, after } of changes) {
      const shownIn: number[] = []
      const goneFrom: number[] = []
      for (const [targetId, { names, query }] of this.targets) {
        const is = names ? names.includes(name) && !!after : matches(query!, after)
        const was = names ? names.includes(name) && !!before : matches(query!, before)
        if (is) shownIn.push(targetId)
        else if (was) goneFrom.push(targetId)
      }
      if (shownIn.length > 0) {
        this.send({ documentChange: { document: after, targetIds: shownIn, removedTargetIds: goneFrom } })
      } else if (goneFrom.length > 0) {
        const gone = { document: name, ...this.readTime(), removedTargetIds: goneFrom }
        this.send(after ? { documentRemove: gone } : { documentDelete: gone })
      }
      heard ||= shownIn.length + goneFrom.length > 0
    }
    if (heard) this.send({ targetChange: this.snapshot() })
  }

  private sendDocument(document: Document, targetId: number) {
    this.send({ documentChange: { document, targetIds: [targetId] } })
  }

  private sendTargetChange(targetChangeType: string, targetId: number, more: object = {}) {
    this.send({ targetChange: { targetChangeType, targetIds: [targetId], ...more } })
  }

  private snapshot() {
    const now = this.documents.now()
    return { resumeToken: Buffer.from(String(now)).toString('base64'), readTime: microsToTime(now) }
  }

  private readTime() {
    return { readTime: microsToTime(this.documents.now()) }
  }
}

function readTarget({ documents, query }: AddTarget): Target {
  if (documents) return { names: documents.documents }
  return { query: readQuery(query!.parent, query!.structuredQuery) }
}
