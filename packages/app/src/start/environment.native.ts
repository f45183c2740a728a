// First of all: libraries call them as well.
import './missingBuiltIns'
import 'react-native-gesture-handler'
import {getRandomValues, randomUUID} from 'expo-crypto'
import {LogBox} from 'react-native'
import {quietConsole} from './quietConsole'

// Fast refresh, and the parts that a development build fetches when they are first used.
if (__DEV__) require('expo')
quietConsole()
// Its banners would cover the tab bar; the console has them all.
LogBox.ignoreAllLogs()
// The phones' script engine has no random source of its own.
Object.assign((globalThis.crypto ??= {} as Crypto), {getRandomValues, randomUUID})
