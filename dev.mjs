// What `npm run dev` runs: the simulated server, and the app with hot reload.
import { installPackages } from './tools/run.mjs'

installPackages()

const { createServer, runnerImport } = await import('vite')
const { module } = await runnerImport('./simulator/index.ts')
const host = process.env.HOST
const simulator = await module.startSimulator({ port: Number(process.env.PORT ?? 8080), host })
const vite = await createServer({ server: { host } })
await vite.listen()
const [address] = vite.resolvedUrls.local

console.log(`
  The app                 ${address}
  Its server              ${simulator.url}
  What the server gets    ${simulator.origin}/simulator
  All its components      ${address}gallery.html
`)
