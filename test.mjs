// What `npm test` runs: types, lint, the order of rooms, tests, and a driver's day in a real browser.
import { installPackages, run } from './tools/run.mjs'

installPackages()

run('npm', 'run', '--silent', 'check')
run('npm', 'run', '--silent', 'test:unit')
run('npm', 'run', '--silent', 'test:browser')
