import { expect, test } from 'vitest'
import { drills, toldOf } from './drills.ts'

/** After a change of the wording: `npm run unit -- planner/report/text -u`, and read the texts beside their drawings. */
test('writes what a coach would of each exercise', async () => {
  const texts = drills.map(({ name, block }, at) => [`${at + 1}. ${name}`, ...toldOf(block)].join('\n'))
  await expect(`${texts.join('\n\n')}\n`).toMatchFileSnapshot('drills.txt')
})
