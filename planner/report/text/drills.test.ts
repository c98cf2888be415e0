import { expect, test } from 'vitest'
import { isRecord } from '../../core/base/stored.ts'
import { autoTextsOf, drills } from './drills.ts'

/**
 * After changing the wording, update the file with `npm run unit -- planner/report/text -u`, and read the new texts beside
 * their drawings (`drills.sheet.ts`).
 */
test("the drills' texts are those in drills.txt", async () => {
  const texts = drills.map(({ name, block }, at) => [`${at + 1}. ${name}`, ...autoTextsOf(block)].join('\n'))
  await expect(`${texts.join('\n\n')}\n`).toMatchFileSnapshot('drills.txt')
})

test("an arrow that begins at a person's edge gives the same text as one from the middle", () => {
  const { block } = drills.find(({ name }) => name === 'Tres porteros pasan y siguen el balón')!
  const atEdge = (_: string, item: unknown) =>
    isRecord(item) && item.kind === 'pass' ? { ...item, x1: Number(item.x1) + 0.9 } : item
  expect(autoTextsOf(JSON.parse(JSON.stringify(block), atEdge))).toEqual(autoTextsOf(block))
})
