import {runInThisContext} from 'node:vm'
import {configure} from '@testing-library/react-native'
import {startTranslations} from '../packages/components/src/translations/startTranslations'

// Importing the library starts native animations, which don't exist in tests.
jest.mock('react-native-drawer-layout', () => ({}))
// Needs the phone.
jest.mock('@react-native-community/netinfo', () => ({addEventListener: () => () => undefined}))

startTranslations()

// The default is too short on a busy machine.
configure({asyncUtilTimeout: 8000})

// The app's own code runs as in a browser. React Native's `fetch` doesn't work in tests, and the Firebase
// clients store the global functions when they are imported.
const names = ['crypto', 'fetch', 'Headers', 'Request', 'Response']
for (const name of names) Reflect.set(globalThis, name, runInThisContext(name))

// Timers don't keep the test process running. They end with their test file: an error in a later one would
// fail the next file.
const {clearTimeout: cancel, setTimeout: wait} = globalThis
const timers: NodeJS.Timeout[] = []
Reflect.set(globalThis, 'setTimeout', (...given: Parameters<typeof wait>) => {
  const timer = wait(...given).unref()
  timers.push(timer)
  return timer
})
afterAll(() => timers.forEach(timer => cancel(timer)))
