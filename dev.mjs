// What `npm run dev` runs: the simulated server, and the app with hot reload.
import { installPackages } from './tools/run.mjs'

installPackages()

const { createServer } = await import('vite')
const { startSimulator } = await import('./tools/simulator.mjs')
const simulator = await startSimulator()
const vite = await createServer({ server: { host: process.env.HOST } })
await vite.listen()
const [address] = vite.resolvedUrls.local

console.log(`
  The app                 ${address}
  Its server              ${simulator.url}
  What the server gets    ${simulator.origin}/simulator
  All its components      ${address}gallery.html
`)
