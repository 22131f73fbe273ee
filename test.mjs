// What `npm test` runs: types, lint, the order of rooms, tests, and a driver's day in a real browser.
import { findChromium } from './tools/chromium.mjs'
import { installPackages, run } from './tools/run.mjs'

installPackages()
process.env.CHROMIUM = findChromium()

run('npm', 'run', '--silent', 'check')
run('npx', 'vitest', 'run')
run('npx', 'vite', 'build', '--logLevel', 'warn')
run('npx', 'playwright', 'test')
