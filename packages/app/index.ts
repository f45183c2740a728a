import './src/start/environment'
import {registerApp} from './src/start/registerApp'
import {startApp} from './src/start/startApp'

startApp()
registerApp()
