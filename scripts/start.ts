/** Starts the web app with the local back end and sample data. */
import {launch, offline} from './run.ts'

/** To use other ports: PORT=8090 EMULATOR_PORT_OFFSET=1000 */
const {EMULATOR_PORT_OFFSET, EXPO_PUBLIC_EMULATOR_HOST, PORT: port = '8081'} = process.env
const functionsPort = 5001 + Number(EMULATOR_PORT_OFFSET ?? 0)
const services = `http://${EXPO_PUBLIC_EMULATOR_HOST || 'localhost'}:${functionsPort}`

const backEnd = launch('node', ['packages/emulators/src/main.ts'])
const page = launch('expo', ['start', '--web', '--port', port], {
  cwd: 'packages/app',
  env: {
    EXPO_PUBLIC_BUILD_VARIANT: 'alpha',
    EXPO_PUBLIC_GIPHY_API_KEY: 'sample',
    EXPO_PUBLIC_GIPHY_HOST: services,
    // The local back end resolves short links.
    EXPO_PUBLIC_GROUP_LINK_HOST: `localhost:${functionsPort}`,
    EXPO_PUBLIC_PRIORITY_ACCESS_GROUPS: 'sample-runners',
    EXPO_PUBLIC_SHORT_LINK_SERVICE: `${services}/v1/shortLinks`,
    ...(EMULATOR_PORT_OFFSET && {EXPO_PUBLIC_EMULATOR_PORT_OFFSET: EMULATOR_PORT_OFFSET}),
    ...offline,
  },
})

console.log(`\nZorvi will open at http://localhost:${port} once it is bundled.\n`)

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
