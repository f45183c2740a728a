/** What a person does, in a real browser: every e2e/*.e2e.ts, or those whose names are given. */
import {globSync} from 'node:fs'
import {exportWeb} from './exportWeb.ts'
import {launch, root} from './run.ts'
import {serveWeb} from './serveWeb.ts'

const wanted = process.argv.slice(2)
const flows = globSync('e2e/*.e2e.ts', {cwd: root}).filter(
  file => wanted.length === 0 || wanted.some(name => file.includes(name)),
)

const given = process.env.APP_URL
const app = given ? null : await serveWeb(await exportWeb('e2e'))
// The page of controls belongs to the builds for developers.
const needsControls = flows.some(file => file.includes('controls'))
const developerApp = given || !needsControls ? null : await serveWeb(await exportWeb('alpha'))

const tests = launch('node', ['--test', '--test-concurrency=4', ...flows], {
  env: {APP_URL: given ?? app?.address, DEVELOPER_APP_URL: given ?? developerApp?.address},
})
tests.on('exit', status => {
  app?.stop()
  developerApp?.stop()
  process.exitCode = status ?? 1
})
