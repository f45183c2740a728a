import 'react-native-gesture-handler'
import {getRandomValues, randomUUID} from 'expo-crypto'
import {quietConsole} from './quietConsole'

quietConsole()
// The phones' script engine has no random source of its own.
Object.assign((globalThis.crypto ??= {} as Crypto), {getRandomValues, randomUUID})
