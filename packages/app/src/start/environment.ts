// Lets the page fetch the parts of the app that it doesn't start with.
import 'expo'
import {quietConsole} from './quietConsole'

quietConsole()
