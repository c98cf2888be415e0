import { execFileSync, spawnSync } from 'node:child_process'
import { accessSync, constants, existsSync, statSync } from 'node:fs'
import { delimiter, join } from 'node:path'

/** The first is made for tests, and the quickest: the others spend most of their time on the window around each page. */
const NAMES = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
]

/** The browser that the tests drive: the one named in VELMAR_CHROMIUM, one on the PATH, or none. */
export function findChromium() {
  const named = process.env.VELMAR_CHROMIUM
  if (named) {
    if (!isProgram(named)) throw new Error(`VELMAR_CHROMIUM names "${named}", which is no program.`)
    return named
  }
  const folders = (process.env.PATH ?? '').split(delimiter)
  return NAMES.flatMap(name => folders.map(folder => join(folder, name))).find(isProgram)
}

const APT = '/usr/bin/apt-get'

/** Finds a browser or installs one: Debian's package where this user may, else the test tool's own download. */
export function ensureChromium() {
  if (findChromium() || playwrightHasOwn()) return
  console.log('Installing Chromium for the browser tests…')
  if (process.getuid?.() === 0 && isProgram(APT)) {
    run(APT, ['update', '-qq'])
    for (const name of ['chromium-headless-shell', 'chromium']) {
      if (run(APT, ['install', '-y', '-qq', '--no-install-recommends', name]) && findChromium()) return
    }
  }
  const testTool = join('node_modules', '@playwright', 'test', 'cli.js')
  if (run(process.execPath, [testTool, 'install', 'chromium'])) return
  throw new Error(
    'No Chromium was found and none could be installed: install one, or name it in VELMAR_CHROMIUM.',
  )
}

function playwrightHasOwn() {
  const ask = "process.stdout.write(require('@playwright/test').chromium.executablePath())"
  return existsSync(execFileSync(process.execPath, ['-e', ask], { encoding: 'utf8' }))
}

/** Tells whether a command succeeded. Its errors are hidden: `ensureChromium` reports once, after the last try. */
function run(command, args) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  return spawnSync(command, args, { stdio: ['ignore', 'inherit', 'ignore'], env }).status === 0
}

function isProgram(file) {
  try {
    accessSync(file, constants.X_OK)
    return statSync(file).isFile()
  } catch {
    return false
  }
}
