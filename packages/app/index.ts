import './src/start/environment'
import {registerApp} from './src/start/registerApp'

registerApp()
