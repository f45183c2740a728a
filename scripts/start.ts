/** The app in a browser, with its local back end and sample data. */
import {launch, offline} from './run.ts'

const port = process.env.PORT ?? '8081'

const backEnd = launch('node', ['packages/emulators/src/main.ts'])
const page = launch('expo', ['start', '--web', '--port', port], {
  cwd: 'packages/app',
  env: {EXPO_PUBLIC_BUILD_VARIANT: 'alpha', ...offline},
})

console.log(`\nZorvi opens at http://localhost:${port} as soon as its script is bundled.\n`)

const stop = () => {
  backEnd.kill('SIGTERM')
  page.kill('SIGTERM')
}
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, stop)
for (const child of [backEnd, page]) {
  child.once('exit', status => {
    stop()
    process.exitCode ||= status ?? 0
  })
}
