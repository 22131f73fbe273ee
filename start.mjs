// What `npm start` runs: installs what is missing, builds the app and serves it with the simulated server.
import { installPackages } from './tools/run.mjs'

installPackages()

const { build, runnerImport } = await import('vite')
await build({ logLevel: 'warn' })
const { module } = await runnerImport('./simulator/index.ts')
const simulator = await module.startSimulator({
  port: Number(process.env.PORT ?? 8080),
  host: process.env.HOST,
  files: 'dist',
})

console.log(`
  The app                 ${simulator.origin}
  Its server              ${simulator.url}
  What the server gets    ${simulator.origin}/simulator
`)
