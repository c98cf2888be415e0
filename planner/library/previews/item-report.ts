import { sortBlocksByPart } from '../../core/blocks/block.ts'
import { latestOf } from '../../core/cloud/patient-read.ts'
import type { CloudStore, CollectionSnapshot } from '../../core/cloud/store.ts'
import { loadExerciseBody } from '../../core/exercises/exercise-library.ts'
import { blocksOf, openSessionBlocks } from '../../core/sessions/session-blocks.ts'
import { placesOfSession } from '../../core/sessions/session-store.ts'
import { todayIso } from '../../core/time/dates.ts'
import { defaultReportName, type ReportInput } from '../../report/pdf/report-input.ts'
import { chainOfFolder, folderOfSession } from '../filing/chains.ts'
import { sessionShownPlace } from './session-dates.ts'

/** A saved session or a library exercise, as far as a list knows it. */
export interface Named {
  readonly id: string
  readonly name: string
}

/** What an item's preview and its report are made of. */
export interface ItemReport {
  readonly fileName: string
  readonly heading: Omit<ReportInput, 'blocks'>
  /** If the device's copy is out of date, it is passed to `meanwhile`, to be shown until the server answers. */
  load(store: CloudStore, tree: string, meanwhile?: (input: ReportInput) => void): Promise<ReportInput>
}

export function sessionReport({ id, name }: Named): ItemReport {
  const place = sessionShownPlace(placesOfSession(id), chainOfFolder(folderOfSession(id)), todayIso())
  const heading = { ...place, title: name }
  return {
    fileName: defaultReportName('tr', name, place.date),
    heading,
    async load(store, tree, meanwhile) {
      const session = store.doc(`${tree}/saved/${id}`)
      const inputOf = ({ docs }: CollectionSnapshot) => ({
        ...heading,
        // An exercise may have got another part when it was sent here from another session.
        blocks: sortBlocksByPart(blocksOf(docs)),
      })
      const opened = await openSessionBlocks(store, tree, id)
      const show = (copy: CollectionSnapshot) => meanwhile?.(inputOf(copy))
      return inputOf(await latestOf(opened, session.collection('blocks'), session, show))
    },
  }
}

export function exerciseReport({ id, name }: Named): ItemReport {
  const heading = { title: name }
  return {
    fileName: defaultReportName('ex', name, ''),
    heading,
    load: async (store, tree) => ({ ...heading, blocks: [await loadExerciseBody(store, tree, id)] }),
  }
}
