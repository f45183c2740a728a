/** Runs the end-to-end tests in a browser: all e2e/*.e2e.ts, or those whose names are given. */
import {once} from 'node:events'
import {globSync} from 'node:fs'
import {mkdtemp, readFile, rm} from 'node:fs/promises'
import {tmpdir} from 'node:os'
import {basename, join} from 'node:path'
import {exportWeb} from './exportWeb.ts'
import {launch, root} from './run.ts'
import {serveWeb} from './serveWeb.ts'

const requested = process.argv.slice(2)
const flows = globSync('e2e/*.e2e.ts', {cwd: root}).filter(
  file => requested.length === 0 || requested.some(name => file.includes(name)),
)
// Without any files, Node would search for tests itself.
if (flows.length === 0) throw new Error(`There is no e2e/*.e2e.ts named ${requested.join(' or ')}`)

const providedUrl = process.env.APP_URL
const app = providedUrl ? null : await serveWeb(await exportWeb('e2e'))
// Only the alpha variant includes the gallery.
const needsGallery = flows.some(file => file.includes('gallery'))
const developerApp = providedUrl || !needsGallery ? null : await serveWeb(await exportWeb('alpha'))

const env = {
  APP_URL: providedUrl ?? app?.address,
  DEVELOPER_APP_URL: providedUrl ?? developerApp?.address,
}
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
// A busy machine can be too slow for a step, so failed files are run again one at a time.
if (process.env.CI && first.failed.length > 0) {
  const files = [...new Set(first.failed.map(([file]) => file))]
  console.log(`\nRunning failed files again: ${files.join(', ')}\n`)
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
  console.log(`\nOnly passed when run again:\n  ${neededSecondTry.join('\n  ')}\n`)
}
process.exitCode = status ?? 1
