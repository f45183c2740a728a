/** What a person does, in a real browser: every e2e/*.e2e.ts, or those whose names are given. */
import {globSync} from 'node:fs'
import {exportWeb} from './exportWeb.ts'
import {launch, root} from './run.ts'
import {serveWeb} from './serveWeb.ts'

const wanted = process.argv.slice(2)
const flows = globSync('e2e/*.e2e.ts', {cwd: root}).filter(
  file => wanted.length === 0 || wanted.some(name => file.includes(name)),
)

const page = process.env.APP_URL ? null : await serveWeb(await exportWeb('e2e'))
const tests = launch('node', ['--test', '--test-concurrency=4', ...flows], {
  env: {APP_URL: process.env.APP_URL ?? page?.address},
})
tests.on('exit', status => {
  page?.stop()
  process.exitCode = status ?? 1
})
