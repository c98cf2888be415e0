import { expect, test } from 'vitest'
import { importProblems } from './imports.ts'

test.each([
  ['planner/shell/frame/a.ts', "import { b } from '../../core/base/b.ts'"],
  ['planner/core/base/a.ts', "import { b } from '../../../common/b.ts'"],
  ['planner/accounts/profiles/a.ts', "import { b } from '../sign-in/b.ts'"],
  ['planner/report/text/a.ts', "import type {\n  B,\n} from '../../../tesel/model/b.ts'"],
  ['planner/report/text/a.test.ts', "import { b } from '../../../tesel/model/b.ts'"],
  ['planner/report/text/a.sheet.ts', "import { b } from '../../../tesel/model/b.ts'"],
])('%s may %s', (file, source) => {
  expect(importProblems(file, source)).toEqual([])
})

test.each([
  [
    'planner/report/text/a.ts',
    "import { type B, b } from '../../../tesel/model/b.ts'",
    'only types from tesel',
  ],
  [
    'planner/club/page/a.ts',
    "const b = () => import('../../app/b.ts')",
    'planner/app may import planner/club/page',
  ],
  [
    'planner/core/time/a.ts',
    "export { b } from '../cloud/b.ts'",
    'planner/core/cloud may import planner/core/time',
  ],
  ['planner/shell/base/a.ts', "import '../frame/b.css'", 'planner/shell/frame may import'],
  ['common/a.ts', "import type { B } from '../tesel/model/b.ts'", 'common may not import tesel'],
  ['planner/shell/new/a.ts', '', 'planner/shell/new is not in scripts/folder-order.ts'],
])('%s may not %s', (file, source, sentence) => {
  expect(importProblems(file, source)).toEqual([expect.stringContaining(sentence)])
})
