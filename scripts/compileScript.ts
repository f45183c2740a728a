import {globSync} from 'node:fs'
import {join} from 'node:path'
import {capture, root} from './run.ts'

const compilers = join(root, 'node_modules/hermes-compiler/hermesc')

/** Turns a script into what the phones' engine reads, as a store build does. */
export const compileScript = (script: string, compiled: string) => {
  const [compiler = ''] = globSync(join(compilers, `${process.platform.slice(0, 3)}*/hermesc*`))
  const options = ['-emit-binary', '-O', '-output-source-map', '-out', compiled]
  return capture(compiler, [...options, script])
}
