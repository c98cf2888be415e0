import { defineConfig } from 'vitest/config'

export default defineConfig({
  // Threads start faster than processes, and there is one for every test file.
  test: { pool: 'threads', include: ['{common,cloud,planner,tesel,fisico,scripts}/**/*.test.{ts,tsx}'] },
})
