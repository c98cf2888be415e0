import { ensurePackages } from './packages.mjs'

/** `npm start`: installs what is missing, then starts the dev server with the local cloud. */
try {
  ensurePackages()
  const { createServer } = await import('vite')
  const server = await createServer()
  await server.listen()
  server.printUrls()
} catch (problem) {
  console.error(problem instanceof Error ? problem.message : problem)
  process.exit(1)
}
