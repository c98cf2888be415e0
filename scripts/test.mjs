import { spawnSync } from 'node:child_process'
import { ensureChromium } from './chromium.mjs'
import { ensurePackages } from './packages.mjs'

/** `npm test`: installs what is missing, then runs every check, and stops at the first that fails. */
const CHECKS = ['types', 'lint', 'unit', 'build', 'e2e']

try {
  ensurePackages()
  ensureChromium()
  for (const check of CHECKS) {
    console.log(`\n── ${check}`)
    const { status } = spawnSync('npm', ['run', '--silent', check], {
      stdio: 'inherit',
      shell: process.platform === 'win32',
    })
    if (status !== 0) throw new Error(`\n"npm run ${check}" failed.`)
  }
} catch (problem) {
  console.error(problem instanceof Error ? problem.message : problem)
  process.exit(1)
}
