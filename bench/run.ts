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

const measureFile = async (file: string): Promise<Ratio[]> => {
  const {count, measure} = await import(`./${file}`)
  const counted = (await count?.()) ?? []
  return isOnlyCounted ? counted : [...counted, ...((await measure?.()) ?? [])]
}

const files = (await readdir(import.meta.dirname)).filter(
  file => file.endsWith('.bench.ts') && (isOnlyCounted || file.includes(asked)),
)

for (const file of files.sort()) {
  console.log(`\n${file.replace('.bench.ts', '')}`)
  try {
    for (const {atMost, detail, ratio, what} of await measureFile(file)) {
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
