/** All static checks. */
import {capture} from './run.ts'

const checks: [name: string, program: string, args: string[]][] = [
  ['format', 'prettier', ['--check', '--cache', '--log-level', 'warn', '.']],
  ['lint and import cycles', 'oxlint', []],
  ['types in the browser', 'tsc', ['-p', 'tsconfig.json']],
  ['types on phones', 'tsc', ['-p', 'tsconfig.native.json']],
  ['types of the local back end', 'tsc', ['-p', 'packages/emulators/tsconfig.json']],
  // Importing this file has no side effects. Node needs file extensions in imports, which TypeScript doesn't
  // check.
  ['files of the local back end', 'node', ['packages/emulators/src/startEmulators.ts']],
  ['names of imports', 'node', ['scripts/checkImports.ts']],
  ['texts', 'node', ['scripts/checkTexts.ts']],
]

const outcomes = await Promise.all(
  checks.map(async ([name, program, args]) => ({name, ...(await capture(program, args))})),
)

for (const {name, output, status} of outcomes) {
  console.log(`${status === 0 ? 'ok    ' : 'FAILED'} ${name}`)
  if (status !== 0) console.log(output)
}
process.exitCode = outcomes.some(({status}) => status !== 0) ? 1 : 0
