import 'react-native-gesture-handler'
import {quietConsole} from './quietConsole'

quietConsole()
