// Lets the page fetch the parts of the app that it doesn't start with.
import 'expo'
import 'react-native-gesture-handler'
import {quietConsole} from './quietConsole'

quietConsole()
