import { expect, test } from 'vitest'
import type { ClubDraft, DraftTeam } from '../base/club-draft.ts'
import { emptyClubIdentity } from '../base/documents.ts'
import { isEmptyStep } from './setup-steps.ts'

const team = (hid: boolean) => ({ n: 'Juvenil', hid }) as DraftTeam

test.each<[Parameters<typeof isEmptyStep>[0], Partial<ClubDraft>, boolean]>([
  ['ident', { name: ' ', info: { sc: [], en: 'La Vega' } }, true],
  ['ident', { info: { sc: ['ig'] } }, false],
  ['inst', { name: 'Robledal', info: { ec: 'Bilbao', cp: [] } }, true],
  ['inst', { info: { sd: 'Lezama' } }, false],
  ['kits', { info: { eq: [team(true)] } }, true],
  ['org', { info: { eq: [team(true), team(false)] } }, false],
])('step %s with %j is empty: %s', (step, fields, isEmpty) => {
  expect(isEmptyStep(step, { ...emptyClubIdentity(), info: {}, resetSecs: [], ...fields })).toBe(isEmpty)
})
