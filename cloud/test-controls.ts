import { setTimeout as sleep } from 'node:timers/promises'
import { ServiceError, type Status } from './service-error.ts'

/** Lets tests delay, refuse or lose requests to the local cloud, and logs which documents are read and written. */
export class TestControls {
  readonly log: LogEntry[] = []
  private readonly rules = new Set<Rule>()
  private silenceEnd = Promise.resolve()
  private writeListener: ((path: string) => void) | undefined

  /** Puts a rule in force until the returned function is called. */
  addRule(rule: Rule): () => void {
    this.rules.add(rule)
    return () => this.rules.delete(rule)
  }

  /**
   * Imitates one bar of signal until the returned function is called: connections stay open and new ones are accepted,
   * but nothing gets through in either direction. Afterwards everything that clients still wait for arrives.
   */
  silence(): () => void {
    let letGo = () => {}
    this.silenceEnd = new Promise(resolve => {
      letGo = resolve
    })
    return letGo
  }

  /** Begins a `silence` once the server has carried out the next write to `path`, but before it answers the client. */
  silenceAfter(path: string): Promise<() => void> {
    return new Promise(resolve => {
      this.writeListener = written => {
        if (written !== path) return
        this.writeListener = undefined
        resolve(this.silence())
      }
    })
  }

  /** Waits while `silence` is in force. */
  silenceOver(): Promise<void> {
    return this.silenceEnd
  }

  logAccess(kind: LogEntry['kind'], path: string, documents: number): void {
    this.log.push({ kind, path, documents })
    if (kind === 'write' || kind === 'delete') this.writeListener?.(path)
  }

  /** Waits, throws or never settles, as the rules for `path` and `silence` say. */
  async delayOrRefuse(path: string, kind: 'read' | 'write'): Promise<void> {
    for (const rule of this.rules) {
      if (rule.only && rule.only !== kind) continue
      if (rule.path && path !== rule.path && !path.startsWith(`${rule.path}/`)) continue
      if (rule.delay) await sleep(rule.delay)
      if (rule.drop) await new Promise(() => {})
      if (rule.refuse) throw new ServiceError(rule.refuse, 'Refused by a test.')
    }
    await this.silenceEnd
  }
}

export interface Rule {
  /** A document or collection with all below it, or a sign-in method such as "accounts:signUp"; empty: everything. */
  path: string
  only?: 'read' | 'write'
  /** Milliseconds. */
  delay?: number
  refuse?: Status
  /** The request is never answered. */
  drop?: boolean
}

export interface LogEntry {
  /** `collection` reads all documents, `query` those that match a filter, `names` only their names and some fields. */
  kind: 'document' | 'query' | 'count' | 'names' | 'collection' | 'write' | 'delete'
  path: string
  documents: number
}
