import {readdir} from 'node:fs/promises'
import {registerHooks} from 'node:module'
import type {Ratio} from './ratio.ts'

const sources = new URL('../packages/components/src/', import.meta.url).href

/** Our sources shorten names and leave out their ends. The app's bundler knows them, Node doesn't. */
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

/** "counted" leaves out all that is timed: the rest is the same on every machine, however busy. */
const asked = process.argv[2] ?? ''
const isOnlyCounted = asked === 'counted'

type Bench = {
  count?: () => Promise<Ratio[]>
  measure?: () => Promise<Ratio[]>
  /** Builds what the others need. */
  prepare?: () => Promise<unknown>
}

const names = (await readdir(import.meta.dirname)).filter(
  file => file.endsWith('.bench.ts') && (isOnlyCounted || file.includes(asked)),
)
if (names.length === 0) throw new Error(`No bench/*.bench.ts has "${asked}" in its name`)
const files = await Promise.all(
  names.sort().map(async name => ({bench: (await import(`./${name}`)) as Bench, name})),
)
const benches = files.filter(({bench}) => !isOnlyCounted || bench.count)

// Side by side, before anything is timed. What fails here fails again where it is needed.
await Promise.allSettled(benches.map(({bench}) => bench.prepare?.()))

const run = async ({count, measure}: Bench) => {
  const counted = (await count?.()) ?? []
  return isOnlyCounted ? counted : [...counted, ...((await measure?.()) ?? [])]
}

for (const {bench, name} of benches) {
  console.log(`\n${name.replace('.bench.ts', '')}`)
  try {
    for (const {atMost, detail, ratio, what} of await run(bench)) {
      const verdict = atMost === undefined ? '' : ratio <= atMost ? ' ok  ' : ' HIGH'
      if (verdict === ' HIGH') process.exitCode = 1
      const target = atMost === undefined ? '' : ` (at most ${atMost})`
      console.log(`${ratio.toFixed(2).padStart(8)}${verdict.padEnd(6)}${what}${target}; ${detail}`)
    }
  } catch (error) {
    console.log('  could not be measured:', error)
    process.exitCode = 1
  }
}
