/** Checks rules for imports that depend on the location of the importing file, which the linter can't. */
import {globSync, readFileSync} from 'node:fs'
import {dirname, join, relative} from 'node:path/posix'

const sources = 'packages/components/src'

/** For example "features/chat". `config` and `translations` are one area each. */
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

/** Screens that an area registers in its `…Screens.ts`. */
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
  // Metro tries ".ts" before ".native.tsx", so that phones would load the web version.
  if (twin !== path && paths.has(twin))
    problems.push(`${twin}: rename it to ".tsx", like its native version`)
}
/** File names without extensions, in lower case. */
const names = new Map<string, string>()
for (const path of paths) {
  const name = path.replace(/(\.d)?\.tsx?$/, '').toLowerCase()
  const other = names.get(name)
  // On macOS, "./Form" would import form.ts instead of Form.tsx.
  if (other) problems.push(`${path}: its name differs from ${other} only in upper and lower case`)
  names.set(name, path)
}
for (const {area, imports, path} of files) {
  for (const {name, target} of imports) {
    const isOwn = areaOf(target) === area
    if (isOwn && name.startsWith('@/'))
      problems.push(`${path}: use a relative import within an area: ${name}`)
    // Files that also run in Node import others with the extension ".ts", since Node doesn't know the "@"
    // aliases.
    if (!isOwn && name.startsWith('.') && !/\.\w+$/.test(name)) {
      const shortName = target.replace(/^(?=\w)/, '@/').replace('../../emulators/src', '@emulators')
      problems.push(`${path}: use "@/" to import from another area: ${shortName}`)
    }
    if (!isOwn && area !== 'features/shell' && screens.has(target)) {
      problems.push(`${path}: don't import another area's screen, navigate to it: ${name}`)
    }
  }
}

if (problems.length) {
  console.log(problems.join('\n'))
  process.exitCode = 1
}
