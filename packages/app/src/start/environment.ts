// Lets the page load further bundles on demand.
import 'expo'
import {Keyboard} from 'react-native'
import {quietConsole} from './quietConsole'

quietConsole()
// There is no keyboard to dismiss in a browser, and React Native Web would remove the focus from the pressed
// button.
Keyboard.dismiss = () => undefined
