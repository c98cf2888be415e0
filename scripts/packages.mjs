import { execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'

/** Installs the packages when they are missing or the lock file asks for others. */
export function ensurePackages() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19)) {
    throw new Error(`Node.js 20.19 or newer is needed; this is ${process.versions.node}.`)
  }
  if (process.cwd().includes('#')) throw new Error('The path of this folder must not contain "#".')
  if (areInstalled()) return
  console.log('Installing packages…')
  try {
    execFileSync('npm', ['ci', '--include=dev'], {
      stdio: ['ignore', 'inherit', 'inherit'],
      shell: process.platform === 'win32',
    })
  } catch {
    throw new Error('The packages could not be installed: `npm ci` failed (see above).')
  }
}

/** Compares the lock file with npm's own list of what it has installed. Optional packages are for some machines only. */
function areInstalled() {
  try {
    const installed = packagesIn('node_modules/.package-lock.json')
    return Object.entries(packagesIn('package-lock.json')).every(
      ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
    )
  } catch {
    return false
  }
}

const packagesIn = lock => JSON.parse(readFileSync(lock, 'utf8')).packages
