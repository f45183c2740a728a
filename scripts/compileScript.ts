import {globSync} from 'node:fs'
import {join} from 'node:path'
import {capture, root} from './run.ts'

/** In bytes. The current script has 11.8 MB, so accidentally importing a whole library exceeds the limit. */
export const maxScriptSize = 12_000_000

const compilers = join(root, 'node_modules/hermes-compiler/hermesc')

const system = process.platform === 'darwin' ? 'osx' : process.platform.slice(0, 3)

/** Compiles a script to Hermes bytecode, as a store build does. */
export const compileScript = (script: string, compiled: string) => {
  const [compiler] = globSync(join(compilers, `${system}*/hermesc*`))
  if (!compiler) throw new Error(`There is no Hermes compiler for this machine in ${compilers}`)
  const options = ['-emit-binary', '-O', '-output-source-map', '-out', compiled]
  return capture(compiler, [...options, script])
}
