import { sentenceOf } from '../core/cloud/cloud-error.ts'
import { encodeCloudDoc } from '../core/cloud/encode.ts'
import type { CloudStore } from '../core/cloud/store.ts'

/** Queues a document, or answers why it can't be stored. What fails on its way is the cloud's to report. */
export function queueDocument(cloud: CloudStore, path: string, document: object, otherwise: string): string {
  try {
    encodeCloudDoc(document)
  } catch (error) {
    return sentenceOf(error, otherwise)
  }
  cloud
    .doc(path)
    .set(document)
    .catch(() => {})
  return ''
}
