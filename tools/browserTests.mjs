// What `npm run test:browser` runs: what is built now, in a real browser. `-- e2e/day.test.ts` runs one file alone.
import { findChromium } from './chromium.mjs'
import { run } from './run.mjs'

process.env.CHROMIUM = findChromium()

run('npx', 'vite', 'build', '--logLevel', 'warn')
run('npx', 'playwright', 'test', ...process.argv.slice(2))
