// Keeps the house in order: imports run one way, and never in a circle. Part of `npm run check`.
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path/posix'

/**
 * The rooms of these folders, from the roof to the ground. A file imports from its own room and from those below.
 * Tests may use all. A room may stand here before it exists.
 */
const houses = {
  src: `main app
    workflow orders stock payments places stopService
    helpers login documents hours survey plugins
    route equipment routeView driver configuration
    frame calls ui i18n session fragments server persistence
    kit platform store util`,
  'src/route/selectors': 'visit money goods orders places stops tables',
}

const withoutEnding = path => path.replace(/\.tsx?$/, '')
const isTest = file => /\.test$|\/test[^/]*$/.test(file)

/** What each file imports, types too, by their paths without an ending. */
const imports = new Map(
  readdirSync('src', { recursive: true })
    .map(file => join('src', file.replaceAll('\\', '/')))
    .filter(file => /(?<!\.d)\.tsx?$/.test(file))
    .map(file => {
      const found = readFileSync(file, 'utf8').matchAll(/\b(?:from|import|URL)[\s(]*'(\.[^']*)'/g)
      return [withoutEnding(file), [...found].map(([, path]) => withoutEnding(join(dirname(file), path)))]
    }),
)

function findWrongWays([house, list]) {
  const rooms = list.split(/\s+/)
  const roomOf = path =>
    path.startsWith(`${house}/`) ? path.slice(house.length + 1).split('/')[0] : undefined
  const inside = [...imports].filter(([file]) => roomOf(file) && !isTest(file))

  const unknown = new Set(inside.map(([file]) => roomOf(file)).filter(room => !rooms.includes(room)))
  return [
    ...[...unknown].map(
      room =>
        `${house}/${room} isn't in the list of rooms. Add it to tools/rooms.mjs, above all that it uses.`,
    ),
    ...inside.flatMap(([file, paths]) => {
      const room = roomOf(file)
      const above = rooms.slice(0, Math.max(rooms.indexOf(room), 0))
      return paths
        .filter(path => above.includes(roomOf(path)))
        .map(
          path =>
            `${file} imports ${path}, but ${roomOf(path)} lies above ${room}. Move what it needs down, or let the room above hand it in.`,
        )
    }),
  ]
}

const seen = new Set()
function findCircles(file, way = []) {
  if (way.includes(file)) {
    const circle = [...way.slice(way.indexOf(file)), file].join(' → ')
    return [`A circle: ${circle}. Move what they share, often a type, into the one that needs no other.`]
  }
  if (seen.has(file)) return []
  seen.add(file)
  return (imports.get(file) ?? []).flatMap(next => findCircles(next, [...way, file]))
}

const faults = [
  ...Object.entries(houses).flatMap(findWrongWays),
  ...[...imports.keys()].flatMap(file => findCircles(file)),
]
if (faults.length > 0) {
  console.error(faults.join('\n'))
  process.exitCode = 1
}
