import {readdir} from 'node:fs/promises'
import {registerHooks} from 'node:module'
import type {Ratio} from './ratio.ts'

/** Our sources leave out the ends of file names, which the app's bundler adds and Node doesn't. */
registerHooks({
  resolve(specifier, context, next) {
    if (!specifier.startsWith('.') || /\.\w+$/.test(specifier)) return next(specifier, context)
    try {
      return {...next(`${specifier}.ts`, context), format: 'module-typescript'}
    } catch {
      return next(specifier, context)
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
