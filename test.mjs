// What `npm test` runs: types, lint, tests, and a driver's day in a real browser.
import { findChromium } from './tools/chromium.mjs'
import { installPackages, run } from './tools/run.mjs'

installPackages()
process.env.CHROMIUM = findChromium()

run('npx', 'tsc', '-p', '.')
run('npx', 'biome', 'check', '--error-on-warnings')
run('npx', 'vitest', 'run')
run('npx', 'vite', 'build', '--logLevel', 'warn')
run('npx', 'playwright', 'test')
