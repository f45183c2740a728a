import {globSync} from 'node:fs'
import {join} from 'node:path'
import {capture, root} from './run.ts'

/** What is built weighs 11.8 MB. A library that comes along whole shows at once. */
export const largestScript = 12_000_000

const compilers = join(root, 'node_modules/hermes-compiler/hermesc')

const system = process.platform === 'darwin' ? 'osx' : process.platform.slice(0, 3)

/** Turns a script into what the phones' engine reads, as a store build does. */
export const compileScript = (script: string, compiled: string) => {
  const [compiler] = globSync(join(compilers, `${system}*/hermesc*`))
  if (!compiler) throw new Error(`${compilers} has no compiler for this machine`)
  const options = ['-emit-binary', '-O', '-output-source-map', '-out', compiled]
  return capture(compiler, [...options, script])
}
