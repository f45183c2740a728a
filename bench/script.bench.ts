import {globSync, readFileSync, statSync} from 'node:fs'
import {join} from 'node:path'
import {compileScript, largestScript} from '../scripts/compileScript.ts'
import {exportApp} from '../scripts/exportApp.ts'
import {root} from '../scripts/run.ts'
import type {Ratio} from './ratio.ts'

type Section = {map: {sources: (string | null)[]}; offset: {line: number}}

const folder = join(root, '.cache/android-script')

/** "react-native", "features/groups": the library or the area that a file belongs to. */
const partOf = (file: string) =>
  /.*node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(file)?.[1] ??
  /packages\/components\/src\/((?:features\/)?[^/]+)/.exec(file)?.[1] ??
  'the rest'

/** The bundler notes where each file begins; what lies between two of them is the first one's text. */
const weighParts = (script: string) => {
  const lines = readFileSync(script, 'utf8').split('\n')
  const {sections}: {sections: Section[]} = JSON.parse(readFileSync(`${script}.map`, 'utf8'))
  const weights = new Map<string, number>()
  for (const [index, {map, offset}] of sections.entries()) {
    const part = partOf(map.sources[0] ?? '')
    const size = lines
      .slice(offset.line, sections[index + 1]?.offset.line)
      .reduce((sum, line) => sum + line.length, 0)
    weights.set(part, (weights.get(part) ?? 0) + size)
  }
  return [...weights].sort(([, a], [, b]) => b - a)
}

/** As a store build does it. */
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

/** What a phone has to load. */
export const measure = async (): Promise<Ratio[]> => {
  const {compiled, script} = await prepare()
  const parts = weighParts(script)
  const total = parts.reduce((sum, [, size]) => sum + size, 0)
  const bytes = statSync(compiled).size
  const heaviest = parts
    .slice(0, 10)
    .map(([part, size]) => `${part} ${((size / total) * (bytes / 1_000_000)).toFixed(2)}`)
  return [
    {
      atMost: largestScript / 1_000_000,
      detail: `its heaviest parts: ${heaviest.join(', ')}`,
      ratio: bytes / 1_000_000,
      what: 'megabytes of the Android script',
    },
  ]
}
