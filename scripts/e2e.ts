/** What a person does, in a real browser: every e2e/*.e2e.ts, or those whose names are given. */
import {once} from 'node:events'
import {globSync} from 'node:fs'
import {mkdtemp, readFile, rm} from 'node:fs/promises'
import {tmpdir} from 'node:os'
import {basename, join} from 'node:path'
import {exportWeb} from './exportWeb.ts'
import {launch, root} from './run.ts'
import {serveWeb} from './serveWeb.ts'

const wanted = process.argv.slice(2)
const flows = globSync('e2e/*.e2e.ts', {cwd: root}).filter(
  file => wanted.length === 0 || wanted.some(name => file.includes(name)),
)
// Node would look for tests of its own choice.
if (flows.length === 0) throw new Error(`No e2e/*.e2e.ts is called ${wanted.join(' or ')}`)

const given = process.env.APP_URL
const app = given ? null : await serveWeb(await exportWeb('e2e'))
// The page of controls belongs to the builds for developers.
const needsControls = flows.some(file => file.includes('controls'))
const developerApp = given || !needsControls ? null : await serveWeb(await exportWeb('alpha'))

const env = {APP_URL: given ?? app?.address, DEVELOPER_APP_URL: given ?? developerApp?.address}
const folder = await mkdtemp(join(tmpdir(), 'e2e-'))
const failures = join(folder, 'failed')

const run = async (files: string[], concurrency: number) => {
  const reporters = ['spec', 'stdout', './e2e/failedTests.ts', failures].flatMap((value, index) => [
    index % 2 ? '--test-reporter-destination' : '--test-reporter',
    value,
  ])
  const options = ['--test', `--test-concurrency=${concurrency}`, ...reporters]
  const [status] = await once(launch('node', [...options, ...files], {env}), 'exit')
  const lines = (await readFile(failures, 'utf8')).split('\n').filter(Boolean)
  return {failed: lines.map(line => JSON.parse(line) as [file: string, name: string]), status}
}

const first = await run(flows, 4)
let {status} = first
const neededSecondTry: string[] = []
// A busy machine may be too slow for a step; what fails alone, too, is a fault.
if (process.env.CI && first.failed.length > 0) {
  const files = [...new Set(first.failed.map(([file]) => file))]
  console.log(`\nFailed, and tried once more: ${files.join(', ')}\n`)
  const second = await run(files, 1)
  ;({status} = second)
  const failedAgain = new Set(second.failed.map(test => test.join()))
  for (const test of first.failed) {
    if (!failedAgain.has(test.join())) neededSecondTry.push(`${basename(test[0])}: ${test[1]}`)
  }
}
await rm(folder, {recursive: true})
app?.stop()
developerApp?.stop()
if (neededSecondTry.length > 0) {
  console.log(`\nPassed only at the second try:\n  ${neededSecondTry.join('\n  ')}\n`)
}
process.exitCode = status ?? 1
