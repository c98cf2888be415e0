import { loadEnv, type Plugin } from 'vite'
import { GAPI_SCRIPT } from './pages.ts'
import { type LocalCloud, startCloud } from './server.ts'

const PORT = 9190

/** Starts the local cloud with the dev server, unless a hosted project's keys are set. Nothing of it is built. */
export function localCloud(): Plugin {
  let cloud: LocalCloud | undefined
  return {
    name: 'local-cloud',
    apply: (config, { command }) =>
      command === 'serve' && !loadEnv(config.mode ?? '', process.cwd()).VITE_CLOUD_API_KEY,
    configureServer(server) {
      // A restarted dev server is set up before the old one has closed: only the one that listens starts a cloud.
      server.httpServer?.once('listening', async () => {
        try {
          cloud = await startCloud({
            port: PORT,
            folder: '.local-cloud',
            open: true,
            onMail: mail => server.config.logger.info(`\n  Mail for ${mail.email}: ${mail.link}\n`),
          })
          server.config.logger.info(`  ➜  Cloud:   http://localhost:${cloud.port}/ (data in .local-cloud)`)
        } catch (problem) {
          if ((problem as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw problem
          server.config.logger.warn(`  Port ${PORT} is taken: this app uses the local cloud that runs there.`)
        }
      })
      server.httpServer?.once('close', () => cloud?.close())
    },
    transformIndexHtml: () => [
      { tag: 'script', children: `globalThis.velmarCloudPort = ${PORT}`, injectTo: 'head-prepend' },
      { tag: 'script', children: GAPI_SCRIPT, injectTo: 'head-prepend' },
    ],
  }
}
