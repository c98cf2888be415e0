import { exercise, line, material, phase, token } from '../../planner/report/text/test-boards.ts'
import { bundlePage, servePage } from '../bundle.ts'
import { placeCaret } from '../controls.ts'
import { descriptionField, openItem } from '../editing/editor.ts'
import { goTo, stock } from '../library/stock.ts'
import { expect, test } from '../planner/planner.ts'
import { expectUsuallyUnder } from '../speed.ts'
import { workOf, workUntilShown } from '../work.ts'
import type {} from './proposal-page.ts'
import { openReview, storedBoard } from './review.ts'

/** `count` items scattered over the field: as many people as materials and as arrows. */
function manyItems(count: number, seed = 0) {
  const spot = (i: number) => [(((i + seed) * 7.3) % 60) - 30, ((i + seed) * 3.7) % 31] as const
  const people = Array.from({ length: count / 3 }, (_, i) =>
    token(['gk', 'aux', 'pl', 'rv'][i % 4]!, `J${i}`, ...spot(i)),
  )
  return people.flatMap((person, i) => [
    person,
    material(['cone', 'pole', 'ring'][i % 3]!, ...spot(i + 500)),
    line(['pass', 'shot', 'run'][i % 3]!, spot(i), i % 2 ? spot(i + 900) : people.at(i - 5)!),
  ])
}

test('proposing texts from four full boards is quick', async ({ page, context }) => {
  await servePage(context, 'proposal.html', await bundlePage(`${import.meta.dirname}/proposal-page.ts`))
  await page.goto('proposal.html')
  const runs = 5
  async function workOfProposing(count: number) {
    const ph = [1, 2, 3].map(seed => phase(`f${seed}`, manyItems(count, seed)))
    const block = await page.evaluateHandle(block => block, exercise(manyItems(count), { cx: true, ph }))
    const task = () =>
      block.evaluate((block, length) => void Array.from({ length }, () => propose(block)), runs)
    return (await workOf(page, task)) / runs
  }

  // The first run isn't measured: it is slower, which would make the ratio below look too good.
  await workOfProposing(150)
  await expectUsuallyUnder(async () => {
    const usualWork = await workOfProposing(150)
    return [
      ['150 items on each', usualWork, 20],
      ['300 items on each, against that', (await workOfProposing(300)) / usualWork, 5, 'times'],
    ]
  })
})

test('typing in a text of 600 words whose changes are marked is quick', async ({ page, planner, cloud }) => {
  const library = await stock(page, cloud, planner.martaTree)
  const text = Array.from({ length: 90 }, (_, i) => `Luego, J${i} pasa fuerte a J${i + 1}.`).join(' ')
  library.exercise('e', 'Largo', { text, ...storedBoard(manyItems(150)) })
  await planner.enter(page)
  await goTo(page, 'Ejercicios')
  await openItem(page, 'Largo')
  const description = descriptionField(await openReview(page))
  expect((await description.inputValue()).split(' ').length).toBeGreaterThan(600)
  // At the beginning of the text the comparison takes longest: there is no common start that it can skip.
  await placeCaret(description, 0)

  await expectUsuallyUnder(async () => [
    ['a key', await workUntilShown(page, () => page.keyboard.press('x')), 50],
  ])
})
