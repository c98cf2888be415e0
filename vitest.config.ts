import { defineConfig } from 'vitest/config'

// The coaches' time zone, as in the browser tests. In the computer's own, a time could lie on another day.
process.env.TZ = 'Europe/Madrid'

export default defineConfig({
  test: {
    include: ['{common,cloud,planner,tesel,fisico,scripts}/**/*.test.{ts,tsx}'],
    // Threads start faster than processes, and there is one for every test file.
    pool: 'threads',
    // Only there to end a test that hangs: none may fail because the machine is busy.
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
})
