import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/chromium.mjs'

export default defineConfig({
  testDir: 'e2e',
  globalSetup: './e2e/serve.ts',
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  // A browser that a busy machine held up gets a second chance there, and the report says so.
  retries: process.env.CI ? 1 : 0,
  workers: process.env.VELMAR_WORKERS ? Number(process.env.VELMAR_WORKERS) : '75%',
  // Only there to end a test that hangs: a busy machine must not decide one.
  timeout: 420_000,
  expect: { timeout: 10_000 },
  reporter: [['list']],
  projects: [
    { name: 'flows', testIgnore: '**/*.speed.spec.ts' },
    // Benchmarks run alone, by `npm run speed`: no clock decides `npm test`.
    { name: 'speed', testMatch: '**/*.speed.spec.ts', retries: 0, workers: 1 },
  ],
  use: {
    // A wait that can't end says so within a minute.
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
        // Beyond its window the browser lets no page hold back a finger's scrolling.
        '--window-size=1400,1300',
      ],
    },
  },
})
