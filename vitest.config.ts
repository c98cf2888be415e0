import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: { include: ['{common,cloud,planner,tesel,fisico,scripts}/**/*.test.{ts,tsx}'] },
})
