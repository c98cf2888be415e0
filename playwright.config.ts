import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/chromium.mjs'

export default defineConfig({
  testDir: 'e2e',
  globalSetup: './e2e/serve.ts',
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  // On a busy machine a test may fail for being held up: it is run once more, and the report says so.
  retries: 1,
  workers: process.env.VELMAR_WORKERS ? Number(process.env.VELMAR_WORKERS) : '75%',
  // Only there to end a test that hangs: none may fail because the machine is busy.
  timeout: 900_000,
  expect: { timeout: 10_000 },
  reporter: [['list']],
  projects: [
    { name: 'flows', testIgnore: '**/*.speed.spec.ts' },
    // Benchmarks run one at a time, with `npm run speed`. `npm test` leaves them out, as times depend on the machine.
    { name: 'speed', testMatch: '**/*.speed.spec.ts', retries: 0, workers: 1 },
  ],
  use: {
    // An action that waits in vain fails after a minute, and says what it waited for.
    actionTimeout: 60_000,
    navigationTimeout: 60_000,
    locale: 'es-ES',
    timezoneId: 'Europe/Madrid',
    viewport: { width: 1280, height: 800 },
    launchOptions: {
      executablePath: findChromium(),
      args: [
        '--disable-gpu',
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-sync',
        // Larger than every viewport: in one that extends beyond the window, pages can't keep a touch from scrolling.
        '--window-size=1400,1300',
      ],
    },
  },
})
