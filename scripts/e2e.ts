/** What a person does, in a real browser: every e2e/*.e2e.ts, or those whose names are given. */
import {once} from 'node:events'
import {globSync} from 'node:fs'
import {mkdtemp, readFile, rm} from 'node:fs/promises'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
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
  const reporters = ['spec', 'stdout', './e2e/failedFiles.ts', failures].flatMap((value, index) => [
    index % 2 ? '--test-reporter-destination' : '--test-reporter',
    value,
  ])
  const options = ['--test', `--test-concurrency=${concurrency}`, ...reporters]
  const [status] = await once(launch('node', [...options, ...files], {env}), 'exit')
  return {failed: (await readFile(failures, 'utf8')).split('\n').filter(Boolean), status}
}

const first = await run(flows, 4)
let {status} = first
// A busy machine may be too slow for a step; what fails alone, too, is a fault.
if (process.env.CI && first.failed.length > 0) {
  console.log(`\nFailed, and tried once more: ${first.failed.join(', ')}\n`)
  ;({status} = await run(first.failed, 1))
}
await rm(folder, {recursive: true})
app?.stop()
developerApp?.stop()
process.exitCode = status ?? 1
