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

const measureFile = async (file: string): Promise<Ratio[]> => {
  const {measure} = await import(`./${file}`)
  return measure()
}

const asked = process.argv[2] ?? ''
const files = (await readdir(import.meta.dirname)).filter(
  file => file.endsWith('.bench.ts') && file.includes(asked),
)

for (const file of files.sort()) {
  console.log(`\n${file.replace('.bench.ts', '')}`)
  try {
    for (const {atMost, detail, ratio, what} of await measureFile(file)) {
      const verdict = atMost === undefined ? '' : ratio <= atMost ? ' ok  ' : ' HIGH'
      const target = atMost === undefined ? '' : ` (at most ${atMost})`
      console.log(`${ratio.toFixed(2).padStart(8)}${verdict.padEnd(6)}${what}${target}; ${detail}`)
    }
  } catch (error) {
    console.log('  could not be measured:', error)
  }
}
