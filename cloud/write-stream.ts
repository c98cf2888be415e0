import { checkAccess, type IdClaims, refuseLateRepeats } from './access.ts'
import { type Documents, nameOf, pathOf, type Write } from './documents.ts'
import { ServiceError } from './service-error.ts'
import type { TestControls } from './test-controls.ts'
import type { Stream } from './web-channel.ts'

interface WriteMessage {
  database?: string
  streamToken?: string
  writes?: Write[]
}

/** Batches of writes, carried out and answered strictly in order. */
export class WriteStream implements Stream {
  private queue = Promise.resolve()
  private isClosed = false
  private batches = 0

  constructor(
    private readonly who: IdClaims | undefined,
    private readonly documents: Documents,
    private readonly testControls: TestControls,
    private readonly send: (message: object) => void,
  ) {}

  receive(message: WriteMessage): void {
    if (!message.writes) {
      this.send({ streamId: '0', streamToken: this.token() })
      return
    }
    const { writes } = message
    this.queue = this.queue.then(() => this.carryOut(writes))
  }

  close(): void {
    this.isClosed = true
  }

  /** After a refusal the batches that follow are ignored: the client sends them again in a new stream. */
  private async carryOut(writes: Write[]): Promise<void> {
    if (this.isClosed) return
    try {
      const result = await commit(writes, this.who, this.documents, this.testControls)
      this.send({ streamToken: this.token(), ...result })
    } catch (problem) {
      this.isClosed = true
      this.send(ServiceError.from(problem).body)
    }
  }

  private token() {
    return Buffer.from(String(this.batches++)).toString('base64')
  }
}

export async function commit(
  writes: Write[],
  who: IdClaims | undefined,
  documents: Documents,
  testControls: TestControls,
): Promise<object> {
  const names = writes.map(write => {
    const name = nameOf(write)
    if (!name) throw new ServiceError('UNIMPLEMENTED', 'The local cloud only sets and deletes documents.')
    checkAccess(who, name)
    return name
  })
  // The writes of a commit travel together: a delay set by a test holds them up once, not one after the other.
  await Promise.all(names.map(name => testControls.delayOrRefuse(pathOf(name), 'write')))
  refuseLateRepeats(who, writes, documents)
  const result = documents.commit(writes)
  for (const write of writes) {
    if (write.delete) testControls.logAccess('delete', pathOf(write.delete), 1)
    if (write.update) testControls.logAccess('write', pathOf(write.update.name), 1)
  }
  return result
}
