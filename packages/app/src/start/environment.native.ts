// Must be imported first, because libraries use these globals too.
import './missingBuiltIns'
import 'react-native-gesture-handler'
import {getRandomValues, randomUUID} from 'expo-crypto'
import {LogBox} from 'react-native'
import {quietConsole} from './quietConsole'

// Fast refresh and lazily loaded bundles in development.
if (__DEV__) require('expo')
quietConsole()
// The warning banners would cover the tab bar; the console shows them too.
LogBox.ignoreAllLogs()
// Hermes has no `crypto`.
Object.assign((globalThis.crypto ??= {} as Crypto), {getRandomValues, randomUUID})
