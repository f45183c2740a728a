import {runInThisContext} from 'node:vm'
import {configure} from '@testing-library/react-native'
import {startTranslations} from '../packages/components/src/translations/startTranslations'

// Its animations start on a phone as soon as somebody reads whether the drawer is open.
jest.mock('react-native-drawer-layout', () => ({}))

startTranslations()

// A machine that does much else takes its time.
configure({asyncUtilTimeout: 8000})

// Our own code runs as in a browser. The phone's request functions have no network here, and the back
// end's clients keep the ones that they find when they load.
const names = ['crypto', 'fetch', 'Headers', 'Request', 'Response']
for (const name of names) Reflect.set(globalThis, name, runInThisContext(name))

// What a screen puts off by minutes doesn't keep the tests from ending.
const {setTimeout: wait} = globalThis
Reflect.set(globalThis, 'setTimeout', (...given: Parameters<typeof wait>) => wait(...given).unref())
