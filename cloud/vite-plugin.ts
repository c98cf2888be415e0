import { type Logger, loadEnv, type Plugin } from 'vite'
import { GAPI_SCRIPT } from './pages.ts'
import { isLocalCloud, type LocalCloud, startCloud } from './server.ts'

const FIRST_PORT = 9190

/** Starts the local cloud with the dev server, unless a hosted project's keys are set. Builds contain nothing of it. */
export function localCloud(): Plugin {
  let port = FIRST_PORT
  let cloud: LocalCloud | undefined

  async function start(logger: Logger): Promise<void> {
    try {
      cloud = await startCloud({
        port,
        folder: '.local-cloud',
        open: true,
        onMail: mail => logger.info(`\n  Mail for ${mail.email}: ${mail.link}\n`),
      })
      logger.info(`  ➜  Cloud:   port ${port}, data in .local-cloud`)
    } catch (problem) {
      const { code, message } = problem as NodeJS.ErrnoException
      if (code !== 'EADDRINUSE') return logger.error(`  The local cloud cannot start: ${message}`)
      if (await isLocalCloud(port)) {
        return logger.info(`  ➜  Cloud:   port ${port}, shared with the dev server that started it`)
      }
      // Some other program has the port.
      port++
      return start(logger)
    }
  }

  return {
    name: 'local-cloud',
    apply: (_, { command, mode }) => command === 'serve' && !loadEnv(mode, process.cwd()).VITE_CLOUD_API_KEY,
    configureServer(server) {
      // Vite sets up a restarted server while the old one and its cloud still run: so wait until the new one listens.
      server.httpServer?.once('listening', () => start(server.config.logger))
      server.httpServer?.once('close', () => cloud?.close())
    },
    transformIndexHtml: () => [
      { tag: 'script', children: `globalThis.velmarCloudPort = ${port}`, injectTo: 'head-prepend' },
      { tag: 'script', children: GAPI_SCRIPT, injectTo: 'head-prepend' },
    ],
  }
}
