import {readdir} from 'node:fs/promises'
import {registerHooks} from 'node:module'
import type {Ratio} from './ratio.ts'

const sources = new URL('../packages/components/src/', import.meta.url).href

/** Resolves "@/" and imports without a file extension, which Metro supports but Node doesn't. */
registerHooks({
  resolve(specifier, context, next) {
    const name = specifier.replace(/^@\//, sources)
    if (!/^(\.|file:)/.test(name) || /\.\w+$/.test(name)) return next(name, context)
    try {
      return {...next(`${name}.ts`, context), format: 'module-typescript'}
    } catch {
      return next(name, context)
    }
  },
})

/** "counted" only runs benchmarks that count something, whose results don't depend on the machine. */
const filter = process.argv[2] ?? ''
const isOnlyCounted = filter === 'counted'

type Bench = {
  count?: () => Promise<Ratio[]>
  measure?: () => Promise<Ratio[]>
  /** Builds the app or script that the benchmark needs. */
  prepare?: () => Promise<unknown>
}

const names = (await readdir(import.meta.dirname)).filter(
  file => file.endsWith('.bench.ts') && (isOnlyCounted || file.includes(filter)),
)
if (names.length === 0) throw new Error(`There is no bench/*.bench.ts with "${filter}" in its name`)
const files = await Promise.all(
  names.sort().map(async name => ({bench: (await import(`./${name}`)) as Bench, name})),
)
const benches = files.filter(({bench}) => !isOnlyCounted || bench.count)

// All builds run in parallel before anything is timed. Errors are reported later, when a benchmark fails.
await Promise.allSettled(benches.map(({bench}) => bench.prepare?.()))

const run = async ({count, measure}: Bench) => {
  const counted = (await count?.()) ?? []
  return isOnlyCounted ? counted : [...counted, ...((await measure?.()) ?? [])]
}

for (const {bench, name} of benches) {
  console.log(`\n${name.replace('.bench.ts', '')}`)
  try {
    for (const {atMost, detail, ratio, label} of await run(bench)) {
      const verdict = atMost === undefined ? '' : ratio <= atMost ? ' ok  ' : ' HIGH'
      if (verdict === ' HIGH') process.exitCode = 1
      const target = atMost === undefined ? '' : ` (at most ${atMost})`
      console.log(`${ratio.toFixed(2).padStart(8)}${verdict.padEnd(6)}${label}${target}; ${detail}`)
    }
  } catch (error) {
    console.log('  failed:', error)
    process.exitCode = 1
  }
}
