import { runnerImport } from 'vite'

/** Starts the simulated server where HOST and PORT say. */
export async function startSimulator(options) {
  const { module } = await runnerImport('./simulator/index.ts')
  const port = Number(process.env.PORT ?? 8080)
  try {
    return await module.startSimulator({ port, host: process.env.HOST, ...options })
  } catch (error) {
    if (error.code !== 'EADDRINUSE') throw error
    console.error(`Port ${port} is taken: name another one in the variable PORT.`)
    process.exit(1)
  }
}
