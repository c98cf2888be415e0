import { CloudError, sentenceOf } from '../cloud/cloud-error.ts'
import type { CloudStore } from '../cloud/store.ts'
import { readToChange } from '../cloud/update-doc.ts'
import { teamCloud } from './team-store.ts'

/** Reading and writing the teams' documents. A write returns an empty text, or why it failed. */

const NOT_UPLOADED = new CloudError('velmar/pending').message

export function teamDocPath(tree: string, name: string): string {
  return `${tree}/opts/${name}`
}

export async function readServerTeamDoc(path: string): Promise<unknown> {
  return (await boundCloud().doc(path).getToldByServer()).data()
}

export async function readTeamDoc(path: string): Promise<unknown> {
  return (await readToChange(boundCloud().doc(path))).data()
}

export function writeTeamDoc(path: string, document: object): Promise<string> {
  return reasonOf(teamCloud()?.doc(path).set(document))
}

/** Returns an empty text, or why the write failed. */
export async function reasonOf(write: Promise<void> | undefined): Promise<string> {
  try {
    await write
    return ''
  } catch (error) {
    return sentenceOf(error, NOT_UPLOADED)
  }
}

export async function deleteTeamDoc(path: string): Promise<void> {
  await teamCloud()?.doc(path).delete()
}

export function boundCloud(): CloudStore {
  const cloud = teamCloud()
  if (!cloud) throw new CloudError('velmar/offline-no-data')
  return cloud
}
