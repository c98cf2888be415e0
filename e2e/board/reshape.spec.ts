import type { ConeItem, LineItem } from '../../tesel/model/types.ts'
import { expect, test } from './editor.ts'
import { line, token } from './items.ts'

test('arrows and shot cones are reshaped by their handles', async ({ coach, page }) => {
  await test.step('handles bend an arrow, tie it to a person and move its number; a button swaps its ends', async () => {
    await coach.open([line('l', [-10, 12], [2, 12], { n: 1 }), token('a', 10, 16)])
    await coach.tap(-8, 12)
    await coach.dragHandle('mid', 0, 3)
    expect(await coach.item('l')).toMatchObject({ cx: -4, cy: 18 })
    await coach.dragHandle('num', -3, 0)
    expect((await coach.item<LineItem>('l')).nt).toBeLessThan(0.35)
    await coach.dragHandle('p2', 7.3, 4)
    expect(await coach.item('l')).toMatchObject({ a2: { id: 'a', k: 6 } })
    expect(await coach.undoSteps()).toBe(3)

    await page.locator('#pop [data-act=flip]').click()
    expect(await coach.item('l')).toMatchObject({ x2: -10, y2: 12, a1: { id: 'a' } })
    await coach.tap(0, 24)
    await coach.drag([10, 16], [10, 22])
    expect((await coach.item<LineItem>('l')).y1).toBeCloseTo(22, 1)
  })

  await test.step('a shot cone can be given another shooter, but can’t be moved to an empty spot', async () => {
    const cone: ConeItem = {
      id: 'c',
      t: 'cone',
      color: '#FF5A4E',
      a: { post: 0 },
      b: { post: 1 },
      s: { id: 'a' },
    }
    await coach.open([token('a', 0, 14), token('b', 10, 14), token('gk', 0, 4, { kind: 'gk' }), cone])
    await coach.page.evaluate(() => {
      editor.session.sel = 'c'
      editor.renderBoard()
    })
    await coach.dragHandle('cs', -8, 4)
    expect(await coach.item('c')).toMatchObject({ s: { id: 'a' } })
    await coach.dragHandle('cs', 9.5, 0)
    expect(await coach.item('c')).toMatchObject({ s: { id: 'b' }, pts: [{}, {}, { x: 10, y: 14 }] })
    // `dp` is where a corner is during a drag: it must not stay in the item.
    expect(await coach.item('c')).not.toHaveProperty('dp')
    await coach.dragHandle('cs', -10, 0)
    await coach.dragHandle('reach', 0.72, 0)
    expect(await coach.item('c')).toMatchObject({ reach: 2.2 })
  })
})
