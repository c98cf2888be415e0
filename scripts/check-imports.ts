import { readdirSync, readFileSync } from 'node:fs'
import { sep } from 'node:path'
import { FOLDER_ORDER } from './folder-order.ts'
import { importProblems } from './imports.ts'

/** The second half of `npm run lint`: checks that the apps' imports follow the order of the folders. */
const problems = Object.keys(FOLDER_ORDER)
  .flatMap(app => readdirSync(app, { recursive: true, encoding: 'utf8' }).map(name => `${app}/${name}`))
  .map(file => file.replaceAll(sep, '/'))
  .filter(file => /\.tsx?$/.test(file))
  .flatMap(file => importProblems(file, readFileSync(file, 'utf8')).map(problem => `${file}: ${problem}`))

for (const problem of problems) console.error(problem)
if (problems.length) process.exit(1)
