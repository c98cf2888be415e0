import { sentenceOf } from '../../core/cloud/cloud-error.ts'
import { encodeCloudDoc } from '../../core/cloud/encode.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { updateDoc } from '../../core/cloud/update-doc.ts'

/**
 * Queues a document, or answers why it can't be stored. What fails on its way is the cloud's to report. `change` makes
 * the same of a document that another device may have changed meanwhile, as far as there is anything left to change.
 */
export function queueDocument(
  cloud: CloudStore,
  path: string,
  document: object,
  otherwise: string,
  change?: (stored: unknown) => object | undefined,
): string {
  try {
    encodeCloudDoc(document)
  } catch (error) {
    return sentenceOf(error, otherwise)
  }
  const write = () => cloud.doc(path).set(document)
  const writing = change ? updateDoc(cloud, path, change).catch(write) : write()
  writing.catch(() => {})
  return ''
}
