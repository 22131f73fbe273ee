import { runnerImport } from 'vite'

await runnerImport('./bench/run.ts')
await runnerImport('./bench/queue.ts')
