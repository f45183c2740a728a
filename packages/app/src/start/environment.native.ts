import 'react-native-gesture-handler'
import {getRandomValues, randomUUID} from 'expo-crypto'
import {quietConsole} from './quietConsole'

// Fast refresh, and the parts that a development build fetches when they are first used.
if (__DEV__) require('expo')
quietConsole()
// The phones' script engine has no random source of its own.
Object.assign((globalThis.crypto ??= {} as Crypto), {getRandomValues, randomUUID})
