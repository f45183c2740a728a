/** What the linter can't see of an import, because it depends on where the file stands. */
import {globSync, readFileSync} from 'node:fs'
import {dirname, join, relative} from 'node:path/posix'

const sources = 'packages/components/src'

/** As in "features/chat"; config and translations are one area each. */
const areaOf = (path: string) => /^(config|translations|\w+\/\w+)/.exec(path)?.[0] ?? ''

const files = globSync(`${sources}/**/*.{ts,tsx}`).map(file => {
  const path = relative(sources, file)
  const text = readFileSync(file, 'utf8')
  const imports = Array.from(
    text.matchAll(/(?:from|import\(|import) ?'((?:\.|@\/)[^']+)'/g),
    ([, name]) => ({
      name,
      target: name.startsWith('@/') ? name.slice(2) : join(dirname(path), name),
    }),
  )
  return {area: areaOf(path), imports, path}
})

/** The files that an area's table hands to the navigator. */
const screens = new Set(
  files
    .filter(({path}) => /^features\/\w+\/\w+Screens\.ts$/.test(path))
    .flatMap(({imports}) => imports.map(({target}) => target))
    .filter(target => target.startsWith('features/')),
)

const problems: string[] = []
const paths = new Set(files.map(({path}) => path))
for (const path of paths) {
  const twin = path.replace('.native.tsx', '.ts')
  // The bundler tries all names that end in ".ts" first: phones would get the browser's half.
  if (twin !== path && paths.has(twin)) problems.push(`${twin}: phones need it to end in ".tsx"`)
}
for (const {area, imports, path} of files) {
  for (const {name, target} of imports) {
    const isOwn = areaOf(target) === area
    if (isOwn && name.startsWith('@/'))
      problems.push(`${path}: its own area is named relatively: ${name}`)
    // Node itself reads the few that are named with ".ts", and knows no short names.
    if (!isOwn && name.startsWith('.') && !/\.\w+$/.test(name)) {
      const shortName = target.replace(/^(?=\w)/, '@/').replace('../../emulators/src', '@emulators')
      problems.push(`${path}: another area is named from the top: ${shortName}`)
    }
    if (!isOwn && area !== 'features/shell' && screens.has(target)) {
      problems.push(
        `${path}: draws a screen of another area, where it should call the way there: ${name}`,
      )
    }
  }
}

if (problems.length) {
  console.log(problems.join('\n'))
  process.exitCode = 1
}
