// Lets the page fetch the parts of the app that it doesn't start with.
import 'expo'
import {Keyboard} from 'react-native'
import {quietConsole} from './quietConsole'

quietConsole()
// A browser has no keyboard to put away; this would take the focus from the button just pressed.
Keyboard.dismiss = () => undefined
