import { expect, test } from 'vitest'
import { MemoryServer } from '../../core/cloud/memory-client.ts'
import { getFolderStore } from '../../core/folders/folder-store.ts'
import { showTree } from '../../core/shown-tree.ts'
import { queueForTree } from './follow-teams.ts'

const ANA = 'data/users/u1/a_u1_plan'
const LUIS = 'data/users/u1/a_u1_pf_luis'

test("folders change one after the other, and never in another profile's tree", async () => {
  const { store } = new MemoryServer().device()
  const done: string[] = []
  const change = (name: string) => async () => {
    expect(getFolderStore()).toMatchObject({ tree: ANA, loaded: true })
    await Promise.resolve()
    done.push(name)
  }
  showTree(ANA)
  const first = queueForTree(store, ANA, change('first'))
  const failing = queueForTree(store, ANA, async () => {
    throw new Error('refused')
  })
  const second = queueForTree(store, ANA, change('second'))
  await expect(failing).rejects.toThrow('refused')
  await Promise.all([first, second])

  const late = queueForTree(store, ANA, change('late'))
  showTree(LUIS)
  await late
  expect(done).toEqual(['first', 'second'])
})
