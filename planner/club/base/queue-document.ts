import { sentenceOf } from '../../core/cloud/cloud-error.ts'
import { encodeCloudDoc } from '../../core/cloud/encode.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { updateDoc } from '../../core/cloud/update-doc.ts'

/**
 * Why something was not saved; an empty text when nothing was wrong, or nothing had to be done. It is a promise while
 * the device still has to store the document, for which it may have no room.
 */
export type Outcome = string | Promise<string>

/**
 * Saves a change, or returns why it can't be stored. `document` isn't written: it only shows beforehand whether the result
 * would be too large. What is written is made by `change` from the latest stored document, perhaps another device's; if
 * `change` returns `undefined`, nothing is written. `otherwise` is the message for errors that have none of their own.
 */
export function queueDocument(
  cloud: CloudStore,
  path: string,
  document: object,
  otherwise: string,
  change: (stored: unknown) => object | undefined,
): Outcome {
  try {
    encodeCloudDoc(document)
  } catch (error) {
    return sentenceOf(error, otherwise)
  }
  return outcomeOf(updateDoc(cloud, path, change), otherwise)
}

export function outcomeOf(saving: Promise<unknown>, otherwise: string): Promise<string> {
  return saving.then(
    () => '',
    error => sentenceOf(error, otherwise),
  )
}
