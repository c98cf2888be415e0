import { startCloud } from './server.ts'

/** Starts only the local cloud, without the apps: `tsx cloud/main.ts [port] [folder]`. */
const [port = '9190', folder = '.local-cloud'] = process.argv.slice(2)
const cloud = await startCloud({
  port: Number(port),
  folder,
  onMail: mail => console.log(`mail ${mail.kind} ${mail.email} ${mail.link}`),
})
console.log(`cloud http://127.0.0.1:${cloud.port}`)
