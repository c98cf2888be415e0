import { execFileSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'

const MARK = 'node_modules/.installed-for'

/** Installs the packages when they are missing or the lock file has changed since. */
export function ensurePackages() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19)) {
    throw new Error(`Node.js 20.19 or newer is needed; this is ${process.versions.node}.`)
  }
  const lock = readFileSync('package-lock.json', 'utf8')
  if (existsSync(MARK) && readFileSync(MARK, 'utf8') === lock) return
  console.log('Installing packages…')
  try {
    execFileSync('npm', ['ci'], {
      stdio: ['ignore', 'inherit', 'inherit'],
      shell: process.platform === 'win32',
    })
  } catch {
    throw new Error('The packages could not be installed: `npm ci` failed (see above).')
  }
  writeFileSync(MARK, lock)
}
