// Says where in the sources the lines of an error report's stack are: docs/building.md tells when to use it.
import { readFileSync } from 'node:fs'
import { SourceMap } from 'node:module'

const places = /[^\s(@]*\/assets\/([\w-]+\.js):(\d+):(\d+)/g

function findSource(place, file, line, column) {
  const map = new SourceMap(JSON.parse(readFileSync(`dist/assets/${file}.map`, 'utf8')))
  const { originalSource, originalLine, originalColumn } = map.findEntry(line - 1, column - 1)
  return originalSource
    ? `${originalSource.replace(/^(\.\.\/)+/, '')}:${originalLine + 1}:${originalColumn + 1}`
    : place
}

console.log(readFileSync(0, 'utf8').replace(places, findSource))
