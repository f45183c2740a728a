import {globSync, readFileSync, statSync} from 'node:fs'
import {join} from 'node:path'
import {compileScript, maxScriptSize} from '../scripts/compileScript.ts'
import {exportApp} from '../scripts/exportApp.ts'
import {root} from '../scripts/run.ts'
import type {Ratio} from './ratio.ts'

type Section = {map: {sources: (string | null)[]}; offset: {line: number}}

const folder = join(root, '.cache/android-script')

/** The library or area of a file, such as "react-native" or "features/groups". */
const partOf = (file: string) =>
  /.*node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(file)?.[1] ??
  /packages\/components\/src\/((?:features\/)?[^/]+)/.exec(file)?.[1] ??
  'the rest'

/** The bundle's source map lists where each file starts; a file ends where the next one starts. */
const sumPartSizes = (script: string) => {
  const lines = readFileSync(script, 'utf8').split('\n')
  const {sections}: {sections: Section[]} = JSON.parse(readFileSync(`${script}.map`, 'utf8'))
  const sizes = new Map<string, number>()
  for (const [index, {map, offset}] of sections.entries()) {
    const part = partOf(map.sources[0] ?? '')
    const size = lines
      .slice(offset.line, sections[index + 1]?.offset.line)
      .reduce((sum, line) => sum + line.length, 0)
    sizes.set(part, (sizes.get(part) ?? 0) + size)
  }
  return [...sizes].sort(([, a], [, b]) => b - a)
}

/** Same options as for a store build. */
const build = async () => {
  await exportApp('prod', folder, ['--platform', 'android', '--no-bytecode', '--source-maps'])
  const [script = ''] = globSync(join(folder, '_expo/static/js/android/*.js'))
  const compiled = join(folder, 'script.hbc')
  const {output, status} = await compileScript(script, compiled)
  if (status !== 0) throw new Error(output.slice(-2000))
  return {compiled, script}
}

let building: ReturnType<typeof build> | undefined
export const prepare = () => (building ??= build())

/** Size of the script that phones load. */
export const measure = async (): Promise<Ratio[]> => {
  const {compiled, script} = await prepare()
  const parts = sumPartSizes(script)
  const total = parts.reduce((sum, [, size]) => sum + size, 0)
  const bytes = statSync(compiled).size
  const largest = parts
    .slice(0, 10)
    .map(([part, size]) => `${part} ${((size / total) * (bytes / 1_000_000)).toFixed(2)}`)
  return [
    {
      atMost: maxScriptSize / 1_000_000,
      detail: `largest parts: ${largest.join(', ')}`,
      ratio: bytes / 1_000_000,
      label: 'Size of the Android script in MB',
    },
  ]
}
