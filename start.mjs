// What `npm start` runs: installs what is missing, builds the app and serves it with the simulated server.
import { installPackages } from './tools/run.mjs'

installPackages()

const { build } = await import('vite')
const { startSimulator } = await import('./tools/simulator.mjs')
await build({ logLevel: 'warn' })
const simulator = await startSimulator({ files: 'dist' })

console.log(`
  The app                 ${simulator.origin}
  Its server              ${simulator.url}
  What the server gets    ${simulator.origin}/simulator
`)
